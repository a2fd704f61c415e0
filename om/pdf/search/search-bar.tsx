/*
 * Shows the search bar while the store has it visible. The counts come down from the store through
 * usePdfSearch, and the bar's events go back through its handlers to the PDF component.
 */
import { defineComponent, inject, shallowRef, watch } from 'vue'
import { lateComponent } from '#om/shell/components/late-component.ts'
import { eventBusKey } from '#om/shell/viewer/event-bus.ts'
import { pdfStores } from '../stores.ts'
import { usePdfSearchStore } from './search-store.ts'
import { usePdfSearch } from './use-pdf-search.ts'

// Few people search, and the bar brings the kit's fields along.
const OMSearchBar = lateComponent(async () => (await import('./om-search-bar.tsx')).OMSearchBar)

export const SearchBar = defineComponent({
  name: 'SearchBar',
  setup() {
    const store = usePdfSearchStore()
    const componentStore = pdfStores.useComponentStore()
    // The component is passed as a function, so that a handler reaches the one present when it is
    // called.
    const search = usePdfSearch(store, () => componentStore.component, inject(eventBusKey, null))
    const bar = shallowRef<{ focus(): void } | null>(null)
    // The bar loads late, so the focus waits for the ref to be filled, not for the store to turn
    // visible.
    watch(bar, shown => shown?.focus(), { flush: 'post' })

    return () =>
      store.visible && (
        <OMSearchBar
          ref={bar}
          current={search.currentCount}
          total={search.totalCount}
          onSearch={search.handleSearch}
          onSearchPrev={search.handleSearchPrev}
          onSearchNext={search.handleSearchNext}
          onSearchClose={search.handleSearchClose}
        />
      )
  },
})
