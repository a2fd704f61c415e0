import type { Area } from '../area.ts'
import type { CellEntry } from './cell-values.ts'

/** The engine would have to keep as many copies of a repeated value: in larger blocks only the first cell shows it. */
const mostCells = 10_000

/** A block of cells that one formula fills. Its first cell has the formula. */
export class FilledBlock {
  readonly area: Area
  readonly #entry: CellEntry
  /** the stored result of the first cell; undefined where no result may be repeated */
  readonly #first: string | undefined
  /** So far, all cells have the same stored result. */
  #isUniform = true

  constructor(area: Area, entry: CellEntry, first: string | undefined) {
    this.area = area
    this.#entry = entry
    this.#first = first
  }

  /**
   * Takes the results row by row. Where all turn out to be one value, the formula is wrapped so that it gives this
   * value for each cell: by itself, a single value fills only the first one.
   */
  addResult(row: number, col: number, value: string | undefined): void {
    const { top, left, bottom, right } = this.area
    if (value !== this.#first) this.#isUniform = false
    if (!this.#isUniform || row !== bottom || col !== right) return
    const height = bottom - top + 1
    const width = right - left + 1
    if (value === undefined || height * width > mostCells) return
    const formula = String(this.#entry.v).slice(1)
    this.#entry.v = `=IF(SEQUENCE(${height},${width}),${formula})`
  }
}
