import type { Sheet } from '../../model/cells/sheet.ts'
import { insertLines, removeLines, swapLines } from '../../model/cells/sparse-lines.ts'
import type { HiddenInfo } from '../../model/plugin/editing-plugins.ts'
import type { FilterCondition, FilterEvents } from '../../model/plugin/filter-records.ts'
import type { Span } from '../../range/span.ts'
import { RunBuilder } from '../../shared/line-runs.ts'
import type { Filter } from './filter.ts'
import { isHiddenByCondition } from './filter-conditions.ts'

/** Whether each is hidden, by its offset in the filter; undefined where nobody has asked yet. */
type Results = (boolean | undefined)[]

/** What the conditions of a filter make of its cells and rows, worked out when somebody asks. */
export class FilterResults {
  readonly filter: Filter
  readonly #sheet: Sheet
  readonly #rows: Results = []
  readonly #cells: (Results | undefined)[] = []
  /** Other rows may be hidden from now on. */
  readonly #onChange: () => void
  readonly #ends: (() => void)[] = []

  constructor(sheet: Sheet, filter: Filter, onChange: () => void) {
    this.#sheet = sheet
    this.filter = filter
    this.#onChange = onChange
    this.#followFilter()
  }

  /** The results no longer follow the filter. */
  dispose(): void {
    for (const end of this.#ends) end()
  }

  reset(): void {
    this.#rows.length = 0
    this.#cells.length = 0
  }

  /** False for the header, and outside the filter. */
  isHiddenRow(row: number): boolean {
    const { range } = this.filter
    if (!range || !this.filter.isFilterEnabled()) return false
    const offset = row - range.from.row
    if (offset <= 0 || row > range.to.row) return false
    this.#rows[offset] ??= this.#testRow(row)
    return this.#rows[offset]
  }

  isHiddenCell(row: number, col: number): boolean {
    const { range } = this.filter
    const condition = this.filter.getCondition(col)
    if (!range || !condition || row <= range.from.row || row > range.to.row) return false
    const offset = row - range.from.row
    const cells = this.#cells[offset] ?? []
    this.#cells[offset] = cells
    const at = col - range.from.col
    cells[at] ??= isHiddenByCondition(condition, this.#sheet, row, col)
    return cells[at]
  }

  /** Gives the rows that the column's new condition hides, and those that nothing hides any more. */
  changeCondition(col: number, condition: FilterCondition | null): HiddenInfo {
    // What was hidden before must be known to tell what is shown now.
    this.listHiddenRows()
    this.filter.setCondition(col, condition, true)
    return this.#recomputeColumn(col)
  }

  #recomputeColumn(col: number): HiddenInfo {
    const { range } = this.filter
    if (!range) return {}
    const [show, hide] = [new RunBuilder(), new RunBuilder()]
    for (let row = range.from.row + 1; row <= range.to.row; row++) {
      const offset = row - range.from.row
      const cells = this.#cells[offset]
      if (cells) cells[col - range.from.col] = undefined
      if (this.isHiddenCell(row, col)) {
        this.#rows[offset] = true
        hide.push(row)
      } else if (this.#rows[offset]) {
        this.#rows[offset] = undefined
        if (!this.isHiddenRow(row)) show.push(row)
      }
    }
    return { show: show.getResult(), hide: hide.getResult() }
  }

  listHiddenRows(): readonly Span[] {
    const hidden = new RunBuilder()
    const { range } = this.filter
    if (!range) return []
    for (let row = range.from.row + 1; row <= range.to.row; row++) {
      if (this.isHiddenRow(row)) hidden.push(row)
    }
    return hidden.getResult()
  }

  /** Sets which rows are hidden, whatever the conditions say. */
  setRows({ show = [], hide = [] }: HiddenInfo): void {
    const { range } = this.filter
    if (!range) return
    const { from: first, to: last } = range
    for (const [runs, isHidden] of [[show, false] as const, [hide, true] as const]) {
      for (const { from, to } of runs) {
        for (let row = Math.max(from, first.row); row <= Math.min(to, last.row); row++) {
          this.#rows[row - first.row] = isHidden
        }
      }
    }
  }

  /** As far as they are known. */
  get knownRows(): readonly (boolean | undefined)[] {
    return this.#rows
  }

  get knownCells(): readonly (readonly (boolean | undefined)[] | undefined)[] {
    return this.#cells
  }

  /** All columns are looked at: the results are needed again when one condition changes. */
  #testRow(row: number): boolean {
    const { from, to } = this.filter.range!
    let isHidden = false
    for (let col = from.col; col <= to.col; col++) {
      if (this.isHiddenCell(row, col)) isHidden = true
    }
    return isHidden
  }

  #hear<Name extends keyof FilterEvents>(
    name: Name,
    handler: (event: FilterEvents[Name]) => void,
  ): void {
    const { events } = this.filter
    const follow = (event: FilterEvents[Name]) => {
      handler(event)
      this.#sheet.notifyPluginChanges(['filter'])
    }
    events.on(name, follow)
    this.#ends.push(() => events.off(name, follow))
  }

  #followFilter(): void {
    this.#hear('insertRowRange', ({ offset, count }) => {
      insertLines(this.#rows, offset, count)
      insertLines(this.#cells, offset, count)
    })
    this.#hear('removeRowRange', ({ offset, count }) => {
      removeLines(this.#rows, offset, count)
      removeLines(this.#cells, offset, count)
    })
    this.#hear('moveRowRange', ({ offset, count1, count2 }) => {
      swapLines(this.#rows, offset, count1, count2)
      swapLines(this.#cells, offset, count1, count2)
    })
    this.#hear('insertColRange', ({ offset, count }) => {
      for (const cells of this.#cells) if (cells) insertLines(cells, offset, count)
    })
    this.#hear('removeColRange', ({ offset, count }) => {
      this.#removeColumns(offset, count)
      this.#onChange()
    })
    this.#hear('moveColRange', ({ offset, count1, count2 }) => {
      for (const cells of this.#cells) if (cells) swapLines(cells, offset, count1, count2)
    })
    this.#hear('setCondition', ({ offset }) => {
      this.#rows.length = 0
      for (const cells of this.#cells) if (cells) cells[offset] = undefined
      this.#onChange()
    })
  }

  #removeColumns(offset: number, count: number): void {
    this.#cells.forEach((cells, rowOffset) => {
      if (!cells) return
      // What hid the row may have gone.
      if (cells.slice(offset, offset + count).includes(true)) this.#rows[rowOffset] = undefined
      removeLines(cells, offset, count)
    })
  }
}
