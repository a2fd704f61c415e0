import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { areInColumn, spaceBetween, type TextPart } from './line-places.ts'

/** pieces; a page with more would keep its reader waiting */
export const mostSorted = 3000
/** of the higher of two pieces, by which one may stand above the other in a line */
const mostRise = 0.5
/** steps back up the page: headers, footers and notes may be drawn after the text */
const mostUsual = 2
/** of the steps within columns; on a page drawn in any order, two of three go the other way than the one before */
const mostTurns = 0.5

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

/**
 * From column to column and from cell to cell, all steps up the page go to the same side. Around merged cells and between
 * the parts of charts they go to both, but what stands one below the other is drawn in order there.
 */
function isScrambled(pieces: readonly TextItem[]): boolean {
  let [toLeft, toRight] = [0, 0]
  for (let at = 1; at < pieces.length; at++) {
    const [last, next] = [pieces[at - 1]!, pieces[at]!]
    if (areInLine(last, next) || baselineOf(next) < baselineOf(last)) continue
    if (leftOf(next) < leftOf(last)) toLeft += 1
    else toRight += 1
  }
  return Math.min(toLeft, toRight) > mostUsual && areColumnsMixed(pieces)
}

/** Whether columns are drawn neither from the top down, as texts are, nor from the bottom up, as the numbers of an axis. */
function areColumnsMixed(pieces: readonly TextItem[]): boolean {
  /** of each piece, whether it stands above the one that was drawn last in its column */
  const isUp: (boolean | undefined)[] = []
  let [steps, turns] = [0, 0]
  for (const [at, piece] of pieces.entries()) {
    let last = at - 1
    while (last >= 0 && !isAboveOrBelow(pieces[last]!, piece)) last -= 1
    isUp.push(last < 0 ? undefined : baselineOf(piece) > baselineOf(pieces[last]!))
    if (isUp[last] === undefined) continue
    steps += 1
    if (isUp[last] !== isUp[at]) turns += 1
  }
  return turns > mostTurns * steps
}

const isAboveOrBelow = (one: TextItem, other: TextItem): boolean =>
  areInColumn(one, other) && !areInLine(one, other)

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
