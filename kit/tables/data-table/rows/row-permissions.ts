/*
 * Answers on the table itself what a row allows: dragging, use of its controls, showing a cell.
 * The methods add what only the table knows, the member that holds a row's options and whether a
 * column selects, and leave the decision to plain functions that need no table.
 */
import { tableBehaviour } from '../table-behaviour.ts'
import type { RowInfo, TableColumn, TableRow } from '../table-types.ts'
import { type ControlColumn, isCellHidden, isControlDisabled, rowInfoOf } from './row-options.ts'

export interface RowPermissionsMembers {
  rowInfoOf(row: TableRow | undefined): RowInfo | undefined
  isItemDisabled(row: TableRow): boolean
  isItemDraggable(row: TableRow): boolean
  isActionDisabled(row: TableRow, column: TableColumn): boolean
  isActionHidden(row: TableRow, column: TableColumn): boolean
  getCellHidden(column: TableColumn, row: TableRow): boolean | undefined
  controlColumn(column: TableColumn): ControlColumn
}

/** What can be done with a row and its controls, by what the row itself says. */
export const rowPermissions = tableBehaviour<RowPermissionsMembers>({
  methods: {
    rowInfoOf(row) {
      // This calls the imported function, not the method of the same name.
      return rowInfoOf(row, this.fieldInfo.rowInfo)
    },
    isItemDisabled(row) {
      return this.rowInfoOf(row)?.disabled === true
    },
    isItemDraggable(row) {
      // Rows can be dragged unless they say `false`; a row without options can be too.
      return this.rowInfoOf(row)?.draggable !== false
    },
    isActionDisabled(row, column) {
      return isControlDisabled(row, this.controlColumn(column))
    },
    isActionHidden(row, column) {
      return this.getCellHidden(column, row) === true
    },
    getCellHidden(column, row) {
      return isCellHidden(row, column.field)
    },
    // Nothing here depends on a row, so one result serves for all rows of a column.
    controlColumn(column) {
      const isSelection = this.isSelectionModeColumn(column)
      return { field: column.field, isSelection, rowInfo: this.fieldInfo.rowInfo }
    },
  },
})
