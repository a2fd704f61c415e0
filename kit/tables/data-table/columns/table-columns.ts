import { nextTick } from 'vue'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { getUid } from '#kit/core/render/instance.ts'
import { followList } from '../follow-list.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import {
  type HeadingColumn,
  memberOf,
  type SelectionMode,
  type TableColumn,
} from '../table-types.ts'
import { buildHeadingRows, type HeadingRows, isHeading, noHeadings } from './heading-rows.ts'
import { isSelectionKey, selectionColumn } from './selection-column.ts'

export interface TableColumnsMembers {
  /** The caller's own records, behind the selection column where there is one */
  currentColumns: TableColumn[]
  selectionActionColumn: TableColumn | undefined
  /** The only column left, which somebody is hiding in vain: the menu unticks it for a moment. */
  lastShownColumn: string | undefined
  /** Another object whenever the owner gives other columns, or changes the list that it gave */
  readonly givenColumns: { readonly columns: readonly TableColumn[] }
  readonly innerSelectionMode: SelectionMode
  readonly isSelectionMode: boolean
  readonly currentVisibleColumns: TableColumn[]
  readonly isAllColumnHide: boolean
  /** Some of the columns are headings over others, even if none of those show (`hasGroupHeader`). */
  readonly isGroupHeading: boolean
  readonly headingRows: HeadingRows
  readonly firstColumnRow: readonly HeadingColumn[]
  readonly secondColumnRow: readonly TableColumn[]
  readonly flattenColumns: readonly TableColumn[]
  /** The columns of the body */
  readonly activeColumns: readonly TableColumn[]
  /** Some heading shows, as it has columns below it. */
  readonly hasGroupHeader: boolean
  readonly firstVisibleColumnId: string | undefined
  readonly firstNonActionVisibleColumnId: string | undefined
  /** How many columns with controls come first: what unfolds below a row begins behind them. */
  readonly indentExpandCellCount: number
  /** In a header with headings, the last one and the last column below it */
  readonly lastVisibleColumnId: readonly string[]
  /** The columns that the menu in the header offers to show or hide */
  readonly hdMenuItems: TableColumn[]
  takeColumns(): void
  keyOfColumn(column: TableColumn): string
  /** The column itself, for a copy that stands in the header */
  ownColumn(column: TableColumn): TableColumn
  /** Among the columns that show; with any other `scope` than "visible", among all */
  getColumnByField(field: string | undefined, scope?: string): TableColumn | undefined
  isSelectionModeColumn(column: TableColumn): boolean
  getFieldSlotName(column: TableColumn): string | undefined
  getHeaderTipSlotName(column: TableColumn): string
  toggleColumnDisplayState(field: string | undefined, state: boolean): Promise<void>
  displayColumn(column: TableColumn, state: boolean): Promise<void>
}

/** Which columns there are, which of them show, and in which order. */
export const tableColumns = tableBehaviour<TableColumnsMembers>({
  data: () => ({
    currentColumns: [],
    selectionActionColumn: undefined,
    lastShownColumn: undefined,
  }),
  computed: {
    givenColumns() {
      return { columns: followList(this.columns) }
    },
    innerSelectionMode() {
      return this.getTableConfigValue('selectionMode')
    },
    isSelectionMode() {
      return ['checkbox', 'radio', 'file-list'].includes(this.innerSelectionMode)
    },
    currentVisibleColumns() {
      return this.currentColumns.filter(column => !column.hide)
    },
    isAllColumnHide() {
      return this.currentVisibleColumns.length === 0
    },
    isGroupHeading() {
      return this.currentVisibleColumns.some(isHeading)
    },
    headingRows() {
      if (!this.isGroupHeading) return noHeadings
      return buildHeadingRows(this.currentVisibleColumns)
    },
    firstColumnRow() {
      return this.headingRows.firstColumnRow
    },
    secondColumnRow() {
      return this.headingRows.secondColumnRow
    },
    flattenColumns() {
      return this.headingRows.flattenColumns
    },
    activeColumns() {
      return this.isGroupHeading ? this.flattenColumns : this.currentVisibleColumns
    },
    hasGroupHeader() {
      return this.firstColumnRow.some(column => column._isGroup)
    },
    firstVisibleColumnId() {
      const [first] = this.currentVisibleColumns
      return first && this.keyOfColumn(first)
    },
    firstNonActionVisibleColumnId() {
      const first = this.activeColumns.find(column => !column.action)
      return first && this.keyOfColumn(first)
    },
    indentExpandCellCount() {
      const count = this.activeColumns.findIndex(column => !column.action)
      return count < 0 ? this.activeColumns.length : count
    },
    lastVisibleColumnId() {
      const last = this.isGroupHeading
        ? this.firstColumnRow.at(-1)
        : this.currentVisibleColumns.at(-1)
      const below = this.firstColumnRow.at(-1)?._subColumns?.at(-1)
      return [last, below].flatMap(column => (column ? [this.keyOfColumn(column)] : []))
    },
    hdMenuItems() {
      return this.currentColumns.filter(column => !isHeading(column) && !column.hideMenuItem)
    },
  },
  watch: {
    givenColumns(): void {
      this.takeColumns()
    },
    innerSelectionMode(): void {
      this.takeColumns()
    },
    selectionModeColumn(): void {
      this.takeColumns()
    },
  },
  methods: {
    takeColumns() {
      const { columnKey } = this.fieldInfo
      this.selectionActionColumn = this.isSelectionMode
        ? deepMerge<TableColumn>(
            selectionColumn(this.innerSelectionMode, columnKey),
            this.selectionModeColumn,
          )
        : undefined
      // Below, the columns are written through the reactive state, so that the changes show.
      this.currentColumns = [
        ...(this.selectionActionColumn ? [this.selectionActionColumn] : []),
        ...this.columns,
      ]
      giveKeys(this.currentColumns, columnKey, `column-${getUid(this)}`)
      for (const column of this.currentColumns) {
        if (column.sort) this.sortColumn = column
        if (this.groupTable && column.action) column.disableSort = true
      }
      // The new columns don't know yet whether the boxes of all their rows are ticked.
      if (this.hasData) this.sumUpBoxes()
      void this.buildColsAfterRender()
    },
    keyOfColumn(column) {
      return String(memberOf(column, this.fieldInfo.columnKey))
    },
    ownColumn(column) {
      const key = this.keyOfColumn(column)
      return this.currentColumns.find(own => this.keyOfColumn(own) === key) ?? column
    },
    getColumnByField(field, scope = 'visible') {
      // Several columns may have no field, such as those with buttons: that doesn't name any of them.
      if (field === undefined) return undefined
      const columns = scope === 'visible' ? this.currentVisibleColumns : this.currentColumns
      return columns.find(column => column.field === field)
    },
    isSelectionModeColumn(column) {
      return isSelectionKey(this.keyOfColumn(column))
    },
    getFieldSlotName(column) {
      return column.field || column.fieldKey
    },
    getHeaderTipSlotName(column) {
      return `${this.getFieldSlotName(column)}.tip`
    },
    async toggleColumnDisplayState(field, state) {
      const column = this.getColumnByField(field, 'all')
      if (column) await this.displayColumn(column, state)
    },
    async displayColumn(column, state) {
      column.hide = !state
      $emit(this, 'column-display', { column, state })
      if (this.isAllColumnHide) {
        column.hide = false
        $emit(this, 'column-display', { column, state: true })
        this.lastShownColumn = this.keyOfColumn(column)
        await nextTick()
        this.lastShownColumn = undefined
        return
      }
      await this.buildColsAfterRender({
        forceFit: true,
        omitColumns: [this.keyOfColumn(column)],
      })
    },
  },
})

/** A column that comes without a key gets one that no other column of the table has. */
function giveKeys(columns: readonly TableColumn[], keyMember: string, prefix: string): void {
  const known = new Set(columns.map(column => memberOf(column, keyMember)))
  for (const [position, column] of columns.entries()) {
    const key = memberOf(column, keyMember)
    if (key !== undefined && key !== null && key !== '') continue
    // By position: an owner that makes its columns anew keeps the widths that they had.
    let fresh = `${prefix}-${position}`
    while (known.has(fresh)) fresh += '+'
    known.add(fresh)
    Reflect.set(column, keyMember, fresh)
  }
}
