import { defineStore } from 'pinia'
import { computed, shallowRef } from 'vue'
import { useViewStore } from '#om/shell/stores/view.ts'

/** px */
export const floatingBarHeight = 40
const gapBelowBar = 14

/** The centre of the floating bar, in px of the view. It stays where the user put it last. */
export const useFloatingBarStore = defineStore('floatingBar', () => {
  const view = useViewStore()
  const x = shallowRef<number | null>(null)
  const y = shallowRef<number | null>(null)

  const setCenterPosition = (newX: number, newY: number): void => {
    x.value = newX
    y.value = newY
  }
  return {
    centerX: computed(() => x.value ?? view.width / 2),
    centerY: computed(() => y.value ?? view.height - gapBelowBar - floatingBarHeight / 2),
    setCenterPosition,
  }
})
