import type { Sheet } from '../../model/cells/sheet.ts'
import { insertLines, removeLines, swapLines } from '../../model/cells/sparse-lines.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { Filter } from './filter.ts'
import { FilterResults } from './filter-results.ts'

/** Which of some removed rows a view hid. */
export interface RemovedViewedRows {
  /** of the view */
  readonly id: string
  readonly result: readonly (boolean | undefined)[]
}

/** The rows of a sheet as somebody sees them who looks through a view: hidden by its filter, or by hand. */
export class ViewedRows {
  readonly results: FilterResults
  /** By row of the sheet. */
  readonly #hidden: (boolean | undefined)[] = []

  constructor(sheet: Sheet, view: Filter, onChange: () => void) {
    this.results = new FilterResults(sheet, view, onChange)
    this.applyConditions()
  }

  get view(): Filter {
    return this.results.filter
  }

  isHidden(row: number): boolean {
    return this.#hidden[row] ?? false
  }

  setHidden(from: number, to: number, hidden: boolean): void {
    for (let row = from; row <= to; row++) this.#hidden[row] = hidden
  }

  /** Rows that somebody hid or showed by hand go by the conditions again. */
  applyConditions(): void {
    const { range } = this.view
    if (!range) return
    for (let row = range.from.row; row <= range.to.row; row++) {
      this.#hidden[row] = this.results.isHiddenRow(row)
    }
  }

  insertRows(index: number, count: number): void {
    insertLines(this.#hidden, index, count)
  }

  removeRows(index: number, count: number): void {
    removeLines(this.#hidden, index, count)
  }

  moveRows({ sec: [first, second] }: MoveSections): void {
    swapLines(this.#hidden, first.start, first.amount, second.amount)
  }

  /** What a removal that is about to come will take. */
  describeRemoved(start: number, count: number): RemovedViewedRows {
    return { id: this.view.id, result: this.#hidden.slice(start, start + count) }
  }

  /** Takes back rows that were removed while somebody looked through the same view. */
  restore({ id, result }: RemovedViewedRows, index: number): void {
    if (id !== this.view.id) return
    for (const [at, hidden] of result.entries()) this.#hidden[index + at] = hidden
  }

  /** The rows no longer follow the filter. */
  dispose(): void {
    this.results.dispose()
  }
}
