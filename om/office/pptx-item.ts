/*
 * Sets the type, the size figure and the file endings for presentations; everything else is
 * inherited from the base class.
 */
import { officeEndings } from '#common/files/office-endings.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { PictureFileItem } from './picture-file-item.ts'

export class PptxItem extends PictureFileItem {
  static override readonly type = ItemType.PPTX
  static override readonly previewableSize = 100 * 1024 * 1024
  static override readonly previewableExtensions = officeEndings('pptx')
}
