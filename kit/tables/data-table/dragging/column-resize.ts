import { tableBehaviour } from '../table-behaviour.ts'
import type { TableColumn } from '../table-types.ts'

export interface ColumnResizeMembers {
  onHeaderCellMouseMove(column: TableColumn, key: string, event: MouseEvent): void
  onHeaderCellMouseDown(column: TableColumn, key: string, position: number, event: MouseEvent): void
}

/** Moves the edge between two columns with the pointer. */
export const TableColumnResize = tableBehaviour<ColumnResizeMembers>({
  methods: {
    onHeaderCellMouseMove() {},
    onHeaderCellMouseDown() {},
  },
})
