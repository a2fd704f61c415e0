import { defineComponent, inject, nextTick, shallowRef, watch } from 'vue'
import { eventBusKey } from '#om/shell/viewer/event-bus.ts'
import { pdfStores } from '../stores.ts'
import { OMSearchBar } from './om-search-bar.tsx'
import { usePdfSearchStore } from './search-store.ts'
import { usePdfSearch } from './use-pdf-search.ts'

export const SearchBar = defineComponent({
  name: 'SearchBar',
  setup() {
    const store = usePdfSearchStore()
    const componentStore = pdfStores.useComponentStore()
    const search = usePdfSearch(store, () => componentStore.component, inject(eventBusKey, null))
    const bar = shallowRef<(InstanceType<typeof OMSearchBar> & { focus(): void }) | null>(null)
    watch(
      () => store.visible,
      async visible => {
        if (!visible) return
        await nextTick()
        bar.value?.focus()
      },
      { immediate: true },
    )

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
