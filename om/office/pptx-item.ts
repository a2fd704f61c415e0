import { ItemType } from '#om/shell/types/item-type.ts'
import { OfficeItem } from './office-item.ts'

export class PptxItem extends OfficeItem {
  static override readonly type = ItemType.PPTX
  static override readonly previewableSize = 100 * 1024 * 1024
  static override readonly previewableExtensions = ['potm', 'potx', 'ppsm', 'ppsx', 'pptm', 'pptx']
}
