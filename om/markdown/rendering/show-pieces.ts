import { sanitizeMarkdown } from './sanitize.ts'

/** ms of work before the page gets a turn */
const sliceTime = 12

/** Width and line height of ordinary text, in px, to guess the height of what isn't laid out yet. */
const characterWidth = 8
const lineHeight = 24

/**
 * Fills the block with rendered Markdown. The first screen is there at once, the rest follows in
 * slices. The browser lays a piece out when it comes near the view.
 */
export async function showPieces(
  block: HTMLElement,
  html: readonly string[],
  signal: AbortSignal,
): Promise<void> {
  block.replaceChildren()
  const heightPerCharacter = (lineHeight * characterWidth) / Math.max(block.clientWidth, 1)
  let sliceEnd = performance.now() + sliceTime
  for (const markup of html) {
    const piece = document.createElement('div')
    piece.className = 'orli-om-md-piece'
    const height = Math.round(markup.length * heightPerCharacter)
    piece.style.containIntrinsicBlockSize = `auto ${height}px`
    piece.append(sanitizeMarkdown(markup))
    block.append(piece)
    if (performance.now() < sliceEnd) continue
    await new Promise(resolve => setTimeout(resolve, 0))
    if (signal.aborted) return
    sliceEnd = performance.now() + sliceTime
  }
}
