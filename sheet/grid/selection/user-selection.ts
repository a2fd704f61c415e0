/*
 * Keeps the areas that the pointer, the keyboard or a caller selects, and tells the grid's hooks
 * when they change. The base class runs the steps of selecting: `beginSelect` leads to `selectAt`,
 * which sets the start and then the end of a range. The overrides here decide what a click keeps,
 * mark the active area and run the hooks. Beside the areas there is the origin of a row of Tabs,
 * which outlives one `finishSelect` after each save. The rest moves the active cell within the
 * ranges and fits the ranges to a sheet whose size changes.
 */
import { isCtrl } from '#kit/core/dom/keys.ts'
import { type HighlightDirection, nextHighlight } from '../../features/layout/next-highlight.ts'
import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { HighlightRange } from '../../range/highlight-range.ts'
import { hasOverlappingRanges } from '../../range/range-tree.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { SelectionArea } from './selection-area.ts'
import { SelectionSet } from './selection-set.ts'

/** Where a row of Tabs began: Enter goes back there. */
interface TabOrigin extends Coord {
  /** The Tab's own move doesn't end the row. */
  skipNextClear: boolean
}

/**
 * `highlight` is recorded apart from the ranges because `setHighlight` can move the active cell
 * away from the `from` of its range.
 */
export interface SelectionRecord {
  readonly ranges: readonly RangeJson[]
  readonly activeIndex: number
  readonly highlight: Coord | null
}

/** What the person selected. */
export class UserSelection extends SelectionSet {
  /** Not while cells of another sheet are picked for a formula. */
  isShown = true
  #tabOrigin: TabOrigin | null = null

  protected override createArea(): SelectionArea {
    return new SelectionArea({
      className: 'multi-area',
      color: 'rgba(38, 152, 110, 0.1)',
      borderStyle: '2px solid #26986E',
    })
  }

  /**
   * The base calls this after each change of the list, so the flags follow the new areas. With -1
   * no area keeps its highlight or its handle.
   */
  override setActive(index: number): void {
    super.setActive(index)
    for (const [at, area] of this.getAll().entries()) {
      area.hasHighlight = at === index
      area.hasCorner = at === index
    }
  }

  listShown(): readonly SelectionArea[] {
    return this.isShown ? this.getAll() : []
  }

  getHighlightRange(): SheetRange | null {
    return this.getActive()?.cellRange?.highlight ?? null
  }

  getHighlightCoord(): Coord | null {
    return this.getHighlightRange()?.from ?? null
  }

  /**
   * Comparing with `false` makes an empty list, where the result is `undefined`, count as not
   * selected.
   */
  isSelected(): boolean {
    return this.getAll()[0]?.isEmpty() === false
  }

  hasOverlaps(): boolean {
    return hasOverlappingRanges(this.getMultiRange())
  }

  override beginSelect(event: MouseEvent, coord: Coord): void {
    // A context menu is for what is selected already.
    const isSelected = this.getAll().some(({ cellRange }) => cellRange?.includes(coord, false))
    // Returning before the base method runs leaves the ranges, the selected headers and the
    // progress flag as they are.
    if (isContextClick(event) && isSelected) return
    super.beginSelect(event, coord)
  }

  protected override selectAt(event: MouseEvent, cell: Coord): void {
    // With no area active, `setRangeStart` pushes a new one beside the others, which is how Ctrl
    // adds a range. Otherwise the list is emptied first, and the same call pushes its first area.
    const isAdding = isCtrl(event) && !event.altKey
    if (isAdding && !isContextClick(event)) this.setActive(-1)
    else this.clear()
    super.selectAt(event, cell)
  }

  override finishSelect(): void {
    super.finishSelect()
    const range = this.getActive()?.cellRange
    if (range) this.hot.runHooks('afterSelectionEnd', range)
    // After Tab at B2 the origin is B2 with the flag set. The first finish just lowers the flag,
    // and a second one without another Tab in between forgets B2.
    if (this.#tabOrigin?.skipNextClear) this.#tabOrigin.skipNextClear = false
    else this.#tabOrigin = null
  }

  override setRangeStart(coord: Coord): void {
    super.setRangeStart(coord)
    this.#tellHighlight()
  }

  /**
   * Runs whenever the end of the range is set, so many times during a drag, while
   * `afterSelectionEnd` waits for `finishSelect`.
   */
  protected override onRangeSelected(range: HighlightRange): void {
    this.hot.runHooks('afterSelection', range)
  }

  /**
   * An origin that exists wins over the active cell: Tab at B2 and again at C2 still leaves B2 as
   * the origin. Each call raises the flag again.
   */
  saveTabCoords(): void {
    const cell = this.#tabOrigin ?? this.getHighlightCoord()
    if (cell) this.#tabOrigin = { row: cell.row, col: cell.col, skipNextClear: true }
  }

  forgetTabCoords(): void {
    this.#tabOrigin = null
  }

  getTabCoords(): Coord | null {
    return this.#tabOrigin
  }

  deselect(): void {
    this.clear()
    this.hot.runHooks('afterDeselect')
  }

  /** Only the active range remains. */
  removeRedundantSel(): void {
    const active = this.getActive()
    if (active && this.getLength() > 1) this.setAreas([active])
  }

  /** In place of what was selected. Numbers beyond the sheet mean its last row or column. */
  selectRanges(ranges: readonly RangeJson[]): void {
    const { sheet } = this.hot
    if (!sheet) return
    const [rows, cols] = [sheet.countRows(), sheet.countCols()]
    // In a sheet of 100 rows, 250 becomes 99 and -1 becomes 0.
    const keepIn = (index: number, count: number) => Math.min(Math.max(index, 0), count - 1)
    // `addRange` puts each range beside those already there, so the old ones must go first. The
    // last range given ends up active.
    this.clear()
    this.forgetTabCoords()
    for (const [row, col, lastRow, lastCol] of ranges) {
      this.addRange([
        keepIn(row, rows),
        keepIn(col, cols),
        keepIn(lastRow, rows),
        keepIn(lastCol, cols),
      ])
    }
  }

  /** Goes on inside what is selected: to the next cell, from the last to the next range. */
  nextHighlight(direction: HighlightDirection): void {
    const range = this.getActive()?.cellRange
    const { sheet } = this.hot
    if (!range || !sheet) return
    const next = nextHighlight(sheet, range, range.highlight.from, direction)
    if (next) {
      this.setHighlight(next)
      return
    }
    const step = direction === 'down' || direction === 'right' ? 1 : -1
    const count = this.getLength()
    // Adding `count` keeps the remainder from being negative: going back from the first of three
    // ranges gives (0 - 1 + 3) % 3 = 2, the last. A single range leads back to itself.
    this.setActive((this.activeIndex + step + count) % count)
    const entered = this.getActive()?.cellRange
    if (!entered) return
    // Going back enters a range at its far end, so that its cells are passed in reverse.
    this.setHighlight(step === 1 ? entered.getTopLeftCorner() : entered.getBottomRightCorner())
  }

  /**
   * Sets just `highlight` of the active range. A later `setRangeEnd` or `moveSelect` makes the
   * range begin at this cell.
   */
  setHighlight(coord: Coord): void {
    const range = this.getActive()?.cellRange
    if (!range) return
    range.highlight = toCellRange(this.hot.sheet, coord)
    this.#tellHighlight()
  }

  /** The sheet may have fewer cells than before. */
  clampSelections(): void {
    const { sheet } = this.hot
    if (!sheet) return
    const last = { row: sheet.countRows() - 1, col: sheet.countCols() - 1 }
    const clamp = ({ row, col }: Coord): Coord => ({
      row: Math.min(row, last.row),
      col: Math.min(col, last.col),
    })
    for (const { cellRange } of this.getAll()) {
      if (!cellRange) continue
      cellRange.from = clamp(cellRange.from)
      cellRange.to = clamp(cellRange.to)
    }
    const highlight = this.getHighlightCoord()
    // The hook for a new highlight runs only if the active cell really lay outside, such as row 8
    // when the last row is now 4.
    if (highlight && (highlight.row > last.row || highlight.col > last.col)) {
      this.setHighlight(clamp(highlight))
    }
  }

  onCreateRowCol(axis: Axis, index: number, amount: number): void {
    for (const { cellRange } of this.getAll()) cellRange?.createRowCol(axis, index, amount)
  }

  /** Areas of which nothing remains are gone. */
  onRemoveRowCol(axis: Axis, index: number, amount: number): void {
    const active = this.getActive()
    // `removeRowCol` changes each range, and answers whether anything of it is left.
    const left = this.getAll().filter(({ cellRange }) =>
      cellRange?.removeRowCol(axis, index, amount),
    )
    // The index of the active area shifts when areas before it vanish, so it is looked up anew. If
    // the active area itself is gone, the last remaining one takes over, and with none left the
    // index is -1.
    const isLeft = active !== undefined && left.includes(active)
    this.setAreas(left, isLeft ? left.indexOf(active) : left.length - 1)
  }

  toJSON(): SelectionRecord {
    const highlight = this.getHighlightCoord()
    return {
      ranges: this.getMultiRange().map(({ from, to }) => [from.row, from.col, to.row, to.col]),
      activeIndex: this.activeIndex,
      highlight: highlight && { ...highlight },
    }
  }

  #tellHighlight(): void {
    const highlight = this.getHighlightRange()
    if (highlight) this.hot.runHooks('highlightchanged', highlight)
  }
}
