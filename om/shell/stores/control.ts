/*
 * Keeps whether the controls show at all apart from whether there is a neighbour on each side.
 * Toggling therefore leaves `hasPrev` and `hasNext` as they were, and both are false until
 * somebody sets them.
 */
import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import './pinia.ts'

/** The controls that lie over the document: previous, next and the floating bar. */
export const useControlStore = defineStore('control', () => {
  const showControl = shallowRef(true)
  const hasPrev = shallowRef(false)
  const hasNext = shallowRef(false)

  const setPrevButtonVisible = (visible: boolean): void => {
    hasPrev.value = visible
  }
  const setNextButtonVisible = (visible: boolean): void => {
    hasNext.value = visible
  }

  return {
    showControl,
    hasPrev,
    hasNext,
    toggleControlComponents(): void {
      showControl.value = !showControl.value
    },
    setPrevButtonVisible,
    setNextButtonVisible,
    // Sets both sides together, as after a move.
    setControlButtonVisible(prev: boolean, next: boolean): void {
      setPrevButtonVisible(prev)
      setNextButtonVisible(next)
    },
  }
})
