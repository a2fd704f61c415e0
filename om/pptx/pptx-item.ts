import { officeEndings } from '#common/files/office-endings.ts'
import { PictureFileItem } from '#om/office/picture-file-item.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export class PptxItem extends PictureFileItem {
  static override readonly type = ItemType.PPTX
  static override readonly previewableSize = 100 * 1024 * 1024
  static override readonly previewableExtensions = officeEndings('pptx')
}
