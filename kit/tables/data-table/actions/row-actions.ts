/*
 * Turns pointer input on rows and cells into the table's events and into a little shared state.
 * `BodyRow` binds these handlers to its elements, and a press on a cell bubbles, so the cell's
 * event goes out before the row's click is handled. Rows leave in events only after `toRaw` and
 * `asGiven`, not as the reactive objects that are drawn. The state kept here is the index under
 * the pointer and the keys of the rows whose hover actions are held; `BodyRow` reads both while
 * drawing.
 */
import { toRaw } from 'vue'
import { $emit } from '#kit/core/events/registry.ts'
import { parseCategoryIndex } from '../rows/categories.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { RowIndex, TableColumn, TableRow } from '../table-types.ts'

type CellHandler = (
  row: TableRow,
  column: TableColumn,
  index: RowIndex,
  /** of the column */
  position: number,
  event: MouseEvent,
) => void

export interface RowActionsMembers {
  /** Keys of the rows whose hover actions stay */
  activeHoverActionRows: Set<string>
  /** The row under the pointer */
  hoverIndex: RowIndex | undefined
  onRowClick(index: RowIndex, event: MouseEvent): void
  rowDblClick(index: RowIndex, row: TableRow, event: MouseEvent): void
  onCellClick: CellHandler
  onCellContextMenu: CellHandler
  /** Among the rows of its category, where there are categories */
  placeOf(index: RowIndex): RowIndex
  onMobileRowClick(card: { readonly index: number; readonly row: TableRow }): void
  hoverRow(index: RowIndex): void
  onMouseLeave(): void
  activateHoverAction(row: TableRow): () => void
  deactivateHoverAction(row: TableRow): () => void
}

/** What rows and cells do when they are pressed or pointed at. */
export const rowActions = tableBehaviour<RowActionsMembers>({
  data: () => ({ activeHoverActionRows: new Set(), hoverIndex: undefined }),
  methods: {
    onRowClick(index, event) {
      const { result, payload } = this.clickRow(index, event)
      // Apps hear of the click only when `clickRow` answers with a truthy `result`.
      if (result) $emit(this, 'on-rowclick', payload)
    },
    rowDblClick(index, row, event) {
      if (this.expandType) this.toggleRowExpand(row)
      $emit(this, 'rowdblclick', index, this.asGiven(toRaw(row)), event)
    },
    onCellClick(row, column, index, position, event) {
      const place = this.placeOf(index)
      $emit(this, 'cell-click', this.asGiven(toRaw(row)), column, place, position, event)
    },
    onCellContextMenu(row, column, index, position, event) {
      // Has to come before the selection is read: a press on an unselected row first counts as a
      // click on it, while a press within the selection leaves that as it is.
      if (!this.isRowSelected(index)) this.clickRow(index, event)
      // A new array, so listeners that change it don't touch the table's own selection.
      const indexes = [...toRaw(this.selectIndexes)]
      $emit(this, 'contextmenu', { indexes, rows: this.getRows(indexes), event })
      const place = this.placeOf(index)
      $emit(this, 'cell-contextmenu', this.asGiven(toRaw(row)), column, place, position, event)
    },
    placeOf(index) {
      return this.groupTable ? parseCategoryIndex(index).place : index
    },
    onMobileRowClick({ index, row }) {
      // Rows of a table only tell the second one when the selection changes; cards select nothing.
      const card = { index, row: this.asGiven(toRaw(row)) }
      $emit(this, 'rowclick', card)
      $emit(this, 'on-rowclick', card)
    },
    hoverRow(index) {
      this.hoverIndex = index
    },
    onMouseLeave() {
      this.hoverIndex = undefined
    },
    activateHoverAction(row) {
      // The key is worked out when the returned function is called, and the hold stays with the
      // row if its index changes.
      return () => void this.activeHoverActionRows.add(this.keyOfRow(row))
    },
    deactivateHoverAction(row) {
      return () => void this.activeHoverActionRows.delete(this.keyOfRow(row))
    },
  },
})
