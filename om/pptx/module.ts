/*
 * Puts together the presentation document type from its item type, panel class and engine, and
 * passes its parts on under the names shared by such modules.
 */
import { createDocumentType } from '#om/office/document-view/create-document-type.ts'
import { documentEngines } from '#om/office/document-view/document-engines.ts'
import { PanelClass } from '#om/shell/panel-class.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export { PptxItem as Item } from './pptx-item.ts'

export const {
  View: OMPptxView,
  ViewHandler,
  ItemView,
  FloatingBar,
} = createDocumentType({
  type: ItemType.PPTX,
  containerClass: PanelClass.PPTX_VIEW,
  engine: documentEngines.pptx,
})
