/*
 * Holds one area for the row and one for the column, both made from the same range. `setRange`
 * fills the two whether or not they show, and `getAll` picks by the flags at the time it is
 * called, so a change of display needs no new range.
 */
import { HighlightRange } from '../../range/highlight-range.ts'
import { RangeType } from '../../range/range-place.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { SelectionArea } from './selection-area.ts'

/** Lights up the row and the column of the active cell. */
export class HintSelection {
  readonly #row = createHint()
  readonly #col = createHint()
  #display = { row: false, col: false }
  /** While people step through what a search found, both show, whatever `#display` says. */
  #isSearching = false

  /**
   * Asking the row alone is enough, because `setRange` fills or empties both together.
   */
  getAll(): SelectionArea[] {
    const areas: SelectionArea[] = []
    if (this.#row.isEmpty()) return areas
    if (this.#display.row || this.#isSearching) areas.push(this.#row)
    if (this.#display.col || this.#isSearching) areas.push(this.#col)
    return areas
  }

  /**
   * Merges into what is set: `{ row: true }` leaves the column as it was.
   */
  setDisplay(display: { readonly row?: boolean; readonly col?: boolean }): void {
    this.#display = { ...this.#display, ...display }
  }

  /** Answers whether that changed anything. */
  setSearchDisplay(isSearching: boolean): boolean {
    const isNew = this.#isSearching !== isSearching
    this.#isSearching = isSearching
    return isNew
  }

  /**
   * Null empties both areas. Otherwise they get the same corners and differ in their type, which
   * makes one a row and the other a column.
   */
  setRange(range: SheetRange | null): void {
    this.#row.cellRange = range && toLines(range, RangeType.row)
    this.#col.cellRange = range && toLines(range, RangeType.col)
  }
}

function createHint(): SelectionArea {
  return new SelectionArea({ className: 'hint-selection', color: '#FF7C001A' })
}

function toLines({ from, to }: SheetRange, type: RangeType): HighlightRange {
  return new HighlightRange(from.row, from.col, to.row, to.col, type)
}
