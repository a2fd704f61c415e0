import { locateHighlights } from '../highlights/locate-highlights.ts'
import type { MarkdownHighlight } from '../highlights/markdown-highlight.ts'
import { renderMarkdownWithOffsets } from './render-with-offsets.ts'

/** One worker answers one request. */
export interface MarkdownRequest {
  readonly text: string
  /** With highlights, the answer is where they are; without, the markup. */
  readonly highlights?: readonly MarkdownHighlight[]
}

addEventListener('message', ({ data }: MessageEvent<MarkdownRequest>) => {
  const { html, offsetSegments } = renderMarkdownWithOffsets(data.text)
  postMessage(data.highlights ? locateHighlights(data.text, offsetSegments, data.highlights) : html)
})
