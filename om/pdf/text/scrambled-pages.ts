import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { spaceBetween, type TextPart } from './line-places.ts'

/** pieces; a page with more would keep its reader waiting */
export const mostSorted = 3000
/** of the higher of two pieces, by which one may stand above the other in a line */
const mostRise = 0.5
/** of all steps from line to line; a page drawn in any order has a quarter */
const leastScrambled = 0.1
/** steps back up the page: headers, footers and notes may be drawn after the text */
const mostUsual = 2
/** of all steps from line to line; a page drawn in any order has next to none */
const mostToNeighbours = 0.25
/** of the higher of two pieces, to a line above or below it */
const mostToNext = 3

/**
 * Some programs draw the pieces of a page in any order, such as invoices. Gives those of such a page line by line, and any
 * other page as it is: texts in columns and cells are drawn as they are read.
 */
export function unscramble(parts: readonly TextPart[]): readonly TextPart[] {
  const pieces = parts.filter((part): part is TextItem => 'str' in part && part.str.trim() !== '')
  if (!pieces.every(isUpright) || !isScrambled(pieces)) return parts
  return linesOf(pieces).flatMap(inLine)
}

const isUpright = ({ transform: [a, b] }: TextItem): boolean => a > 0 && b === 0
const leftOf = ({ transform }: TextItem): number => transform[4]
const baselineOf = ({ transform }: TextItem): number => transform[5]

export const areInLine = (one: TextItem, other: TextItem): boolean =>
  Math.abs(baselineOf(one) - baselineOf(other)) <= mostRise * Math.max(one.height, other.height)

/** Whether they stand one below the other, as lines of a paragraph and the numbers along an axis do. */
function areNeighbours(one: TextItem, other: TextItem): boolean {
  const rise = Math.abs(baselineOf(one) - baselineOf(other))
  if (rise > mostToNext * Math.max(one.height, other.height)) return false
  return leftOf(one) < leftOf(other) + other.width && leftOf(other) < leftOf(one) + one.width
}

/**
 * From column to column and from cell to cell, all steps up the page go to the same side. The names in charts and drawings
 * go to both, but each of their lists is drawn in order, as is the text beside them.
 */
function isScrambled(pieces: readonly TextItem[]): boolean {
  let [steps, toNeighbours, toLeft, toRight] = [0, 0, 0, 0]
  for (let at = 1; at < pieces.length; at++) {
    const [last, next] = [pieces[at - 1]!, pieces[at]!]
    if (areInLine(last, next)) continue
    steps += 1
    if (areNeighbours(last, next)) toNeighbours += 1
    if (baselineOf(next) < baselineOf(last)) continue
    if (leftOf(next) < leftOf(last)) toLeft += 1
    else toRight += 1
  }
  if (toNeighbours > mostToNeighbours * steps) return false
  return Math.min(toLeft, toRight) > Math.max(mostUsual, leastScrambled * steps)
}

function linesOf(pieces: readonly TextItem[]): readonly TextItem[][] {
  const lines: TextItem[][] = []
  for (const piece of pieces.toSorted((one, other) => baselineOf(other) - baselineOf(one))) {
    const line = lines.at(-1)
    if (line && areInLine(line[0]!, piece)) line.push(piece)
    else lines.push([piece])
  }
  return lines
}

/** From the left to the right, with spaces between pieces that are apart. */
function inLine(line: readonly TextItem[]): readonly TextItem[] {
  const pieces = line.toSorted((one, other) => leftOf(one) - leftOf(other))
  return pieces.flatMap((piece, at) => {
    const next = pieces[at + 1]
    if (!next) return { ...piece, hasEOL: true }
    const space = spaceBetween(piece, next)
    const own = { ...piece, hasEOL: false }
    return space ? [own, space] : own
  })
}
