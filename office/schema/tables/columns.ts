import type { Node } from '#office/model/nodes/node.ts'
import type { TableColumn } from '#office/model/tables/table-node.ts'
import { emptyArray } from '#office/model/values/empty.ts'

/** px of a column that has no width of its own */
export const defaultColumnWidth = 24

/** px; offsets count from the table's left edge. */
export interface TableColumns {
  readonly widths: readonly number[]
  readonly lefts: readonly number[]
  /** of the whole table */
  readonly total: number
}

export function columnsOf(table: Node): TableColumns {
  const colgroup = table.getAttrValue<readonly TableColumn[]>('colgroup') ?? emptyArray
  const widths = colgroup.map(({ width = 0 }) => width)
  let total = 0
  const lefts = widths.map(width => {
    const left = total
    total += width
    return left
  })
  return { widths, lefts, total }
}
