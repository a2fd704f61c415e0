import { markRaw } from 'vue'
import { pushTo } from '#common/push-to.ts'
import { type Category, memberOf, type RowIndex, type TableRow } from '../table-types.ts'

const wholeNumber = /^(0|[1-9]\d*)$/

/** The rows by the value of a member. Whole numbers come first, by size, then all other values as they occur. */
export function categoriesOf(rows: readonly TableRow[], member: string | undefined): Category[] {
  const groups = new Map<string, TableRow[]>()
  for (const row of rows) {
    pushTo(groups, String(memberOf(row, member) ?? ''), row)
  }
  const keys = [...groups.keys()]
  const numbers = keys.filter(key => wholeNumber.test(key)).sort((a, b) => Number(a) - Number(b))
  return [...numbers, ...keys.filter(key => !wholeNumber.test(key))].map(key => ({
    key,
    items: markRaw(groups.get(key) ?? []),
    enableState: false,
    enableIndeterminate: false,
  }))
}

export function categoryIndex(key: string, place: number): RowIndex {
  return `${key}:${place}`
}

/** The key may hold colons itself. */
export function parseCategoryIndex(index: RowIndex): { key: string; place: number } {
  const text = String(index)
  const colon = text.lastIndexOf(':')
  return { key: text.slice(0, Math.max(colon, 0)), place: Number(text.slice(colon + 1)) }
}
