import { clamp } from 'es-toolkit'
import { Node } from '../nodes/node.ts'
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

export interface DisplayCellData extends DisplayCellIndex {
  readonly node: Node
  /** from the start of the table's content */
  readonly offset: number
}

export type TableCellVisitor<R> = (cell: Node, offset: number, row: number, column: number) => R

type Bound = number | null | undefined

/**
 * A table with a cell node at every place of its grid. Merging hides the cells under the merged
 * one; their derived state tells so, and which cell covers them.
 */
export class TableNode extends Node {
  getRowSize(): number {
    return this.childCount
  }

  getColSize(): number {
    return this.getAttrValue<readonly unknown[] | undefined>('colgroup')?.length ?? 0
  }

  getCellNode(row: number, column: number): Node | null {
    return this.maybeChild(row)?.maybeChild(column) ?? null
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

  getDisplayCellData(row: number, column: number): DisplayCellData | null {
    const index = this.getDisplayCellIndex(row, column)
    if (!index) return null
    const cells = this.child(index.row)
    const offset = this.offsetAt(index.row) + 1 + cells.offsetAt(index.col)
    return { ...index, node: cells.child(index.col), offset }
  }

  /** The nearest place that the table has. */
  getEnsuredCellIndex(row: number, column: number): CellIndex {
    const nearestRow = clamp(row, 0, Math.max(this.childCount - 1, 0))
    const cellCount = this.maybeChild(nearestRow)?.childCount ?? 0
    return { row: nearestRow, col: clamp(column, 0, Math.max(cellCount - 1, 0)) }
  }

  getRawIdxStoreByRect(rect: CellRect): TableCellMap<true> {
    const cells = new TableCellMap<true>()
    this.#visitPlaces(rect, (row, column) => cells.setAt(row, column, true))
    return cells
  }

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

  /**
   * An absent bound leaves that side open. With `stopOnResult` the first result that is there ends
   * it.
   */
  forEachCell<R>(
    firstRow: Bound,
    lastRow: Bound,
    firstColumn: Bound,
    lastColumn: Bound,
    visit: TableCellVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const rect = toRect(firstRow, lastRow, firstColumn, lastColumn)
    return this.getRawIdxStoreByRect(rect).forEachCell(this, visit, receiver, stopOnResult)
  }

  /** Each cell that is seen in the range, once. */
  forEachDisplayCell<R>(
    firstRow: Bound,
    lastRow: Bound,
    firstColumn: Bound,
    lastColumn: Bound,
    visit: TableCellVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const rect = toRect(firstRow, lastRow, firstColumn, lastColumn)
    return this.getDisplayIdxStoreByRect(rect).forEachCell(this, visit, receiver, stopOnResult)
  }

  /** Also the cells outside the range that belong to a merged one in it. */
  forEachOperateCell<R>(
    firstRow: Bound,
    lastRow: Bound,
    firstColumn: Bound,
    lastColumn: Bound,
    visit: TableCellVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const rect = toRect(firstRow, lastRow, firstColumn, lastColumn)
    return this.getOpIdxStoreByRect(rect).forEachCell(this, visit, receiver, stopOnResult)
  }
}

export function isTableNode(node: Node): node is TableNode {
  return node instanceof TableNode
}

function spansOf(cell: Node): Pick<DisplayCellIndex, 'row_span' | 'col_span'> {
  return {
    row_span: cell.getState('view_rowspan', 1),
    col_span: cell.getState('view_colspan', 1),
  }
}

function toRect(top: Bound, bottom: Bound, left: Bound, right: Bound): CellRect {
  return {
    top: top ?? 0,
    bottom: bottom ?? Number.POSITIVE_INFINITY,
    left: left ?? 0,
    right: right ?? Number.POSITIVE_INFINITY,
  }
}
