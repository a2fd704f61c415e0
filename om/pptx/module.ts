import { defineAsyncComponent } from 'vue'
import { createDocumentItemView } from '#om/office/document-view/document-item-view.tsx'
import { PanelClass } from '#om/shell/panel-class.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { OMPptxView } from './om-pptx-view.ts'
import { pptxStores, usePptxPasswordStore } from './stores.ts'

export { PptxItem as Item } from '#om/office/pptx-item.ts'
export { PptxViewHandler as ViewHandler } from './pptx-view-handler.ts'
export { OMPptxView }

export const ItemView = createDocumentItemView({
  type: ItemType.PPTX,
  stores: pptxStores,
  usePasswordStore: usePptxPasswordStore,
  View: OMPptxView,
  containerClass: PanelClass.PPTX_VIEW,
})

// Loaded when a page is there: the buttons below it bring much of the component kit along.
export const FloatingBar = defineAsyncComponent(
  async () => (await import('./floating-bar.tsx')).FloatingBar,
)
