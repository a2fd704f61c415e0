import { defineStore } from 'pinia'
import { computed, shallowRef } from 'vue'
import '#om/shell/stores/pinia.ts'
import type { KeyBindings } from '#om/framework/input/key-map.ts'

export const HandToolStatus = { CURSOR: 0, HAND: 1 } as const
export type HandToolStatus = (typeof HandToolStatus)[keyof typeof HandToolStatus]

/** Whether dragging moves the paper. All types share it. */
export const useHandToolStore = defineStore('handTool', () => {
  const status = shallowRef<HandToolStatus>(HandToolStatus.CURSOR)
  const spacePressed = shallowRef(false)

  const setHandToolStatus = (newStatus: HandToolStatus): void => {
    status.value = newStatus
  }
  const setSpacePressed = (pressed: boolean): void => {
    spacePressed.value = pressed
  }
  // The viewer isn't told of every release: the focus may be on a button by then, or in another window.
  const onRelease = ({ key }: KeyboardEvent): void => {
    if (key === ' ') setSpacePressed(false)
  }
  window.addEventListener('keyup', onRelease, { capture: true })
  window.addEventListener('blur', () => setSpacePressed(false))

  return {
    status,
    spacePressed,
    draggable: computed(() => status.value === HandToolStatus.HAND || spacePressed.value),
    setHandToolStatus,
    setSpacePressed,
  }
})

/** While Space is held, dragging works as with the hand tool. */
export const spaceKeyDownBindings = (): KeyBindings => ({
  Space: () => useHandToolStore().setSpacePressed(true),
})

export const spaceKeyUpBindings = (): KeyBindings => ({
  Space: () => useHandToolStore().setSpacePressed(false),
})
