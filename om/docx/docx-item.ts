import { officeEndings } from '#common/files/office-endings.ts'
import { OfficeItem } from '#om/office/office-item.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export class DocxItem extends OfficeItem {
  static override readonly type = ItemType.DOCX
  static override readonly previewableSize = 50 * 1024 * 1024
  static override readonly previewableExtensions = officeEndings('docx')
}
