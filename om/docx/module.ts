/*
 * Builds the stores, view, handler and floating bar of the docx type in one call and exports them
 * beside its item class, so that users of the type need just this module.
 */
import { createDocumentType } from '#om/office/document-view/create-document-type.ts'
import { documentEngines } from '#om/office/document-view/document-engines.ts'
import { PanelClass } from '#om/shell/panel-class.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export { DocxItem as Item } from './docx-item.ts'

export const {
  stores: docxStores,
  View: OMDocxView,
  ViewHandler,
  ItemView,
  FloatingBar,
} = createDocumentType({
  type: ItemType.DOCX,
  containerClass: PanelClass.DOCX_VIEW,
  engine: documentEngines.docx,
})
