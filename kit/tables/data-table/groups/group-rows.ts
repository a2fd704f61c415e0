import { defineComponent, type PropType, type StyleValue } from 'vue'
import type { DataTableHost } from '../table-host.ts'
import type { Category, GroupInfo, RowEntry, TableColumn } from '../table-types.ts'
import { type DrawnRows, drawnRowsIn, nothingDrawn } from './drawn-rows.ts'

/** Which categories of a grouped table show, in which order, and which of their rows are drawn. */
export const groupRows = defineComponent({
  props: {
    table: { type: Object as PropType<DataTableHost>, required: true },
    categories: { type: Array as PropType<readonly Category[]>, default: () => [] },
    groupInfo: { type: Object as PropType<GroupInfo>, required: true },
  },
  data: () => ({
    /** The boxes as they were when the categories were sorted: one that moved with its box would leave the pointer. */
    sortedRanks: new Map<Category, number>(),
    /** By category key; remembered while a category has no rows */
    categoryExpandRecord: new Map<string, boolean>(),
    /** What is drawn of each category while the table scrolls virtually */
    visibleItems: new Map<string, DrawnRows>(),
  }),
  computed: {
    /** The direction in which the table is sorted by the boxes, if it is */
    boxOrder(): TableColumn['sort'] {
      const { table, groupInfo } = this
      const isByBox =
        groupInfo.actionField !== undefined && table.sortColumn?.field === groupInfo.actionField
      return isByBox ? table.sortColumn?.sort : undefined
    },
    /** In the order that the owner or the sorting wants */
    orderedCategories(): Category[] {
      const { boxOrder, sortedRanks, groupInfo } = this
      const sign = boxOrder === 'DESC' ? -1 : 1
      const rankOf = (category: Category) => sortedRanks.get(category) ?? 0
      const compare = boxOrder
        ? (a: Category, b: Category) => sign * (rankOf(a) - rankOf(b))
        : groupInfo.sortCategoryFn
      return [...this.categories].sort(compare)
    },
    currentCategories(): Category[] {
      return this.orderedCategories.filter(this.isCategoryFilter)
    },
    /** Of the `currentCategories`; folded ones draw none. */
    rowCounts(): readonly number[] {
      return this.currentCategories.map(category =>
        this.isExpanded(category) ? this.rowsOf(category.key).length : 0,
      )
    },
  },
  watch: {
    boxOrder: 'noteRanks',
  },
  created() {
    const { table } = this
    this.$watch(
      () => [table.visibleStart, table.visibleEnd, this.rowCounts] as const,
      ([start, end]) => this.updateCategoryVisibleItems(start, end),
      { immediate: true },
    )
  },
  methods: {
    noteRanks(): void {
      this.sortedRanks = new Map(this.categories.map(one => [one, rankOfBox(one)]))
    },
    /** Whether the category has rows that pass the table's filter */
    isCategoryFilter({ key }: Category): boolean {
      return this.table.shownCategoryRows.has(key)
    },
    /** Draws the rows in a range of the table, both ends included. */
    updateCategoryVisibleItems(start: number, end: number): void {
      if (!this.table.virtualScroll) return
      const drawn = drawnRowsIn(this.rowCounts, { start, end })
      this.visibleItems = new Map(
        this.currentCategories.map(({ key }, place) => [key, drawn[place] ?? nothingDrawn]),
      )
    },
    /** Room for all rows of the category, drawn or not */
    getVirtualGroupStyle(category: Category): StyleValue {
      const { virtualScroll, virtualRowHeight } = this.table
      if (!virtualScroll) return undefined
      const count = this.isExpanded(category) ? this.rowsOf(category.key).length : 0
      return { height: `${count * Number(virtualRowHeight)}px` }
    },
    /** Brings the drawn rows to their place in that room. */
    getTableOffsetStyle({ key }: Category): StyleValue {
      const drawn = this.visibleItems.get(key)
      if (!drawn) return undefined
      return { transform: `translateY(${drawn.start * Number(this.table.virtualRowHeight)}px)` }
    },
    /** The rows to draw */
    getVisibleItems(category: Category): readonly RowEntry[] {
      const drawn = this.visibleItems.get(category.key)
      const rows = this.rowsOf(category.key)
      return drawn ? rows.slice(drawn.start, drawn.end) : rows
    },
    isExpanded({ key }: Category): boolean {
      return this.categoryExpandRecord.get(key) ?? this.groupInfo.defaultExpand
    },
    toggleCategory(category: Category): void {
      if (!this.groupInfo.expandable) return
      this.categoryExpandRecord.set(category.key, !this.isExpanded(category))
      this.table.renderVisibleItems({ checkScrollSticky: false, autoFocus: false })
    },
    /** All rows of a category that pass the filter */
    rowsOf(key: string): readonly RowEntry[] {
      return this.table.shownCategoryRows.get(key) ?? []
    },
  },
})

/** A box that is neither on nor off stands between the others. */
function rankOfBox({ enableState, enableIndeterminate }: Category): number {
  return enableIndeterminate ? 1 : enableState ? 2 : 0
}
