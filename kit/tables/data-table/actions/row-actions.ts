import { toRaw } from 'vue'
import { isRecord } from '#common/is-record.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { hasElements } from '../cells/has-elements.ts'
import { parseCategoryIndex } from '../rows/categories.ts'
import { rowInfoOf } from '../rows/row-options.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import {
  memberOf,
  type RowIndex,
  type RowInfo,
  type TableColumn,
  type TableRow,
} from '../table-types.ts'

type CellHandler = (
  row: TableRow,
  column: TableColumn,
  index: RowIndex,
  /** of the column */
  position: number,
  event: MouseEvent,
) => void

export interface RowActionsMembers {
  /** By row key */
  expandState: Map<string, boolean>
  /** Keys of the rows whose hover actions stay */
  activeHoverActionRows: Set<string>
  /** The row under the pointer */
  hoverIndex: RowIndex | undefined
  readonly expandType: 'basic' | 'advance' | undefined
  isRowExpanded(row: TableRow): boolean
  setRowExpand(row: TableRow, expanded: boolean): void
  toggleRowExpand(row: TableRow): void
  setDefaultRowExpand(rows: readonly TableRow[]): void
  onRowClick(index: RowIndex, event: MouseEvent): void
  rowDblClick(index: RowIndex, row: TableRow, event: MouseEvent): void
  onCellClick: CellHandler
  onCellContextMenu: CellHandler
  /** Among the rows of its category, where there are categories */
  placeOf(index: RowIndex): RowIndex
  onMobileRowClick(card: { readonly index: number; readonly row: TableRow }): void
  hoverRow(index: RowIndex): void
  getRowClass(index: RowIndex, row: TableRow): unknown[]
  getSelectedRowClass(index: RowIndex): string | undefined
  onMouseLeave(): void
  activateHoverAction(row: TableRow): () => void
  deactivateHoverAction(row: TableRow): () => void
  /** Undefined where the column has no tooltips, false where only this row has none */
  getCellTooltip(column: TableColumn, row: TableRow): TooltipValue | undefined
  getRowTooltip(row: TableRow): TooltipValue | undefined
  getHeaderTooltip(column: TableColumn): string | undefined
}

/** What rows and cells do when they are pressed or pointed at, and how rows look. */
export const rowActions = tableBehaviour<RowActionsMembers>({
  data: () => ({ expandState: new Map(), activeHoverActionRows: new Set(), hoverIndex: undefined }),
  computed: {
    expandType() {
      const { expandable } = this
      return typeof expandable === 'object' ? expandable.type : expandable ? 'basic' : undefined
    },
  },
  methods: {
    isRowExpanded(row) {
      return this.expandState.get(this.keyOfRow(row)) === true
    },
    setRowExpand(row, expanded) {
      this.expandState.set(this.keyOfRow(row), expanded)
    },
    toggleRowExpand(row) {
      this.setRowExpand(row, !this.isRowExpanded(row))
    },
    setDefaultRowExpand(rows) {
      const { rowInfo } = this.fieldInfo
      for (const row of rows)
        if (rowInfoOf(row, rowInfo)?.defaultExpand) this.setRowExpand(row, true)
    },

    onRowClick(index, event) {
      const { result, payload } = this.clickRow(index, event)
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
      if (!this.isRowSelected(index)) this.clickRow(index, event)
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
      return () => void this.activeHoverActionRows.add(this.keyOfRow(row))
    },
    deactivateHoverAction(row) {
      return () => void this.activeHoverActionRows.delete(this.keyOfRow(row))
    },

    getRowClass(index, row) {
      const info: RowInfo | undefined = this.rowInfoOf(row)
      const own = info?.customClasses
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
    getCellTooltip(column, row) {
      if (!column.tooltip || column.useSlot) return undefined
      if (this.isItemDisabled(row)) return false
      const { tooltip } = column
      const shown = () => (column.fn ? column.fn(row, this) : memberOf(row, column.field))
      const given = typeof tooltip === 'function' ? tooltip.call(this, row) : shown()
      const content = hasElements(given) ? memberOf(row, column.field) : given
      const defaults = this.cellTooltipDefaultProps
      if (isRecord(content)) return deepMerge<object>(defaults, content)
      return { ...defaults, content: String(content ?? '') }
    },
    getRowTooltip(row) {
      const info = this.rowInfoOf(row)
      return (info?.disabled && info.disabledTooltip) || info?.tooltip
    },
    getHeaderTooltip({ headerTooltip, title }) {
      return headerTooltip === true ? title : headerTooltip || undefined
    },
  },
})
