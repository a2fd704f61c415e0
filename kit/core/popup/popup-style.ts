import { getCurrentInstance, onBeforeUnmount, onMounted, reactive } from 'vue'
import { getAppProperties } from '../app-properties.ts'

/** The place of a popup in the stack, held from when it is mounted until it goes. */
export function usePopupStyle(props: { readonly acquireZIndex?: boolean }): { zIndex?: number } {
  const style = reactive<{ zIndex?: number }>({})
  const instance = getCurrentInstance()
  const manager = instance && getAppProperties({ $: instance }).$popupManager

  onMounted(() => {
    if (props.acquireZIndex) style.zIndex = manager?.acquireZIndex()
  })
  onBeforeUnmount(() => {
    // Goes by what was taken: the property may have changed since.
    if (style.zIndex !== undefined) manager?.releaseZIndex()
  })
  return style
}
