import { type Component, type ComputedRef, h, shallowRef, type VNode, watch } from 'vue'
import type { KeyMap } from '#om/framework/input/key-map.ts'
import { loadItemView } from '../items/type-modules.ts'
import { useItemStore } from '../stores/item.ts'
import type { ItemType } from '../types/item-type.ts'

/** What the item view of a type may offer. */
export interface ItemView {
  /** These keys come before those of the view handler. */
  readonly hotkeyMap?: KeyMap
  readonly keyupMap?: KeyMap
  redrawHighlights?(): void
  handleWheel?(event: WheelEvent): void
}

/**
 * One item view per type, made on the type's first use and only hidden afterwards: it serves every
 * later item of the type.
 */
export function useItemViews(isContentShown: ComputedRef<boolean>): {
  activeItemView: () => ItemView | undefined
  renderItemViews: () => VNode[]
} {
  const item = useItemStore()
  const usedTypes = shallowRef<readonly ItemType[]>([])
  const components = new Map<ItemType, Component>()
  const instances = new Map<ItemType, ItemView>()

  watch(
    // Without an item the type says nothing.
    () => (item.itemId === null ? null : item.type),
    type => {
      if (type === null || components.has(type)) return
      components.set(type, loadItemView(type))
      usedTypes.value = [...usedTypes.value, type]
    },
    { immediate: true },
  )

  const keep = (type: ItemType) => (instance: unknown) => {
    if (instance) instances.set(type, instance as ItemView)
  }

  return {
    activeItemView: () => instances.get(item.type),
    renderItemViews: () =>
      usedTypes.value.map(type => (
        <div key={type} class="item-view" hidden={type !== item.type || !isContentShown.value}>
          {h(components.get(type)!, { ref: keep(type) })}
        </div>
      )),
  }
}
