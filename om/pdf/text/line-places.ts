import type { TextItem, TextMarkedContent } from 'pdfjs-dist/types/src/display/api.d.ts'

/**
 * Of a page's text: a piece, or the sign that marked content begins or ends. The first two numbers of a piece's `transform`
 * are the direction in which its line runs, and the last two are where it begins.
 */
export type TextPart = TextItem | TextMarkedContent

/** page units; a shorter step or width is nothing but rounding */
export const leastLength = 0.1
/** of a line's height, between two words */
export const leastGap = 0.15
/** of a line's height; cells are further apart */
export const widestSpace = 2
/** of a line's height: what is drawn piece by piece overlaps by up to so much */
export const mostJoined = 0.05

/** Page units along the line, which may be turned. */
export function placeOf({ transform }: TextItem, { transform: line }: TextItem): number {
  const [a, b] = line
  return (transform[4] * a + transform[5] * b) / Math.hypot(a, b)
}

/** Page units by which a piece stands above the line that the other one is in. */
export function riseOf({ transform }: TextItem, { transform: line }: TextItem): number {
  const [a, b, , , x, y] = line
  return ((transform[5] - y) * a - (transform[4] - x) * b) / Math.hypot(a, b)
}

/** Whether one is above the other, so that they can't stand in one line. */
export function areInColumn(one: TextItem, other: TextItem): boolean {
  const [start, next] = [placeOf(one, one), placeOf(other, one)]
  return Math.min(start + one.width, next + other.width) - Math.max(start, next) > leastLength
}

/** What is left of a piece behind its first `width` page units. */
export function restOf(piece: TextItem, str: string, width: number): TextItem {
  const [a, b, c, d, x, y] = piece.transform
  const step = width / Math.hypot(a, b)
  const transform = [a, b, c, d, x + step * a, y + step * b]
  return { ...piece, str, transform, width: Math.max(0, piece.width - width) }
}

/** What is seen between two pieces of a line, in the look of the first one. */
export function spaceBetween(piece: TextItem, next: TextItem): TextItem | null {
  const width = placeOf(next, piece) - placeOf(piece, piece) - piece.width
  if (width <= leastGap * piece.height) return null
  return { ...restOf(piece, ' ', piece.width), width, hasEOL: false }
}
