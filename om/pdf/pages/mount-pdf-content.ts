import { watch } from 'vue'
import type { ElementRef } from '#om/framework/components/mount-view-component.ts'
import type { Scrollable } from '#om/framework/components/scrollable.ts'
import { usePageComponent } from '#om/framework/components/use-page-component.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { pdfStores } from '../stores.ts'
import { OMPdfContent } from './om-pdf-content.ts'

/** Makes the component that draws PDF documents, and has it draw what comes into view. */
export function mountPdfContent(container: ElementRef, scrollable: Scrollable): void {
  const store = pdfStores.useComponentStore()
  const view = useViewStore()
  watch(
    () => [scrollable.scrollTop, scrollable.scrollLeft],
    () => store.component?.followScroll(),
  )
  watch(
    () => [view.width, view.height],
    // true: only once the size has come to rest
    () => store.component?.triggerRender(true),
  )
  const config = { watermark: useItemStore().watermark, scrollable }
  usePageComponent(container, pdfStores, OMPdfContent, config)
}
