import type { NodeSpecs } from '#office/model/schema/schema-spec.ts'
import { BasicTableType } from './table.ts'
import { TableCellType } from './table-cell.ts'
import { TableRowType } from './table-row.ts'
import { TextLineType } from './text-line.ts'

/** What a schema needs for tables, and for the lines of text. */
export const tableNodes: NodeSpecs = {
  table: { type: BasicTableType, content: 'table_row+' },
  table_row: { type: TableRowType, content: 'table_cell+' },
  table_cell: { type: TableCellType, content: 'basic_block block*' },
  text_line: { type: TextLineType, content: 'inline<_>*' },
}
