import { type Component, defineComponent, h } from 'vue'
import { loadFloatingBar, loadSearchBar } from '../items/type-modules.ts'
import { useItemStore } from '../stores/item.ts'
import type { ItemType } from '../types/item-type.ts'

/** The bar that a type brings along, such as the one to zoom with. */
export const OMFloatingPanel = defineComponent({
  name: 'OMFloatingPanel',
  setup() {
    const bar = useTypeComponent(loadFloatingBar)
    return () => <div class="floating-panel">{h(bar())}</div>
  },
})

export const OMSearchPanel = defineComponent({
  name: 'OMSearchPanel',
  setup() {
    const bar = useTypeComponent(loadSearchBar)
    return () => <div class="search-panel">{h(bar())}</div>
  },
})

/** The component of the shown item's type. Each is made once, so that it loads once. */
function useTypeComponent(load: (type: ItemType) => Component): () => Component {
  const item = useItemStore()
  const components = new Map<ItemType, Component>()
  return () => {
    const component = components.get(item.type) ?? load(item.type)
    components.set(item.type, component)
    return component
  }
}
