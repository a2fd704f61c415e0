/*
 * Gathers a row's classes from its own settings, the table's `customRowClasses` and the selection,
 * in a list that the caller has to normalize.
 */
import { tableBehaviour } from '../table-behaviour.ts'
import type { RowIndex, RowInfo, TableRow } from '../table-types.ts'

export interface RowClassesMembers {
  getRowClass(index: RowIndex, row: TableRow): unknown[]
  getSelectedRowClass(index: RowIndex): string | undefined
}

/** How rows look, by their own settings and by the selection. */
export const rowClasses = tableBehaviour<RowClassesMembers>({
  methods: {
    getRowClass(index, row) {
      const info: RowInfo | undefined = this.rowInfoOf(row)
      const own = info?.customClasses
      // Parts that don't apply stay in the list as false or undefined. Custom classes in object
      // form are left out, since those are meant for single cells.
      return [
        'row',
        info?.disabled === true && 'row-disabled',
        this.customRowClasses,
        (typeof own === 'string' || Array.isArray(own)) && own,
        this.getSelectedRowClass(index),
      ]
    },
    getSelectedRowClass(index) {
      return this.isRowSelected(index) ? 'row-selected' : undefined
    },
  },
})
