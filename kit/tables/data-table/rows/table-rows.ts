import { isReactive, markRaw, type Raw, reactive, toRaw } from 'vue'
import { followList } from '../follow-list.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import { memberOf, type RowEntry, type RowIndex, type TableRow } from '../table-types.ts'
import { categoryIndex } from './categories.ts'
import { passesPatterns } from './field-patterns.ts'
import { RowKeys } from './row-keys.ts'
import { pureRow } from './row-snapshot.ts'

/** Raw, so that work on all rows runs at full speed; drawing makes single rows reactive. */
type RawRows = Raw<readonly TableRow[]>

export interface TableRowsMembers {
  rowList: RawRows
  /** What `onFilter` gave */
  filterResult: RawRows | undefined
  /** Whether rows have ever been set */
  hasData: boolean
  /** Whether the caller sees its rows as reactive ones, and so wants them back */
  hasReactiveRows: boolean
  rowKeys: Raw<RowKeys>
  /** Another object whenever the owner gives other rows, or changes the list that it gave */
  readonly givenRows: { readonly rows: readonly TableRow[] }
  /** The rows that indexes refer to */
  readonly current: readonly TableRow[]
  // Each of the next three is a part of the one before: what matches the filter, is on this page, and is drawn.
  readonly currentFilteredData: readonly RowEntry[]
  readonly currentPagingData: readonly RowEntry[]
  readonly currentVisible: readonly RowEntry[]
  readonly isEmpty: boolean
  readonly isEmptyWithFilteredData: boolean
  /** Takes the rows of `currentData`, sorted as the table is. */
  takeCurrentData(): void
  setData(rows?: readonly TableRow[] | null): void
  setRowList(rows: readonly TableRow[]): void
  setTotal(total: number): void
  /** Rows as the caller knows them, for events and answers */
  asGiven(row: TableRow): TableRow
  /** The rows with their indexes; with `filter`, only those that match the patterns of the filter */
  getItems(rows: readonly TableRow[], options?: { readonly filter?: boolean }): readonly RowEntry[]
  getPureTableData(rows: readonly TableRow[]): TableRow[]
  keyOfRow(row: TableRow): string
  /** The member of the row; in the column that selects rows, whether this one is selected */
  getCellValue(
    field: string | undefined,
    row: TableRow,
    index: number,
    categoryKey?: string,
  ): unknown
  /** Gives a function that sets the member of the row. */
  updateItem(index: number, field: string | undefined): (value: unknown) => void
}

/** Holds the rows, and derives from them those that show. */
export const tableRows = tableBehaviour<TableRowsMembers>({
  data() {
    return {
      rowList: markRaw([]),
      filterResult: undefined,
      hasData: false,
      hasReactiveRows: false,
      rowKeys: markRaw(new RowKeys(this.fieldInfo)),
    }
  },
  computed: {
    givenRows() {
      return { rows: followList(this.currentData ?? []) }
    },
    current() {
      return (this.filtered && this.filterResult) || this.rowList
    },
    currentFilteredData() {
      return this.getItems(this.current, { filter: this.filtered })
    },
    currentPagingData() {
      if (!this.autoPagination) return this.currentFilteredData
      const start = (this.currentPageNum - 1) * this.currentPageSize
      return this.currentFilteredData.slice(start, start + this.currentPageSize)
    },
    currentVisible() {
      if (!this.virtualScroll) return this.currentPagingData
      return this.currentPagingData.slice(this.visibleStart, this.visibleEnd + 1)
    },
    isEmpty() {
      return this.currentTotal <= 0
    },
    isEmptyWithFilteredData() {
      if (this.filteredCount !== undefined) return Number(this.filteredCount) <= 0
      return this.filtered && this.currentFilteredData.length === 0
    },
  },
  watch: {
    givenRows(): void {
      this.takeCurrentData()
    },
    total(total: number | undefined): void {
      this.currentTotal = total ?? this.rowList.length
    },
    isEmpty(): void {
      void this.buildColsAfterRender({ forceFit: true })
    },
  },
  methods: {
    takeCurrentData() {
      const { length } = this.givenRows.rows
      // What a remote table gets back from its owner may be one page of many.
      const isPage = this.data !== undefined && length > 0 && length < this.currentTotal
      if (this.total === undefined && !isPage) this.currentTotal = length
      this.rememberSelectionBefore(() => this.setData(this.currentData))
      // Restores the selection, too.
      void this.sort()
    },
    setData(rows) {
      const given = rows ?? []
      const list = toRaw(given).map(row => toRaw(row))
      this.hasReactiveRows = isReactive(given) || isReactive(given[0])
      this.hasData = true
      const { rowKeys } = this
      for (const row of list) rowKeys.write(row)
      this.setRowList(list)
      if (!this.snapshot) this.commit()
      if (typeof this.hoverIndex === 'number' && this.hoverIndex >= list.length) {
        this.hoverIndex = undefined
      }
      void this.selectDefaultAfterRender()
    },
    setRowList(rows) {
      this.keepSelection(() => {
        this.rowList = markRaw([...toRaw(rows)])
        if (this.groupTable) this.groupCategories()
      })
      // With checkboxes or radio buttons, new rows end the selection. `takeCurrentData` is to keep it all
      // the same: it remembers the selection before this, and has sorting restore it.
      if (this.isSelectionMode) this.clearSelectedRows()
      if (this.expandable) this.setDefaultRowExpand(this.rowList)
      void this.buildColsAfterRender()
      this.sumUpBoxes()
    },
    setTotal(total) {
      this.currentTotal = total
    },
    asGiven(row) {
      return this.hasReactiveRows ? reactive(row) : row
    },
    getItems(rows, { filter = false } = {}) {
      const entries = toRaw(rows).map((row, index) => ({ index, item: toRaw(row) }))
      const patterns = filter && this.filtered ? this.filterFields : undefined
      return patterns ? entries.filter(({ item }) => passesPatterns(item, patterns)) : entries
    },
    getPureTableData(rows) {
      return rows.map(row => pureRow(row, this.fieldInfo))
    },
    keyOfRow(row) {
      return String(memberOf(row, this.fieldInfo.rowKey))
    },
    getCellValue(field, row, index, categoryKey) {
      const isSelection = field !== undefined && field === this.selectionActionColumn?.field
      if (!isSelection) return memberOf(row, field)
      const place: RowIndex = categoryKey === undefined ? index : categoryIndex(categoryKey, index)
      return this.isRowSelected(place)
    },
    updateItem(index, field) {
      return value => {
        const row = this.current[index]
        if (row && field !== undefined) Reflect.set(reactive(row), field, value)
      }
    },
  },
})
