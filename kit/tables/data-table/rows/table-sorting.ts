import { markRaw, toRaw } from 'vue'
import { consoleError, deprecate } from '#kit/core/console.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { hasElements } from '../cells/has-elements.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { SortInfo } from '../table-props.ts'
import { memberOf, type TableColumn, type TableRow } from '../table-types.ts'
import { isControlDisabled } from './row-options.ts'
import { sortByKey } from './sort-by-key.ts'

export interface TableSortingMembers {
  sortColumn: TableColumn | undefined
  sortInfo: SortInfo
  /** A click on a header */
  onSort(column: TableColumn): void
  /** Turns the order of the column, or sorts anew as before. */
  sort(column?: TableColumn): Promise<void>
  /** Has the table sorted by this column alone; if it already is, the other way round. */
  setCurrentSort(column: TableColumn): void
  /**
   * How the rows are sorted. First brings `sortInfo` up to date: the column whose `sort` is set decides it;
   * of several, the last.
   */
  getSortInfo(): SortInfo
  localSort(): void
  sortData(rows: readonly TableRow[]): TableRow[]
  isColumnDisableSort(column: TableColumn): boolean
  isColumnSorting(column: TableColumn): boolean
}

/** Sorts the rows by a column, or has the owner do it. */
export const tableSorting = tableBehaviour<TableSortingMembers>({
  data: () => ({ sortColumn: undefined, sortInfo: {} }),
  methods: {
    onSort(clicked) {
      const column = this.ownColumn(clicked)
      $emit(this, 'on-sort-click', { sortColumn: column, sortInfo: this.sortInfo })
      void this.sort(column)
    },
    async sort(column) {
      if (this.colDraggableStates.isDragging || (column && this.isColumnDisableSort(column))) return
      if (column && this.isDraggable) {
        consoleError(
          'is-draggable combined with sort may cause error, maybe you dont need sort',
          this,
        )
      }
      const answer = this.beforeSort?.({ column, isDirty: this.isDirty })
      // Awaited only where needed: rows that have just come show sorted from the start.
      if ((answer instanceof Promise ? await answer : answer) === false) {
        this.forgetSelection()
        return
      }
      if (column) this.setCurrentSort(column)

      const event = { sortColumn: this.sortColumn, sortInfo: this.sortInfo }
      if (this.isCustomSort || !this.isLocalSort) {
        deprecate('isCustomSort and isLocalSort', 'sortMethod', this)
        this.forgetSelection()
        if (this.isCustomSort) $emit(this, 'sort', event)
        else this.loadData()
        return
      }
      this.rememberSelection()
      if (this.sortMethod === 'custom' && column) $emit(this, 'sort', event)
      else if (this.sortMethod === 'local') this.localSort()
      else this.loadData()
      if (this.groupTable) this.groupCategories()
      await this.restoreSelection()
    },
    setCurrentSort(given) {
      // An app may pass its own record, of which the header would see no change.
      const column = this.ownColumn(given)
      // Hidden ones, too: they would come back as if the table were sorted by them.
      for (const other of this.currentColumns) if (other !== column && other.sort) other.sort = ''
      const turned = column.sort === 'ASC' ? 'DESC' : 'ASC'
      column.sort = column.sort ? turned : (column.defaultSortOrder ?? 'ASC')
      const { by, order } = this.sortInfoKey
      this.sortInfo = { [by]: column.field ?? '', [order]: column.sort }
      this.sortColumn = column
    },
    getSortInfo() {
      const { by, order } = this.sortInfoKey
      for (const { field = '', sort } of this.currentColumns) {
        if (sort) this.sortInfo = { [by]: field, [order]: sort }
      }
      return this.sortInfo
    },
    localSort() {
      if (!this.hasData || !this.sortColumn?.sort) return
      this.rowList = markRaw(this.sortData(this.rowList))
      if (this.filterResult) this.filterResult = markRaw(this.sortData(this.filterResult))
      this.snapshot?.follow(this.rowList)
      const { sortColumn, sortInfo, current } = this
      $emit(this, 'local-sorted', { sortColumn, sortInfo, sortedData: current })
    },
    sortData(rows) {
      const { sortColumn } = this
      if (!sortColumn?.sort) return [...rows]
      const ownOrder = this.localSortFunc?.(sortColumn)
      if (typeof ownOrder === 'function') return [...rows].sort(ownOrder)

      // Raw: its members are read for every row, and reading a reactive column is slow.
      const column = toRaw(sortColumn)
      const controls = this.controlColumn(column)
      const selected = controls.isSelection ? this.selectedRows() : undefined
      const contentOf = (row: TableRow) => {
        const shown = column.fn?.(row)
        if (column.fn && !hasElements(shown)) return shown
        if (column.getHtml) return column.getHtml(row)
        return selected ? selected.has(row) : memberOf(row, column.field)
      }
      return sortByKey(rows, sortColumn.sort, row => ({
        value: contentOf(row),
        leads: column.action !== undefined && isControlDisabled(row, controls),
      }))
    },
    isColumnDisableSort(column) {
      return column.disableSort ?? Boolean(column.action)
    },
    isColumnSorting(column) {
      return (
        this.sortColumn !== undefined &&
        this.keyOfColumn(column) === this.keyOfColumn(this.sortColumn)
      )
    },
  },
})
