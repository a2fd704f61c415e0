/*
 * Describes presentation files to the viewer: their type, endings and largest size for a preview.
 */
import { officeEndings } from '#common/files/office-endings.ts'
import { BlobPicturesItem } from '#om/office/blob-pictures-item.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export class PptxItem extends BlobPicturesItem {
  static override readonly type = ItemType.PPTX
  /**
   * 104,857,600
   */
  static override readonly previewableSize = 100 * 1024 * 1024
  static override readonly previewableExtensions = officeEndings('pptx')
}
