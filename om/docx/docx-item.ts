/*
 * Sets what the viewer takes as a docx item: its type, its file endings and the size limit for a
 * preview.
 */
import { officeEndings } from '#common/files/office-endings.ts'
import { BlobPicturesItem } from '#om/office/blob-pictures-item.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export class DocxItem extends BlobPicturesItem {
  static override readonly type = ItemType.DOCX
  /**
   * 50 * 1024 * 1024 is 52,428,800.
   */
  static override readonly previewableSize = 50 * 1024 * 1024
  static override readonly previewableExtensions = officeEndings('docx')
}
