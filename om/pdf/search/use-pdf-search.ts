/*
 * Gives the search bar its counts and handlers. Searches go to the PDF component, and the counts
 * are read from the store. Without a component the searches do nothing, while closing still hides
 * the bar and emits the focus event.
 */
import { computed, reactive } from 'vue'
import type { EventBus } from '#om/shell/viewer/event-bus.ts'
import type { OMPdfContent } from '../pages/om-pdf-content.ts'
import type { PdfSearchStore } from './search-store.ts'

/** Binds the search bar to the document shown. */
export function usePdfSearch(
  store: PdfSearchStore,
  getComponent: () => OMPdfContent | null,
  eventBus: EventBus | null,
) {
  // Unwraps the computed refs, so that the bar reads plain numbers that stay live.
  return reactive({
    currentCount: computed(() => store.currentCount),
    totalCount: computed(() => store.totalCount),
    handleSearch: (text: string) => getComponent()?.search(text),
    handleSearchPrev: () => getComponent()?.searchAgain(true),
    handleSearchNext: () => getComponent()?.searchAgain(false),
    handleSearchClose() {
      getComponent()?.stopSearch()
      store.hideSearchBar()
      eventBus?.emit('focus')
    },
  })
}
