import { sleep } from '#common/waiting/sleep.ts'
import { contentOf, layOutInView } from './pieces-in-view.ts'
import { sanitizeMarkdown } from './sanitize.ts'
import { type HeldPlace, placed, sourceRange, textBlocks } from './source-place.ts'
import type { TextPictures } from './text-pictures.ts'

/** ms of work before the page gets a turn */
const sliceTime = 12

/** Characters of markup. The pieces of a longer text are never all laid out, so their heights are guesses. */
const longestMeasured = 500_000
/** The same for its tags and lines, counted together: short markup may have many. */
const mostMeasured = 20_000

/** Width and line height of ordinary text, in px */
const characterWidth = 8
const lineHeight = 24

interface Showing {
  readonly pictures: TextPictures | undefined
  /** of the block, in px */
  readonly width: number
  /** null for a reader who is at the top */
  readonly place: HeldPlace | null
  readonly signal: AbortSignal
}

/** What the pieces were made of. */
const markups = new WeakMap<Element, string>()

/**
 * Fills the block with rendered Markdown. The first screen is there at once, the rest follows in slices. What somebody
 * reads meanwhile stays until its place in the new text is there.
 */
export async function showPieces(
  block: HTMLElement,
  html: readonly string[],
  { pictures, width, place, signal }: Showing,
): Promise<void> {
  const keptCount = countKept(block, html)
  const coming: Element[] = []
  let isWaiting = place !== null && keptCount < block.childElementCount
  let hasPlace = false
  const takeOver = (): void => {
    isWaiting = false
    keepFirst(block, keptCount)
    block.append(...coming)
    place?.return()
  }
  if (!isWaiting) keepFirst(block, keptCount)

  const auto = areMeasured(html) ? '' : 'auto '
  let sliceEnd = performance.now() + sliceTime
  for (const markup of html.slice(keptCount)) {
    const piece = createPiece(markup, pictures)
    if (html.length > 1) layOutInView(piece, `${auto}${guessHeight(piece, width)}px`)
    if (isWaiting) {
      coming.push(piece)
      // One piece after that with the place, so that there is text below it to fill the view.
      if (hasPlace) takeOver()
      hasPlace ||= sourceRange([...piece.querySelectorAll(placed)].at(-1)).end >= place!.offset
    } else {
      block.append(piece)
      // Has it laid out now, so that this counts to the slice. With many pieces at once the page would freeze.
      piece.getBoundingClientRect()
    }
    if (performance.now() < sliceEnd) continue
    await sleep(0)
    if (signal.aborted) return
    sliceEnd = performance.now() + sliceTime
  }
  if (isWaiting) takeOver()
}

function createPiece(markup: string, pictures: TextPictures | undefined): HTMLElement {
  const piece = document.createElement('div')
  markups.set(piece, markup)
  piece.className = 'orli-om-md-piece'
  piece.append(document.createElement('div'))
  contentOf(piece).append(sanitizeMarkdown(markup, pictures))
  return piece
}

/** Whether all pieces are laid out sooner or later, so that the browser needn't keep heights that it has seen. */
function areMeasured(html: readonly string[]): boolean {
  const length = html.reduce((sum, markup) => sum + markup.length, 0)
  if (length > longestMeasured) return false
  const count = html.reduce((sum, markup) => sum + (markup.match(/[<\n]/g)?.length ?? 0), 0)
  return count <= mostMeasured
}

/** The pieces of a text's top are the first of the whole, too. A showing that was broken off has left out some. */
function countKept(block: HTMLElement, html: readonly string[]): number {
  const pieces = [...block.children]
  const changed = pieces.findIndex((piece, index) => markups.get(piece) !== html[index])
  return changed < 0 ? pieces.length : changed
}

function keepFirst(block: HTMLElement, count: number): void {
  const others = document.createRange()
  others.setStart(block, Math.min(count, block.childNodes.length))
  others.setEnd(block, block.childNodes.length)
  others.deleteContents()
}

/** Every block ends its last line early, and has a gap below. */
function guessHeight(piece: HTMLElement, width: number): number {
  const fullLines = (piece.textContent.length * characterWidth) / width
  const blocks = piece.querySelectorAll(textBlocks).length
  return Math.round((fullLines + blocks) * lineHeight)
}
