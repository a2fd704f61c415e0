import { locateHighlights } from '../highlights/locate-highlights.ts'
import type { MarkdownHighlight } from '../highlights/markdown-highlight.ts'
import { renderMarkdownWithOffsets } from './render-with-offsets.ts'

/** Characters of markup. What finds the places to cut a longer one is larger than all else here. */
const shortLength = 8000

/** One worker answers one request. */
export interface MarkdownRequest {
  readonly text: string
  /** With highlights, the answer is where they are; without, the markup. */
  readonly highlights?: readonly MarkdownHighlight[]
}

addEventListener('message', ({ data }: MessageEvent<MarkdownRequest>) => {
  // The page hears of errors, but not of promises that fail.
  answer(data).then(postMessage, error => {
    setTimeout(() => {
      throw error
    })
  })
})

async function answer({ text, highlights }: MarkdownRequest) {
  const { html, offsetSegments } = renderMarkdownWithOffsets(text)
  if (highlights) return locateHighlights(text, offsetSegments, highlights)
  if (html.length <= shortLength) return [html]
  const { splitIntoPieces } = await import('./pieces.ts')
  return splitIntoPieces(html)
}
