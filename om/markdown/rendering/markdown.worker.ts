import { locateHighlights } from '../highlights/locate-highlights.ts'
import type { MarkdownHighlight } from '../highlights/markdown-highlight.ts'
import { renderMarkdownWithOffsets } from './render-with-offsets.ts'

/** Characters of markup. What finds the places to cut a longer one is larger than all else here. */
const shortLength = 8000

/** Of the file's own. So few can't make much of a short text, whatever they leave open. */
const fewTags = 60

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
  const { html, tagCount, offsetSegments } = renderMarkdownWithOffsets(text)
  if (highlights) return locateHighlights(text, offsetSegments, highlights)
  if (html.length <= shortLength && tagCount <= fewTags) return [html]
  const { boundMarkup, splitIntoPieces } = await import('./long-markup.ts')
  return splitIntoPieces(tagCount > 0 ? boundMarkup(html) : html)
}
