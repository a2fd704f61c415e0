import { createDocumentType } from '#om/office/document-view/create-document-type.ts'
import { PanelClass } from '#om/shell/panel-class.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export { DocxItem as Item } from '#om/office/docx-item.ts'

export const {
  stores: docxStores,
  View: OMDocxView,
  ViewHandler,
  ItemView,
  FloatingBar,
} = createDocumentType({
  type: ItemType.DOCX,
  containerClass: PanelClass.DOCX_VIEW,
  viewClass: 'orli-om-odoc-view orli-o-doc-viewer',
  loadEngine: () => import('#office/layout/viewer/document-entry.ts'),
  // The engine's entry publishes itself under this name, for apps that embed it as well.
  createDocEngine: config => globalThis.Vellumra.createDocEngine(config),
})
