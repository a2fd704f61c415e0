import { clamp } from 'es-toolkit'
import { Node } from '../nodes/node.ts'
import { emptyArray } from '../values/empty.ts'
import { signOf } from '../values/numbers.ts'
import { type CellRect, TableCellMap } from './table-cell-map.ts'

export interface CellIndex {
  readonly row: number
  readonly col: number
}

/** A cell that is seen, with the rows and columns that it takes up. */
export interface DisplayCellIndex extends CellIndex {
  readonly row_span: number
  readonly col_span: number
}

export interface CellData extends CellIndex {
  readonly node: Node
  /** from the start of the table's content */
  readonly offset: number
}

export type DisplayCellData = CellData & DisplayCellIndex

export type TableCellVisitor<R> = (cell: Node, offset: number, row: number, column: number) => R

type Bound = number | null | undefined

/**
 * The cells to visit, and who visits them. An absent bound leaves that side open. With `stopOnResult` the first result
 * other than null or undefined ends the walk.
 */
type CellWalk<R> = [
  firstRow: Bound,
  lastRow: Bound,
  firstColumn: Bound,
  lastColumn: Bound,
  visit: TableCellVisitor<R>,
  receiver?: unknown,
  stopOnResult?: boolean,
]

type SiblingPlace = Parameters<TableNode['getSiblingDisplayCellIndex']>

/** One entry of the attribute `colgroup`. */
export interface TableColumn {
  /** px */
  readonly width?: number
}

/**
 * A table with a cell node at every place of its grid. Merging hides the cells under the merged
 * one; their derived state tells so, and which cell covers them.
 */
export class TableNode extends Node {
  getRowSize(): number {
    return this.childCount
  }

  /** Another name of `getRowSize`. */
  getRowCount(): number {
    return this.childCount
  }

  get #columns(): readonly TableColumn[] {
    return this.getAttrValue<readonly TableColumn[]>('colgroup') ?? emptyArray
  }

  getColSize(): number {
    return this.#columns.length
  }

  /** Another name of `getColSize`. */
  getColCount(): number {
    return this.getColSize()
  }

  getColWidth(column: number): number {
    return this.#columns[column]?.width ?? Number.NaN
  }

  getCellsCount(): number {
    return this.getContent().reduce((count, row) => count + row.childCount, 0)
  }

  // Each way to name a cell comes in four forms: its place, node, offset or all of these. An offset is
  // not-a-number where there is no cell, the others are null.

  getCellIndex(row: number, column: number): CellIndex | null {
    return this.getCellNode(row, column) && { row, col: column }
  }

  getCellNode(row: number, column: number): Node | null {
    return this.maybeChild(row)?.maybeChild(column) ?? null
  }

  getCellOffset(row: number, column: number): number {
    return this.getCellData(row, column)?.offset ?? Number.NaN
  }

  getCellData(row: number, column: number): CellData | null {
    return this.#complete(this.getCellIndex(row, column))
  }

  #complete<I extends CellIndex>(index: I | null): (I & CellData) | null {
    if (!index) return null
    const row = this.maybeChild(index.row)
    const node = row?.maybeChild(index.col)
    if (!row || !node) return null
    return { ...index, node, offset: this.offsetAt(index.row) + 1 + row.offsetAt(index.col) }
  }

  /** The cell that is seen at the place: its own or the one that covers it. */
  getDisplayCellIndex(row: number, column: number): DisplayCellIndex | null {
    const own = this.getCellNode(row, column)
    if (!own) return null
    if (own.getState('display')) return { row, col: column, ...spansOf(own) }
    const covering = own.getState<{ row_index: number; col_index: number }>('covered_idx')
    const cell = covering && this.getCellNode(covering.row_index, covering.col_index)
    return cell ? { row: covering.row_index, col: covering.col_index, ...spansOf(cell) } : null
  }

  getDisplayCellNode(row: number, column: number): Node | null {
    return this.getDisplayCellData(row, column)?.node ?? null
  }

  getDisplayCellOffset(row: number, column: number): number {
    return this.getDisplayCellData(row, column)?.offset ?? Number.NaN
  }

  getDisplayCellData(row: number, column: number): DisplayCellData | null {
    return this.#complete(this.getDisplayCellIndex(row, column))
  }

  /** The cell that is seen beside the one seen at the place; the signs give the direction. */
  getSiblingDisplayCellIndex(
    row: number,
    column: number,
    rowDirection: number,
    columnDirection: number,
  ): DisplayCellIndex | null {
    const cell = this.getDisplayCellIndex(row, column)
    if (!cell) return null
    return this.getDisplayCellIndex(
      cell.row + stepOver(cell.row_span, rowDirection),
      cell.col + stepOver(cell.col_span, columnDirection),
    )
  }

  getSiblingDisplayCellNode(...place: SiblingPlace): Node | null {
    return this.getSiblingDisplayCellData(...place)?.node ?? null
  }

  getSiblingDisplayCellOffset(...place: SiblingPlace): number {
    return this.getSiblingDisplayCellData(...place)?.offset ?? Number.NaN
  }

  getSiblingDisplayCellData(...place: SiblingPlace): DisplayCellData | null {
    return this.#complete(this.getSiblingDisplayCellIndex(...place))
  }

  /** The next cell that is seen, row by row; backwards with a direction below 0. */
  getNextDisplayCellIndex(row: number, column: number, direction = 1): DisplayCellIndex | null {
    const cell = this.getDisplayCellIndex(row, column)
    if (!cell) return null
    const step = signOf(direction)
    let nextColumn = cell.col + stepOver(cell.col_span, step)
    for (let r = cell.row; r >= 0 && r < this.childCount; r += step) {
      const { childCount } = this.child(r)
      if (r !== cell.row) nextColumn = step > 0 ? 0 : childCount - 1
      for (let c = nextColumn; c >= 0 && c < childCount; c += step) {
        if (this.getCellNode(r, c)!.getState('display')) return this.getDisplayCellIndex(r, c)
      }
    }
    return null
  }

  getNextDisplayCellNode(row: number, column: number, direction?: number): Node | null {
    return this.getNextDisplayCellData(row, column, direction)?.node ?? null
  }

  getNextDisplayCellOffset(row: number, column: number, direction?: number): number {
    return this.getNextDisplayCellData(row, column, direction)?.offset ?? Number.NaN
  }

  getNextDisplayCellData(row: number, column: number, direction?: number): DisplayCellData | null {
    return this.#complete(this.getNextDisplayCellIndex(row, column, direction))
  }

  /** The nearest place that the table has. */
  getEnsuredCellIndex(row: number, column: number): CellIndex {
    const nearestRow = clamp(row, 0, Math.max(this.childCount - 1, 0))
    const cellCount = this.maybeChild(nearestRow)?.childCount ?? 0
    return { row: nearestRow, col: clamp(column, 0, Math.max(cellCount - 1, 0)) }
  }

  getEnsuredCellNode(row: number, column: number): Node | null {
    return this.getEnsuredCellData(row, column)?.node ?? null
  }

  getEnsuredCellOffset(row: number, column: number): number {
    return this.getEnsuredCellData(row, column)?.offset ?? Number.NaN
  }

  getEnsuredCellData(row: number, column: number): CellData | null {
    return this.#complete(this.getEnsuredCellIndex(row, column))
  }

  /** Every cell in the rectangle, hidden ones too. */
  getRawIdxStoreByRect(rect: CellRect): TableCellMap<true> {
    const cells = new TableCellMap<true>()
    this.#visitPlaces(rect, (row, column) => cells.setAt(row, column, true))
    return cells
  }

  /** The cells that are seen in the rectangle; a merged one may begin outside. */
  getDisplayIdxStoreByRect(rect: CellRect): TableCellMap<true> {
    const cells = new TableCellMap<true>()
    this.#visitPlaces(rect, (row, column) => {
      const seen = this.getDisplayCellIndex(row, column)
      if (seen) cells.setAt(seen.row, seen.col, true)
    })
    return cells
  }

  /** The cells of the rectangle and all that belongs to the merged ones among them. */
  getOpIdxStoreByRect(rect: CellRect): TableCellMap<true> {
    const cells = this.getRawIdxStoreByRect(rect)
    this.getDisplayIdxStoreByRect(rect).forEach((row, column) => {
      const { row_span, col_span } = spansOf(this.child(row).child(column))
      const area = {
        top: row,
        bottom: row + row_span - 1,
        left: column,
        right: column + col_span - 1,
      }
      this.#visitPlaces(area, (r, c) => cells.setAt(r, c, true))
    })
    return cells
  }

  #visitPlaces(rect: CellRect, visit: (row: number, column: number) => void): void {
    const lastRow = Math.min(rect.bottom, this.childCount - 1)
    for (let row = Math.max(rect.top, 0); row <= lastRow; row++) {
      const lastColumn = Math.min(rect.right, this.child(row).childCount - 1)
      for (let column = Math.max(rect.left, 0); column <= lastColumn; column++) visit(row, column)
    }
  }

  forEachCell<R>(...walk: CellWalk<R>): R | undefined {
    return this.#walk(rect => this.getRawIdxStoreByRect(rect), walk)
  }

  /** Each cell that is seen in the range, once. */
  forEachDisplayCell<R>(...walk: CellWalk<R>): R | undefined {
    return this.#walk(rect => this.getDisplayIdxStoreByRect(rect), walk)
  }

  /** Also the cells outside the range that belong to a merged one in it. */
  forEachOperateCell<R>(...walk: CellWalk<R>): R | undefined {
    return this.#walk(rect => this.getOpIdxStoreByRect(rect), walk)
  }

  #walk<R>(
    findCells: (rect: CellRect) => TableCellMap<true>,
    [firstRow, lastRow, firstColumn, lastColumn, ...visitor]: CellWalk<R>,
  ): R | undefined {
    const cells = findCells({
      top: firstRow ?? 0,
      bottom: lastRow ?? Number.POSITIVE_INFINITY,
      left: firstColumn ?? 0,
      right: lastColumn ?? Number.POSITIVE_INFINITY,
    })
    return cells.forEachCell(this, ...visitor)
  }
}

export function isTableNode(node: Node): node is TableNode {
  return node instanceof TableNode
}

/** From the first row or column of a cell to the one after or before it. */
function stepOver(span: number, direction: number): number {
  if (direction > 0) return span
  return direction < 0 ? -1 : 0
}

function spansOf(cell: Node): Pick<DisplayCellIndex, 'row_span' | 'col_span'> {
  return {
    row_span: cell.getState('view_rowspan', 1),
    col_span: cell.getState('view_colspan', 1),
  }
}
