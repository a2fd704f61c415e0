import type { BrowserImage } from '#converter/images/browser-image.ts'
import { type HighlightSpan, locateHighlights } from '../highlights/locate-highlights.ts'
import type { MarkdownHighlight } from '../highlights/markdown-highlight.ts'
import { plainMarkup } from './plain-markup.ts'
import { renderMarkdownWithOffsets } from './render-with-offsets.ts'
import { topOf } from './text-top.ts'

/** Characters of markup that stay in one piece. The module that cuts longer ones is larger than all else here. */
const shortLength = 8000

/** Tags that the file itself writes. So few do no harm in a short text, even if none is ever closed. */
const fewTags = 60

/** What each kind of request gets for an answer. */
export interface WorkerAnswers {
  /** the text as markup, in pieces */
  render: readonly string[]
  /** the same for markup that shows the text as it is written */
  write: readonly string[]
  /** where the highlights are in the rendered markup */
  locate: readonly HighlightSpan[]
  /** the picture with no more points than its place can show */
  fit: BrowserImage
}

/** One worker answers one request. */
export type WorkerRequest =
  | { readonly kind: 'render' | 'write'; readonly text: string }
  | {
      readonly kind: 'locate'
      readonly text: string
      readonly highlights: readonly MarkdownHighlight[]
    }
  | { readonly kind: 'fit'; readonly picture: BrowserImage }

/** Comes ahead of the answer to "render" where the text is long. */
export interface MarkupTop {
  readonly top: readonly string[]
}

addEventListener('message', ({ data }: MessageEvent<WorkerRequest>) => {
  // The page hears of errors, but not of promises that fail.
  answer(data).then(postMessage, error => {
    setTimeout(() => {
      throw error
    })
  })
})

async function answer(request: WorkerRequest): Promise<WorkerAnswers[keyof WorkerAnswers]> {
  switch (request.kind) {
    case 'render':
      return render(request.text)
    case 'write':
      return toPieces(plainMarkup(request.text), 0)
    case 'locate': {
      const { offsetSegments } = renderMarkdownWithOffsets(request.text)
      return locateHighlights(request.text, offsetSegments, request.highlights)
    }
    case 'fit':
      return makeSmaller(request.picture)
  }
}

async function makeSmaller(picture: BrowserImage): Promise<BrowserImage> {
  const { fitPicture } = await import('#converter/images/fit-picture.ts')
  const fitted = await fitPicture(picture)
  if (!fitted) throw new Error("The picture can't be read.")
  return fitted
}

async function render(text: string): Promise<string[]> {
  const top = topOf(text)
  const pieces = top ? await renderPieces(top) : []
  // The last goes on in the rest of the text.
  if (pieces.length > 1) postMessage({ top: pieces.slice(0, -1) } satisfies MarkupTop)
  return renderPieces(text)
}

function renderPieces(text: string): Promise<string[]> {
  const { html, tagCount } = renderMarkdownWithOffsets(text)
  return toPieces(html, tagCount)
}

async function toPieces(html: string, tagCount: number): Promise<string[]> {
  if (html.length <= shortLength && tagCount <= fewTags) return [html]
  const { boundMarkup, splitIntoPieces } = await import('./long-markup.ts')
  return splitIntoPieces(tagCount > 0 ? boundMarkup(html) : html)
}
