import type { NodeSpecs } from '#office/model/schema/schema-spec.ts'
import { BasicTableType } from './table.ts'
import { TableCellType } from './table-cell.ts'
import { TableRowType } from './table-row.ts'

/** What a schema needs for tables. */
export const tableNodes = {
  table: { type: BasicTableType, content: 'table_row+' },
  table_row: { type: TableRowType, content: 'table_cell+' },
  table_cell: { type: TableCellType, content: 'basic_block block*' },
} satisfies NodeSpecs
