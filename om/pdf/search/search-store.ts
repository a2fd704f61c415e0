/*
 * Holds what the search bar draws from. Hiding the bar also forgets the counts, so that it doesn't
 * open again with those of an earlier search; showing it leaves them as they are.
 */
import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import '#om/shell/stores/pinia.ts'

/** The search bar: whether it shows, and which match of how many is selected. -1 is "not known". */
export const usePdfSearchStore = defineStore('pdf-search', () => {
  const visible = shallowRef(false)
  const currentCount = shallowRef(-1)
  const totalCount = shallowRef(-1)

  // Both change together, as the bar shows no count while either is negative.
  const updateMatchesCount = (current: number, total: number): void => {
    currentCount.value = current
    totalCount.value = total
  }
  const resetSearch = (): void => updateMatchesCount(-1, -1)
  const showSearchBar = (): void => {
    visible.value = true
  }
  const hideSearchBar = (): void => {
    visible.value = false
    resetSearch()
  }
  return {
    visible,
    currentCount,
    totalCount,
    showSearchBar,
    hideSearchBar,
    resetSearch,
    updateMatchesCount,
  }
})

export type PdfSearchStore = ReturnType<typeof usePdfSearchStore>
