import type { Size } from '#common/size.ts'
import type { Box, FigureText, Sides } from '../../drawing/figure.ts'
import type { TextRoom } from '../../fitting/fittable-text.ts'
import type { Anchor } from './text-block.ts'
import type { TextFrame } from './text-frame.ts'

/** What the lines of all columns together have room for. */
export function fittingRoom(
  { anchor }: FigureText,
  { padding, turn, room: { width, height, count } }: TextFrame,
  box: Box,
  page: Size,
): TextRoom & Size {
  return {
    width,
    height: height * count,
    heightOnPage: count > 1 || turn ? undefined : heightOnPage(box, padding, anchor, page),
  }
}

/** px that a text may be high before its first or last line leaves the page, which its box doesn't */
function heightOnPage(
  { top, height, deg }: Box,
  padding: Sides,
  anchor: Anchor,
  page: Size,
): number | undefined {
  if (deg || top < 0 || top + height > page.height) return undefined
  const [start, end] = [top + padding.top, top + height - padding.bottom]
  if (anchor === 't') return page.height - start
  if (anchor === 'b') return end
  // A text in the middle grows up and down alike, until it reaches the nearer end of the page.
  return Math.min(start + end, 2 * page.height - start - end)
}
