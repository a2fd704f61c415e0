import { markRaw } from 'vue'
import { tableBehaviour } from '../table-behaviour.ts'
import { type Category, type GroupInfo, memberOf, type RowEntry } from '../table-types.ts'
import { categoriesOf } from './categories.ts'

export interface TableCategoriesMembers {
  readonly mergedGroupInfo: GroupInfo
  categories: Category[]
  /** The rows of each category that pass the filter; categories without any are left out. */
  readonly shownCategoryRows: ReadonlyMap<string, readonly RowEntry[]>
  /** Makes the categories anew of the rows. */
  groupCategories(): void
}

const groupDefaults: GroupInfo = {
  defaultExpand: true,
  expandable: true,
  rowBorder: true,
  titleBorder: true,
  // All are equal, so categories keep the order in which they come.
  sortCategoryFn: () => 0,
}

/** Holds the rows of a grouped table by category. */
export const tableCategories = tableBehaviour<TableCategoriesMembers>({
  data: () => ({ categories: [] }),
  computed: {
    mergedGroupInfo() {
      return { ...groupDefaults, ...this.groupInfo }
    },
    shownCategoryRows() {
      const { rowKey } = this.fieldInfo
      // What the owner's `onFilter` found; `getItems` below only tests the patterns of the filter.
      const found =
        this.filtered && this.filterResult
          ? new Set(this.filterResult.map(row => memberOf(row, rowKey)))
          : undefined
      const rows = this.categories.map(({ key, items }) => {
        const shown = this.getItems(items, { filter: this.filtered })
        return [
          key,
          found ? shown.filter(({ item }) => found.has(memberOf(item, rowKey))) : shown,
        ] as const
      })
      return markRaw(new Map(this.filtered ? rows.filter(([, shown]) => shown.length > 0) : rows))
    },
  },
  methods: {
    groupCategories() {
      this.categories = categoriesOf(this.rowList, this.mergedGroupInfo.category)
    },
  },
})
