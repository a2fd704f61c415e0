import type { Sheet } from '../model/cells/sheet.ts'
import type { Axis } from '../range/coord.ts'
import { lowerBound, sortedIndexOf, upperBound } from '../shared/sorted-search.ts'
import type { HeaderBound, SheetBound } from './render-types.ts'

/**
 * Up to so many lines are added up one by one, from the sheet itself, which has the newest sizes. `measureLines` is
 * only for more lines, as it may not know what has just changed.
 */
const addedUp = 100

interface LinesOptions {
  /** In ascending order, without hidden ones. */
  readonly indices: readonly number[]
  /** Place of the last frozen line; false where nothing is frozen. */
  readonly fixedIndex: number | false
  /** Where the first line begins, and how far the first scrolled one lies under what stands before it. */
  readonly start: number
  readonly shift: number
  /** The headers' extent across the lines. */
  readonly headerStart: number
  readonly headerSize: number
  /** Knows the size of many lines at once, the last one included. */
  readonly measureLines?: ((first: number, last: number) => number) | undefined
}

/**
 * The rows, or the columns, that are drawn: those that are frozen, then those that are scrolled. A "place"
 * counts the drawn lines, an "index" those of the sheet.
 */
export class RenderedLines {
  readonly axis: Axis
  /** A place in spite of its name, as in `LinesOptions` */
  readonly fixedIndex: number | false
  /** The place of the first line that isn't frozen. */
  readonly fixedCount: number
  readonly start: number
  headers: readonly HeaderBound[] = []
  /** px of the frozen lines, known from `placeHeaders` on as the headers are */
  fixedSize = 0

  readonly #sheet: Sheet
  readonly #options: LinesOptions
  #indices: readonly number[]

  constructor(sheet: Sheet, axis: Axis, options: LinesOptions) {
    this.axis = axis
    this.fixedIndex = options.fixedIndex
    this.fixedCount = options.fixedIndex === false ? 0 : options.fixedIndex + 1
    this.start = options.start
    this.#sheet = sheet
    this.#options = options
    this.#indices = options.indices
  }

  get indices(): readonly number[] {
    return this.#indices
  }

  get count(): number {
    return this.#indices.length
  }

  keepFirst(count: number): void {
    this.#indices = this.#indices.slice(0, count)
  }

  /** The place of the line, -1 when it isn't drawn. */
  placeOf(index: number): number {
    return sortedIndexOf(this.#indices, index)
  }

  /** The first place whose line is this one or a later one. */
  placeFrom(index: number): number {
    return lowerBound(this.#indices, index)
  }

  /** The last place whose line is this one or an earlier one. */
  placeUpTo(index: number): number {
    return upperBound(this.#indices, index) - 1
  }

  /** px, 0 for a hidden line */
  sizeOf(index: number): number {
    return this.axis === 'row' ? this.#sheet.getRowHeight(index) : this.#sheet.getColWidth(index)
  }

  /** Of all lines from the first to the last, both included, drawn or not. */
  sizeOfAll(first: number, last: number): number {
    if (first > last) return 0
    const { measureLines } = this.#options
    if (measureLines && last - first > addedUp) return measureLines(first, last)
    let size = 0
    for (let index = first; index <= last; index++) size += this.sizeOf(index)
    return size
  }

  /**
   * From a place to the end of what is merged there: `endPlace` is the last place that it has, and `end` its
   * last line, which may lie outside the view. Of what reaches out of the frozen part, the lines that are
   * scrolled out don't count.
   */
  sizeToEnd(place: number, endPlace: number, end: number): number {
    const { fixedCount } = this
    if (place >= fixedCount) return this.sizeOfAll(this.#indices[place]!, end)
    if (endPlace < fixedCount)
      return this.sizeOfAll(this.#indices[place]!, this.#indices[endPlace]!)
    const frozen = this.#startOf(fixedCount) - this.#startOf(place)
    return frozen + this.sizeOfAll(this.#indices[fixedCount]!, end)
  }

  /** Where each line is, once the heights are known. */
  placeHeaders(): void {
    const { start, shift } = this.#options
    let at = start
    this.fixedSize = 0
    this.headers = this.#indices.map((index, place) => {
      const size = this.sizeOf(index)
      if (place < this.fixedCount) this.fixedSize += size
      const moved = place === this.fixedCount ? shift : 0
      const cellBound = this.#createBound(at + moved, size)
      const clipBound = moved ? this.#createBound(at, size + moved) : cellBound
      at += size + moved
      return { cellBound, clipBound }
    })
  }

  /** Where the last line ends. */
  get end(): number {
    const last = this.headers.at(-1)?.cellBound
    if (!last) return this.start
    return this.axis === 'row' ? last.y + last.height : last.x + last.width
  }

  #startOf(place: number): number {
    const { x, y } = this.headers[place]!.cellBound
    return this.axis === 'row' ? y : x
  }

  #createBound(at: number, size: number): SheetBound {
    const { headerStart, headerSize } = this.#options
    return this.axis === 'row'
      ? { x: headerStart, y: at, width: headerSize, height: size }
      : { x: at, y: headerStart, width: size, height: headerSize }
  }
}
