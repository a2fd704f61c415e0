import type { ResolvedPos } from '../positions/resolved-pos.ts'
import type { CellRect, TableCellMap } from './table-cell-map.ts'
import { type CellIndex, isTableNode, type TableNode } from './table-node.ts'

export interface CellRectInfo {
  readonly rect: CellRect
  readonly anchor: CellIndex
  readonly head: CellIndex
}

/**
 * A rectangle of table cells, and which cells that means where some are merged: all nodes in it (raw), the
 * cells that are seen (display), and those that an operation has to touch (op).
 */
export class CellSelectionHelper {
  readonly $table: ResolvedPos
  readonly table: TableNode
  readonly sel_rect: CellRect
  readonly anchor: CellIndex
  readonly head: CellIndex
  readonly raw_idx_store_: TableCellMap<true>
  readonly display_idx_store_: TableCellMap<true>
  readonly op_idx_store_: TableCellMap<true>
  raw_resolved_pos_arr_: readonly ResolvedPos[] | undefined
  display_resolved_pos_arr_: readonly ResolvedPos[] | undefined
  op_resolved_pos_arr_: readonly ResolvedPos[] | undefined

  /** From positions before cells of one table; the directions lead from the anchor to the head. */
  constructor(positions: readonly ResolvedPos[], rowDirection: number, columnDirection: number) {
    const $table = positions[0]?.maybeShrink('Table')
    const table = $table?.self
    if (!$table || !table || !isTableNode(table)) throw notInTable()
    this.$table = $table
    this.table = table
    const info = this.getIndexRectInfo($table, positions, rowDirection, columnDirection)
    this.sel_rect = info.rect
    this.anchor = info.anchor
    this.head = info.head
    this.raw_idx_store_ = table.getRawIdxStoreByRect(info.rect)
    this.display_idx_store_ = table.getDisplayIdxStoreByRect(info.rect)
    this.op_idx_store_ = table.getOpIdxStoreByRect(info.rect)
  }

  getRawResolvedPosArray(): readonly ResolvedPos[] {
    this.raw_resolved_pos_arr_ ??= this.raw_idx_store_.toResolvedPosArray(this.$table)
    return this.raw_resolved_pos_arr_
  }

  getDisplayResolvedPosArray(): readonly ResolvedPos[] {
    this.display_resolved_pos_arr_ ??= this.display_idx_store_.toResolvedPosArray(this.$table)
    return this.display_resolved_pos_arr_
  }

  getOpResolvedPosArray(): readonly ResolvedPos[] {
    this.op_resolved_pos_arr_ ??= this.op_idx_store_.toResolvedPosArray(this.$table)
    return this.op_resolved_pos_arr_
  }

  get mergedCellResolvedPosArray(): readonly ResolvedPos[] {
    return this.getOpResolvedPosArray().filter(({ self: cell }) => {
      if (!cell?.getState('display')) return false
      return cell.getState('view_rowspan', 1) > 1 || cell.getState('view_colspan', 1) > 1
    })
  }

  get tableDoms(): Element[] {
    return this.table.dom ? [this.table.dom] : []
  }

  get cellDoms(): Element[] {
    return this.getDisplayResolvedPosArray()
      .map(({ self }) => self?.dom)
      .filter(dom => dom != null)
  }

  /** The cells to operate on leave no gap in a rectangle. */
  get isSquare(): boolean {
    const { op_idx_store_: cells } = this
    const count = cells.getRectRowSize() * cells.getRectColSize()
    return count > 0 && count === cells.flattenToArray().length
  }

  get isOnlyOneVisibleCell(): boolean {
    return this.display_idx_store_.flattenToArray().length === 1
  }

  get isSingleRow(): boolean {
    return this.op_idx_store_.getRectRowSize() === 1
  }

  get isSingleCol(): boolean {
    return this.op_idx_store_.getRectColSize() === 1
  }

  get canBeMerged(): boolean {
    return this.isSquare && !this.isOnlyOneVisibleCell
  }

  get canBeUnmerged(): boolean {
    return this.mergedCellResolvedPosArray.length > 0
  }

  /** What encloses the cells that stand after the positions. */
  getIndexRect(positions: readonly ResolvedPos[]): CellRect {
    return enclose(positions.map($cell => ({ row: $cell.index(-1), col: $cell.index() })))
  }

  getCornerIndex(rect: CellRect, isBottom: boolean, isRight: boolean): CellIndex {
    return { row: isBottom ? rect.bottom : rect.top, col: isRight ? rect.right : rect.left }
  }

  getAnchorIndex(rect: CellRect, rowDirection: number, columnDirection: number): CellIndex {
    return this.getCornerIndex(rect, rowDirection < 0, columnDirection < 0)
  }

  getHeadIndex(rect: CellRect, rowDirection: number, columnDirection: number): CellIndex {
    return this.getCornerIndex(rect, rowDirection > 0, columnDirection > 0)
  }

  /** The corners are moved into the table where its rows are of different lengths. */
  getIndexRectInfo(
    { self: table }: ResolvedPos,
    positions: readonly ResolvedPos[],
    rowDirection: number,
    columnDirection: number,
  ): CellRectInfo {
    if (!table || !isTableNode(table)) throw notInTable()
    const given = this.getIndexRect(positions)
    const anchor = this.getAnchorIndex(given, rowDirection, columnDirection)
    const head = this.getHeadIndex(given, rowDirection, columnDirection)
    const nearestAnchor = table.getEnsuredCellIndex(anchor.row, anchor.col)
    const nearestHead = table.getEnsuredCellIndex(head.row, head.col)
    return {
      rect: enclose([nearestAnchor, nearestHead]),
      anchor: nearestAnchor,
      head: nearestHead,
    }
  }
}

function notInTable(): RangeError {
  return new RangeError('Given resolved pos does not inside table')
}

function enclose(cells: readonly CellIndex[]): CellRect {
  const [first = { row: 0, col: 0 }] = cells
  const rect = { top: first.row, bottom: first.row, left: first.col, right: first.col }
  for (const { row, col } of cells) {
    rect.top = Math.min(rect.top, row)
    rect.bottom = Math.max(rect.bottom, row)
    rect.left = Math.min(rect.left, col)
    rect.right = Math.max(rect.right, col)
  }
  return rect
}
