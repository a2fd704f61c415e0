import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { tableCellState } from '../../node-state.ts'
import { areaOf } from '../../testing/paragraph-schema.ts'

/** A cell by its attributes, or by its text. */
export type TestCell = AttrValues | string

export type TestRows = readonly (readonly TestCell[])[]

export function tableJson(widths: readonly number[], ...rows: TestRows): NodeJson {
  return {
    type: 'table',
    attrs: { colgroup: widths.map(width => ({ width })) },
    content: rows.map(cells => ({ type: 'table_row', content: cells.map(cellJson) })),
  }
}

export function cellJson(cell: TestCell): NodeJson {
  if (typeof cell !== 'string') {
    return { type: 'table_cell', attrs: cell, content: [{ type: 'paragraph' }] }
  }
  const content = [{ type: 'text', text: cell }]
  return { type: 'table_cell', content: [{ type: 'paragraph', content }] }
}

/** The table of a document that holds nothing else, its derived state up to date. */
export function tableOf(widths: readonly number[], ...rows: TestRows): Node {
  return areaOf([{ type: 'paragraph' }, tableJson(widths, ...rows)]).child(1)
}

/** Row by row, each drawn cell as its spans and each hidden one as the place of the cell over it. */
export function layoutOf(table: Node): string[] {
  return table.getContent().map(row => row.getContent().map(describeCell).join(' '))
}

function describeCell(cell: Node): string {
  const { display, view_rowspan, view_colspan, covered_idx } = tableCellState(cell)
  if (display) return `${view_rowspan}x${view_colspan}`
  return covered_idx ? `@${covered_idx.row_index},${covered_idx.col_index}` : '?'
}
