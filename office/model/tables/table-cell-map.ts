import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'

/** Indexes of rows and columns; all four are included. */
export interface CellRect {
  readonly top: number
  readonly bottom: number
  readonly left: number
  readonly right: number
}

export interface CellEntry<T> {
  readonly row_index: number
  readonly col_index: number
  readonly data: T
}

type CellVisitor<T, R> = (
  cell: Node,
  /** from the start of the table's content */
  offset: number,
  row: number,
  column: number,
  data: T,
) => R

/** A value for some places of a table's grid. They are listed row by row. */
export class TableCellMap<T = unknown> {
  readonly index_map = new Map<number, Map<number, T>>()
  // The bounds of all places ever set; absent in an empty map.
  row_idx_min: number | undefined
  row_idx_max: number | undefined
  col_idx_min: number | undefined
  col_idx_max: number | undefined

  getAt(row: number, column: number): T | undefined {
    return this.index_map.get(row)?.get(column)
  }

  setAt(row: number, column: number, data: T): void {
    let cells = this.index_map.get(row)
    if (!cells) {
      cells = new Map()
      this.index_map.set(row, cells)
    }
    cells.set(column, data)
    this.row_idx_min = Math.min(this.row_idx_min ?? row, row)
    this.row_idx_max = Math.max(this.row_idx_max ?? row, row)
    this.col_idx_min = Math.min(this.col_idx_min ?? column, column)
    this.col_idx_max = Math.max(this.col_idx_max ?? column, column)
  }

  setRange(
    firstRow: number,
    lastRow: number,
    firstColumn: number,
    lastColumn: number,
    data: T,
  ): void {
    for (let row = firstRow; row <= lastRow; row++) {
      for (let column = firstColumn; column <= lastColumn; column++) this.setAt(row, column, data)
    }
  }

  *[Symbol.iterator](): Generator<CellEntry<T>, void> {
    for (const [row_index, cells] of ascending(this.index_map)) {
      for (const [col_index, data] of ascending(cells)) yield { row_index, col_index, data }
    }
  }

  flattenToArray(): CellEntry<T>[] {
    return [...this]
  }

  /** With `stopOnResult` the first result other than null or undefined ends the walk. */
  forEach<R>(
    visit: (row: number, column: number, data: T) => R,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    for (const { row_index, col_index, data } of this) {
      const result = visit.call(receiver, row_index, col_index, data)
      if (stopOnResult && result != null) return result
    }
    return undefined
  }

  /** Passes over the places at which the table has no cell. */
  forEachCell<R>(
    table: Node,
    visit: CellVisitor<T, R>,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    const visitPlace = (rowIndex: number, column: number, data: T) => {
      const row = table.maybeChild(rowIndex)
      const cell = row?.maybeChild(column)
      if (!row || !cell) return undefined
      const offset = table.offsetAt(rowIndex) + 1 + row.offsetAt(column)
      return visit.call(receiver, cell, offset, rowIndex, column, data)
    }
    return this.forEach(visitPlace, undefined, stopOnResult)
  }

  /** The positions before the cells of the innermost table at or around the position. */
  toPosArray($pos: ResolvedPos): number[] {
    const table = $pos.findData('Table')
    const positions: number[] = []
    if (table) {
      this.forEachCell(table.node, (_cell, offset) => positions.push(table.pos + 1 + offset))
    }
    return positions
  }

  toResolvedPosArray($pos: ResolvedPos): ResolvedPos[] {
    return this.toPosArray($pos).map(pos => $pos.root.resolveNoCache(pos))
  }

  getRectRowSize(): number {
    return countBetween(this.row_idx_min, this.row_idx_max)
  }

  getRectColSize(): number {
    return countBetween(this.col_idx_min, this.col_idx_max)
  }

  /** Of an empty map it holds no place: its last row and column come before the first ones. */
  getRect(): CellRect {
    return {
      top: this.row_idx_min ?? 0,
      bottom: this.row_idx_max ?? -1,
      left: this.col_idx_min ?? 0,
      right: this.col_idx_max ?? -1,
    }
  }
}

function ascending<V>(map: ReadonlyMap<number, V>): [number, V][] {
  return [...map].sort(([a], [b]) => a - b)
}

function countBetween(first: number | undefined, last: number | undefined): number {
  return first === undefined || last === undefined ? 0 : last - first + 1
}
