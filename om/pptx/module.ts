import { createDocumentType } from '#om/office/document-view/create-document-type.ts'
import { PanelClass } from '#om/shell/panel-class.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export { PptxItem as Item } from '#om/office/pptx-item.ts'

export const {
  View: OMPptxView,
  ViewHandler,
  ItemView,
  FloatingBar,
} = createDocumentType({
  type: ItemType.PPTX,
  containerClass: PanelClass.PPTX_VIEW,
  viewClass: 'orli-om-oslides-view orli-o-slide-viewer',
  loadEngine: () => import('#office/presentation/viewer/presentation-entry.ts'),
  // The engine's entry publishes itself under this name, for apps that embed it as well.
  createDocEngine: config => globalThis.PresentationViewer.createDocEngine(config),
})
