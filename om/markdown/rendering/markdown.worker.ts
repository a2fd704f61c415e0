import type { BrowserImage } from '#converter/images/browser-image.ts'
import { locateHighlights } from '../highlights/locate-highlights.ts'
import type { MarkdownHighlight } from '../highlights/markdown-highlight.ts'
import { plainMarkup } from './plain-markup.ts'
import { renderMarkdownWithOffsets } from './render-with-offsets.ts'
import { topOf } from './text-top.ts'

/** Characters of markup that stay in one piece. The module that cuts longer ones is larger than all else here. */
const shortLength = 8000

/** Tags that the file itself writes. So few do no harm in a short text, even if none is ever closed. */
const fewTags = 60

/** One worker answers one request. */
export interface MarkdownRequest {
  readonly text: string
  /** With highlights, the answer is where they are; without, the markup. */
  readonly highlights?: readonly MarkdownHighlight[]
  /** The markup is to show the text as it is written. */
  readonly isPlain?: boolean
}

/** For a picture with no more points than its place can show. */
export interface PictureRequest {
  readonly picture: BrowserImage
}

/** Comes ahead of the answer. */
export interface MarkupTop {
  readonly top: readonly string[]
}

addEventListener('message', ({ data }: MessageEvent<MarkdownRequest | PictureRequest>) => {
  const answering = 'picture' in data ? makeSmaller(data.picture) : answer(data)
  // The page hears of errors, but not of promises that fail.
  answering.then(postMessage, error => {
    setTimeout(() => {
      throw error
    })
  })
})

async function makeSmaller(picture: BrowserImage): Promise<BrowserImage> {
  const { fitPicture } = await import('#converter/images/fit-picture.ts')
  const fitted = await fitPicture(picture)
  if (!fitted) throw new Error("The picture can't be read.")
  return fitted
}

async function answer({ text, highlights, isPlain }: MarkdownRequest) {
  if (isPlain) return toPieces(plainMarkup(text), 0)
  if (highlights)
    return locateHighlights(text, renderMarkdownWithOffsets(text).offsetSegments, highlights)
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
