/*
 * Works out which table cells a selection covers and what can be done with them. The constructor
 * finds the table, turns the given positions into a rectangle with an anchor and a head corner,
 * and asks the table for three sets of cells within it. The getters answer from those sets, and
 * lists of positions are resolved on first request and then kept. Nothing is recomputed later, so
 * a helper describes the table node it was made from.
 */
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import type { CellRect, TableCellMap } from '../tables/table-cell-map.ts'
import { type CellIndex, isTableNode, type TableNode } from '../tables/table-node.ts'

/**
 * `anchor` and `head` are opposite corners of `rect`, not necessarily cells that were given.
 */
interface CellRectInfo {
  readonly rect: CellRect
  readonly anchor: CellIndex
  readonly head: CellIndex
}

/**
 * A rectangle of table cells, and which cells that means where some are merged: all nodes in it
 * (raw), the cells that are seen (display), and those that an operation has to touch (op).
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
  // The positions before those cells, once they were asked for.
  #rawPositions: readonly ResolvedPos[] | undefined
  #displayPositions: readonly ResolvedPos[] | undefined
  #opPositions: readonly ResolvedPos[] | undefined

  /** From positions before cells of one table; the directions lead from the anchor to the head. */
  constructor(positions: readonly ResolvedPos[], rowDirection: number, columnDirection: number) {
    // Only the first position is used to find the table; the others are taken to lie in the same
    // one. An empty list ends in the error below.
    const $table = positions[0]?.maybeShrink('Table')
    const table = $table?.self
    if (!$table || !table || !isTableNode(table)) {
      throw new RangeError('Given resolved pos does not inside table')
    }
    this.$table = $table
    this.table = table
    const info = this.getIndexRectInfo($table, positions, rowDirection, columnDirection)
    this.sel_rect = info.rect
    this.anchor = info.anchor
    this.head = info.head
    // All three sets come from the same rectangle, so it has to be known before them.
    this.raw_idx_store_ = table.getRawIdxStoreByRect(info.rect)
    this.display_idx_store_ = table.getDisplayIdxStoreByRect(info.rect)
    this.op_idx_store_ = table.getOpIdxStoreByRect(info.rect)
  }

  getRawResolvedPosArray(): readonly ResolvedPos[] {
    // Positions are resolved against `$table`, and later calls return the same array.
    this.#rawPositions ??= this.raw_idx_store_.toResolvedPosArray(this.$table)
    return this.#rawPositions
  }

  getDisplayResolvedPosArray(): readonly ResolvedPos[] {
    this.#displayPositions ??= this.display_idx_store_.toResolvedPosArray(this.$table)
    return this.#displayPositions
  }

  getOpResolvedPosArray(): readonly ResolvedPos[] {
    this.#opPositions ??= this.op_idx_store_.toResolvedPosArray(this.$table)
    return this.#opPositions
  }

  get mergedCellResolvedPosArray(): readonly ResolvedPos[] {
    return this.getOpResolvedPosArray().filter(({ self: cell }) => {
      // Cells that aren't displayed are left out; of the rest, a span above 1 in either direction
      // is enough.
      if (!cell?.getState('display')) return false
      return cell.getState('view_rowspan', 1) > 1 || cell.getState('view_colspan', 1) > 1
    })
  }

  get tableDoms(): Element[] {
    return this.table.dom ? [this.table.dom] : []
  }

  get cellDoms(): Element[] {
    // Cells without an element are skipped, so the list may be shorter than that of the positions.
    return this.getDisplayResolvedPosArray()
      .map(({ self }) => self?.dom)
      .filter(dom => dom != null)
  }

  /** The cells to operate on leave no gap in a rectangle. */
  get isSquare(): boolean {
    const { op_idx_store_: cells } = this
    // Two rows by three columns need exactly 6 cells; with 5 there is a gap. The sides needn't be
    // equal, and an empty set doesn't count.
    const count = cells.getRectRowSize() * cells.getRectColSize()
    return count > 0 && count === cells.flattenToArray().length
  }

  get isOnlyOneVisibleCell(): boolean {
    // Counts displayed cells, so one merged cell is a single cell however many places it spans.
    return this.display_idx_store_.flattenToArray().length === 1
  }

  get isSingleRow(): boolean {
    return this.op_idx_store_.getRectRowSize() === 1
  }

  get isSingleCol(): boolean {
    return this.op_idx_store_.getRectColSize() === 1
  }

  get canBeMerged(): boolean {
    // A single visible cell has nothing to merge with.
    return this.isSquare && !this.isOnlyOneVisibleCell
  }

  get canBeUnmerged(): boolean {
    return this.mergedCellResolvedPosArray.length > 0
  }

  /** Around cells, each given by the position before it */
  getIndexRect(positions: readonly ResolvedPos[]): CellRect {
    // Each position lies in a row, so its own index is the column and the index one level up is
    // the row.
    return enclose(positions.map($cell => ({ row: $cell.index(-1), col: $cell.index() })))
  }

  getCornerIndex(rect: CellRect, isBottom: boolean, isRight: boolean): CellIndex {
    return { row: isBottom ? rect.bottom : rect.top, col: isRight ? rect.right : rect.left }
  }

  getAnchorIndex(rect: CellRect, rowDirection: number, columnDirection: number): CellIndex {
    // The anchor is where the selection started: a negative direction puts it at the bottom or the
    // right. For rows 1 to 2 and columns 1 to 3 with directions −1 and 1, it is row 2, column 1.
    return this.getCornerIndex(rect, rowDirection < 0, columnDirection < 0)
  }

  getHeadIndex(rect: CellRect, rowDirection: number, columnDirection: number): CellIndex {
    // The opposite corner, row 1, column 3 in the same example. A direction of 0 counts as forward
    // in both methods, which keeps the two corners opposite.
    return this.getCornerIndex(rect, rowDirection >= 0, columnDirection >= 0)
  }

  /** The corners are moved into the table where its rows are of different lengths. */
  getIndexRectInfo(
    $table: ResolvedPos,
    positions: readonly ResolvedPos[],
    rowDirection: number,
    columnDirection: number,
  ): CellRectInfo {
    const table = $table.self as TableNode
    const given = this.getIndexRect(positions)
    const moveInside = ({ row, col }: CellIndex) => table.getEnsuredCellIndex(row, col)
    const anchor = moveInside(this.getAnchorIndex(given, rowDirection, columnDirection))
    const head = moveInside(this.getHeadIndex(given, rowDirection, columnDirection))
    // The rectangle is taken again from the moved corners, since either may have left the edge of
    // the given one.
    return { rect: enclose([anchor, head]), anchor, head }
  }
}

function enclose(cells: readonly CellIndex[]): CellRect {
  // Without cells the result is the single place 0, 0. Both ends of a rectangle are inclusive.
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
