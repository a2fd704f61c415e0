import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { placeOf, restOf, riseOf } from './line-places.ts'

/** of a letter's height: the second copy of a bold letter, or its shadow, is no further away */
const mostShift = 0.1
/** places of one text; more would take long in tables full of the same number */
const longestMemory = 50
/** letters; fewer may be the same by chance, where a font tells wrong widths */
const leastCovered = 3
/** letters that are compared */
const mostCovered = 200
/** Some letters are so many times as wide as the average, and others as narrow. */
const widthRange = 1.5

/** Tells which texts of a page are there already, and are drawn again to look bold or to throw a shadow. */
export class RepeatedTexts {
  readonly #places = new Map<string, TextItem[]>()

  /** Remembers the piece, too: to be asked once for each, in the order in which they are drawn. */
  isRepeated(piece: TextItem): boolean {
    if (piece.str.trim() === '') return false
    const places = this.#places.get(piece.str)
    const at = places?.findIndex(drawn => isAt(drawn, piece)) ?? -1
    if (places && at >= 0) {
      // Each copy is a little further away.
      places[at] = piece
      return true
    }
    if (!places) this.#places.set(piece.str, [piece])
    else {
      places.push(piece)
      if (places.length > longestMemory) places.shift()
    }
    return false
  }
}

function isAt({ transform: [, , , , x, y] }: TextItem, { transform, height }: TextItem): boolean {
  const most = mostShift * height
  return Math.abs(transform[4] - x) <= most && Math.abs(transform[5] - y) <= most
}

/** The library joins what is drawn again with the text behind it. Gives the piece without what `drawn` has already. */
export function withoutRepeatedStart(piece: TextItem, drawn: TextItem): TextItem {
  const rise = Math.abs(riseOf(piece, drawn))
  const start = placeOf(piece, drawn) - placeOf(drawn, drawn)
  const covered = drawn.width - start
  const shift = mostShift * piece.height
  if (rise > shift || start < -shift || covered <= shift || drawn.str.trim() === '') return piece
  if (start <= shift && piece.str.startsWith(drawn.str)) {
    return restOf(piece, piece.str.slice(drawn.str.length), covered)
  }
  const letters = (covered / drawn.width) * drawn.str.length
  const least = Math.max(leastCovered, letters / widthRange)
  const most = Math.min(letters * widthRange, piece.str.length, drawn.str.length, mostCovered)
  for (let count = Math.floor(most); count >= least; count--) {
    const repeated = piece.str.slice(0, count)
    if (drawn.str.endsWith(repeated)) return restOf(piece, piece.str.slice(count), covered)
  }
  return piece
}
