import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'

/** of a letter's height, by which bold letters and their shadows are drawn again */
const mostShift = 0.1
/** of one text; more would take long in tables full of the same number */
const longestMemory = 50

/** Tells which texts of a page only make what is there already bolder, or throw its shadow. */
export class RepeatedTexts {
  readonly #places = new Map<string, TextItem[]>()

  isRepeated(piece: TextItem): boolean {
    if (piece.str.trim() === '') return false
    const places = this.#places.get(piece.str)
    if (places?.some(drawn => isAt(drawn, piece))) return true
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
