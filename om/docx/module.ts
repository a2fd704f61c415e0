import { defineAsyncComponent } from 'vue'
import { createDocumentItemView } from '#om/office/document-view/document-item-view.tsx'
import { PanelClass } from '#om/shell/panel-class.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { OMDocxView } from './om-docx-view.ts'
import { docxStores, useDocxPasswordStore } from './stores.ts'

export { DocxItem as Item } from '#om/office/docx-item.ts'
export { DocxViewHandler as ViewHandler } from './docx-view-handler.ts'
export { OMDocxView }

export const ItemView = createDocumentItemView({
  type: ItemType.DOCX,
  stores: docxStores,
  usePasswordStore: useDocxPasswordStore,
  View: OMDocxView,
  containerClass: PanelClass.DOCX_VIEW,
})

// Loaded when a page is there: the buttons below it bring much of the component kit along.
export const FloatingBar = defineAsyncComponent(
  async () => (await import('./floating-bar.tsx')).FloatingBar,
)
