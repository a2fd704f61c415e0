import { isOneCell } from '../../model/cells/merged-cell.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import { HighlightRange } from '../../range/highlight-range.ts'
import { RangeType } from '../../range/range-place.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { HookRunner, SelectedHeaders } from '../hooks/grid-hooks.ts'
import type { SheetView } from '../view/sheet-view.ts'
import type { SelectionArea } from './selection-area.ts'

/** What selections ask of the grid that they belong to. */
export interface SelectionOwner extends HookRunner {
  readonly sheet: Sheet | null
  readonly view: SheetView
  getFirstVisibleRow(): number
  getFirstVisibleCol(): number
}

/**
 * Areas of cells, of which one is active. A range begins at its active cell, `highlight`, and `to` is the
 * end that moves.
 */
export abstract class SelectionSet {
  protected readonly hot: SelectionOwner
  #areas: readonly SelectionArea[] = []
  /** -1 for none */
  #activeIndex = -1
  #isInProgress = false
  #selectedHeader: SelectedHeaders = { rows: false, cols: false }

  constructor(grid: SelectionOwner) {
    this.hot = grid
  }

  protected abstract createArea(index: number): SelectionArea

  getLength(): number {
    return this.#areas.length
  }

  getAll(): readonly SelectionArea[] {
    return this.#areas
  }

  getActive(): SelectionArea | undefined {
    return this.#areas[this.#activeIndex]
  }

  get activeIndex(): number {
    return this.#activeIndex
  }

  /** With -1 no area is active, and the next range that is set becomes a new one beside the others. */
  setActive(index: number): void {
    this.#activeIndex = index
  }

  /** Copies, in the order in which they were selected. */
  getMultiRange(): HighlightRange[] {
    return this.#areas.flatMap(({ cellRange }) => cellRange?.clone() ?? [])
  }

  /** Whether the pointer is selecting right now. */
  isInProgress(): boolean {
    return this.#isInProgress
  }

  get selectedHeader(): SelectedHeaders {
    return this.#selectedHeader
  }

  setSelectedHeaders(headers: Partial<SelectedHeaders>): void {
    this.#selectedHeader = { ...this.#selectedHeader, ...headers }
  }

  clear(): void {
    this.setAreas([])
  }

  protected setAreas(areas: readonly SelectionArea[], active = areas.length - 1): void {
    this.#areas = areas
    this.setActive(active)
  }

  push(range: HighlightRange): void {
    const area = this.createArea(this.#areas.length)
    area.cellRange = range
    this.setAreas([...this.#areas, area])
  }

  /** More than what shows as one cell. */
  isMultiple(): boolean {
    const range = this.getActive()?.cellRange
    return range ? !isOneCell(this.hot.sheet, range.clone().normalize()) : false
  }

  /** At a header, -1, whole rows or columns are selected. */
  beginSelect(event: MouseEvent, { row, col }: Coord): void {
    this.#isInProgress = true
    this.#selectedHeader = { rows: col < 0, cols: row < 0 }
    const cell = { row: Math.max(row, 0), col: Math.max(col, 0) }
    if (event.shiftKey && this.getActive()?.cellRange) this.moveSelect(cell)
    else this.selectAt(event, cell)
  }

  protected selectAt(_event: MouseEvent, cell: Coord): void {
    this.setRangeStart(cell)
    this.moveSelect(cell)
  }

  moveSelect(coord: Coord): void {
    const range = this.getActive()?.cellRange
    const { sheet } = this.hot
    if (!range || !sheet) return
    const { rows, cols } = this.#selectedHeader
    range.type = toRangeType(this.#selectedHeader)
    if (!rows && !cols) {
      this.setRangeEnd(coord)
      return
    }
    range.from = { ...range.highlight.from }
    range.to = { row: Math.max(coord.row, 0), col: Math.max(coord.col, 0) }
    if (cols) selectWhole(range, 'row', sheet)
    if (rows) selectWhole(range, 'col', sheet)
    this.onRangeSelected(range)
  }

  finishSelect(): void {
    this.#isInProgress = false
  }

  /** The active area begins anew at the cell. */
  setRangeStart({ row, col }: Coord): void {
    this.hot.runHooks('beforeSetRangeStart', { row, col })
    const range = new HighlightRange(row, col, row, col, toRangeType(this.#selectedHeader))
    const active = this.getActive()
    if (active) active.cellRange = range
    else this.push(range)
    this.hot.runHooks('afterSetRangeStart', range)
  }

  /** At a header, -1, the range ends with the first line in view. */
  setRangeEnd({ row, col }: Coord, scrolls = false): void {
    const range = this.getActive()?.cellRange
    if (!range) return
    range.from = { ...range.highlight.from }
    range.to = {
      row: row < 0 ? this.hot.getFirstVisibleRow() : row,
      col: col < 0 ? this.hot.getFirstVisibleCol() : col,
    }
    this.hot.runHooks('beforeSetRangeEnd', range, this.#selectedHeader)
    if (scrolls) this.#scrollTo(range)
    this.onRangeSelected(range)
  }

  protected onRangeSelected(_range: HighlightRange): void {}

  /** Takes the place of the active area. */
  setRange(start: Coord, end: Coord, scrolls = false): void {
    this.#selectedHeader = { rows: false, cols: false }
    this.setRangeStart(start)
    this.setRangeEnd(end, scrolls)
    const range = this.getActive()?.cellRange
    const { sheet } = this.hot
    if (!range || !sheet) return
    range.type = toRangeType({
      rows: range.getWidth() === sheet.countCols(),
      cols: range.getHeight() === sheet.countRows(),
    })
  }

  addRange([firstRow, firstCol, lastRow, lastCol]: RangeJson): void {
    this.setActive(-1)
    this.setRange({ row: firstRow, col: firstCol }, { row: lastRow, col: lastCol })
  }

  /** Selects the cell that lies so far from the active one. */
  transformStart(rowDelta: number, colDelta: number): void {
    const range = this.getActive()?.cellRange
    if (!range) return
    const step = { row: rowDelta, col: colDelta }
    // Who listens changes the step itself, such as to pass hidden lines.
    this.hot.runHooks('modifyTransformStart', step, range)
    const target = this.#keepInSheet(range.highlight.from, step)
    if (target) this.setRange(target, target, true)
  }

  /** Moves the end of the active range. As in `transformStart`, hooks may change the step. */
  transformEnd(rowDelta: number, colDelta: number): void {
    const range = this.getActive()?.cellRange
    if (!range) return
    const step = { row: rowDelta, col: colDelta }
    this.hot.runHooks('modifyTransformEnd', step, range)
    const target = this.#keepInSheet(range.to, step)
    if (target) this.setRangeEnd(target, true)
  }

  #scrollTo(range: HighlightRange): void {
    const { view } = this.hot
    const { row, col } = this.isMultiple() ? range.to : range.from
    const cell = new SheetRange(row, col, row, col)
    // Whole rows end at the last column, which nobody wants to go to.
    if (range.type === RangeType.row) view.scrollToRow(cell)
    else if (range.type === RangeType.col) view.scrollToCol(cell)
    else view.scrollToRange(cell)
  }

  #keepInSheet({ row, col }: Coord, step: Coord): Coord | undefined {
    const { sheet } = this.hot
    if (!sheet) return undefined
    return {
      row: Math.min(Math.max(row + step.row, 0), sheet.countRows() - 1),
      col: Math.min(Math.max(col + step.col, 0), sheet.countCols() - 1),
    }
  }
}

function toRangeType({ rows, cols }: SelectedHeaders): RangeType {
  if (rows) return cols ? RangeType.all : RangeType.row
  return cols ? RangeType.col : RangeType.cell
}

function selectWhole({ from, to }: HighlightRange, axis: Axis, sheet: Sheet): void {
  from[axis] = 0
  to[axis] = sheet.countLines(axis) - 1
}
