/*
 * Holds what the detailed-info panel shows: whether it is open, its tabs and the active index,
 * from which the records on show are derived. New tabs go through `updateInfo`, which also ends
 * loading.
 */
import { defineStore } from 'pinia'
import { computed, shallowRef } from 'vue'
import type { InfoTab } from '../types/item-config.ts'
import './pinia.ts'

/** The detailed-info panel. */
export const useInfoStore = defineStore('info', () => {
  const visible = shallowRef(false)
  const loading = shallowRef(false)
  const activeIdx = shallowRef(0)
  const info = shallowRef<readonly InfoTab[]>([])

  function updateInfo(tabs?: readonly InfoTab[] | null): void {
    loading.value = false
    // An old index could lie beyond the new tabs, which would leave the records empty.
    activeIdx.value = 0
    info.value = tabs ?? []
  }

  return {
    visible,
    loading,
    activeIdx,
    info,
    activeRecords: computed(() => info.value[activeIdx.value]?.items ?? []),
    updateInfo,
    setInfoLoading(): void {
      loading.value = true
    },
    setActiveIndex(index: number): void {
      activeIdx.value = index
    },
    /** Opens the panel, on the tabs it has unless others are given. */
    expandInfo(tabs?: readonly InfoTab[] | null): void {
      // Without tabs, the active index and the loading flag stay as they are.
      if (tabs) updateInfo(tabs)
      visible.value = true
    },
    collapseInfo(): void {
      visible.value = false
    },
  }
})
