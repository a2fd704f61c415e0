import { shallowRef } from 'vue'
import type { TabRecord } from './tab-record.ts'

/** The sheets that people have selected together. The active one is among them. */
export function useTabSelection(
  getTabs: () => readonly TabRecord[],
  getActiveId: () => string | undefined,
) {
  const activeId = getActiveId()
  const selected = shallowRef<readonly string[]>(activeId ? [activeId] : [])

  const isSelected = (sheetId: string): boolean => selected.value.includes(sheetId)
  /** For a sheet that becomes active: the selection stays if it has that sheet, unless it has all sheets. */
  const follow = (sheetId: string): void => {
    const hasAll = selected.value.length === getTabs().length
    if (hasAll || !isSelected(sheetId)) selected.value = [sheetId]
  }
  const toggle = (sheetId: string): void => {
    if (sheetId === getActiveId()) return
    selected.value = isSelected(sheetId)
      ? selected.value.filter(id => id !== sheetId)
      : [...selected.value, sheetId]
  }
  const selectUpTo = (sheetId: string): void => {
    const ids = getTabs().map(tab => tab.sheetId)
    const ends = [ids.indexOf(sheetId), ids.indexOf(getActiveId() ?? '')].sort((a, b) => a - b)
    if (ends[0] !== -1) selected.value = ids.slice(ends[0], ends[1]! + 1)
  }
  return { selected, isSelected, follow, toggle, selectUpTo }
}
