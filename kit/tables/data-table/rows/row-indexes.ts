import { toRaw } from 'vue'
import { tableBehaviour } from '../table-behaviour.ts'
import type { RowIndex, TableRow } from '../table-types.ts'
import { categoryIndex, parseCategoryIndex } from './categories.ts'

export interface RowIndexesMembers {
  /** Gives a function that finds the raw row of an index, for callers that look up many rows. */
  rowFinder(): (index: RowIndex) => TableRow | undefined
  rawRow(index: RowIndex): TableRow | undefined
  /** The row as the owner of the table knows it */
  getRow(index: RowIndex): TableRow | undefined
  getRows(indexes: readonly RowIndex[]): (TableRow | undefined)[]
  /**
   * The indexes of all rows, in the order in which these show. With `filter`, rows that don't match the
   * patterns of the filter are left out; with `pagination`, only one page is given.
   */
  getAllRange(options?: {
    readonly filter?: boolean
    readonly pagination?: false | { readonly pageNum: number; readonly pageSize: number }
  }): RowIndex[]
  /** The rows that "all" means to a header's checkbox */
  getRangeOfAll(): RowIndex[]
  getVisibleRange(from: RowIndex, to: RowIndex): RowIndex[]
  /** Where rows are in categories: the places of the row's category and of the row in it. Else the index itself. */
  getIndex(index: RowIndex): RowIndex | { readonly category: number; readonly row: number }
}

/** Finds rows by their indexes, and the indexes of all rows that show or stand between two. */
export const rowIndexes = tableBehaviour<RowIndexesMembers>({
  methods: {
    rowFinder() {
      const { current } = this
      if (!this.groupTable) return index => current[Number(index)]
      const categories = new Map(toRaw(this.categories).map(({ key, items }) => [key, items]))
      return index => {
        const { key, place } = parseCategoryIndex(index)
        return categories.get(key)?.[place]
      }
    },
    rawRow(index) {
      return this.rowFinder()(index)
    },
    getRow(index) {
      const row = this.rawRow(index)
      return row && this.asGiven(row)
    },
    getRows(indexes) {
      const rows = indexes.map(this.rowFinder())
      return this.hasReactiveRows ? rows.map(row => row && this.asGiven(row)) : rows
    },
    getAllRange({ filter = false, pagination = false } = {}) {
      // The categories may show in an order of their own.
      const categories = this.groupNode()?.orderedCategories ?? this.categories
      const indexes: RowIndex[] = this.groupTable
        ? categories.flatMap(({ key, items }) =>
            (filter ? (this.shownCategoryRows.get(key) ?? []) : this.getItems(items)).map(
              ({ index }) => categoryIndex(key, index),
            ),
          )
        : this.getItems(this.current, { filter }).map(({ index }) => index)
      if (!pagination) return indexes
      const { pageNum, pageSize } = pagination
      return indexes.slice((pageNum - 1) * pageSize, pageNum * pageSize)
    },
    getRangeOfAll() {
      const { currentPageNum: pageNum, currentPageSize: pageSize } = this
      const pagination = this.autoPagination && { pageNum, pageSize }
      return this.getAllRange({ filter: this.filtered, pagination })
    },
    getVisibleRange(from, to) {
      const shown: readonly RowIndex[] = this.groupTable
        ? this.getAllRange({ filter: this.filtered })
        : this.currentPagingData.map(({ index }) => index)
      const places = [shown.indexOf(from), shown.indexOf(to)]
      // Of a row on another page, or filtered away, nobody can tell what lies between.
      if (places.includes(-1)) return [to]
      return shown.slice(Math.min(...places), Math.max(...places) + 1)
    },
    getIndex(index) {
      if (!this.groupTable) return index
      const { key, place } = parseCategoryIndex(index)
      return { category: this.categories.findIndex(category => category.key === key), row: place }
    },
  },
})
