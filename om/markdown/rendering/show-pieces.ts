import { sleep } from '#common/sleep.ts'
import { sanitizeMarkdown } from './sanitize.ts'

/** ms of work before the page gets a turn */
const sliceTime = 12

/** What begins a line of its own. */
export const textBlocks = 'p, li, tr, pre, h1, h2, h3, h4, h5, h6'

/**
 * Characters of markup. Up to here the whole text is laid out and the scroll bar is exact. In a longer
 * one the browser lays a piece out when it comes near the view, and its height is a guess until then.
 */
const longestLaidOut = 500_000
/** The same for tags and lines. */
const mostLaidOut = 20_000

/** Width and line height of ordinary text, in px */
const characterWidth = 8
const lineHeight = 24

interface Showing {
  /** of the pieces that are in the block by now */
  readonly keptCount: number
  /** of the block, in px */
  readonly width: number
  readonly signal: AbortSignal
}

/**
 * Fills the block with rendered Markdown. The first screen is there at once, the rest follows in slices.
 */
export async function showPieces(
  block: HTMLElement,
  html: readonly string[],
  { keptCount, width, signal }: Showing,
): Promise<void> {
  keepFirst(block, keptCount)
  const isLong =
    html.reduce((length, markup) => length + markup.length, 0) > longestLaidOut ||
    html.reduce((count, markup) => count + (markup.match(/[<\n]/g)?.length ?? 0), 0) > mostLaidOut
  let sliceEnd = performance.now() + sliceTime
  // A showing that was broken off has left out some.
  for (const markup of html.slice(block.childElementCount)) {
    const piece = document.createElement('div')
    piece.className = 'orli-om-md-piece'
    piece.append(sanitizeMarkdown(markup))
    if (isLong) {
      piece.style.contentVisibility = 'auto'
      piece.style.containIntrinsicBlockSize = `auto ${guessHeight(piece, width)}px`
    }
    block.append(piece)
    // Laid out at once, so that it counts: the page would freeze over many pieces in one frame.
    piece.getBoundingClientRect()
    if (performance.now() < sliceEnd) continue
    await sleep(0)
    if (signal.aborted) return
    sliceEnd = performance.now() + sliceTime
  }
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
