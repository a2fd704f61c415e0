/*
 * Describes spreadsheet files to the viewer, and turns CSV text into UTF-8 on its way to the
 * worker.
 */
import { decodeText, detectCharset } from '#common/charsets/charset.ts'
import { isOfficeArchive } from '#common/files/is-office-archive.ts'
import { officeEndings } from '#common/files/office-endings.ts'
import { BlobPicturesItem } from '#om/office/blob-pictures-item.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export class XlsxItem extends BlobPicturesItem {
  static override readonly type = ItemType.XLSX
  static override readonly previewableSize = 10 * 1024 * 1024
  static override readonly previewableExtensions = officeEndings('xlsx')

  /** CSV files don't name their character set. The page finds it out, and gives the worker the text in UTF-8. */
  override async writeBlob(blob: Blob): Promise<string | null> {
    return super.writeBlob(this.getFileExt() === 'csv' ? await inUtf8(blob) : blob)
  }
}

async function inUtf8(blob: Blob): Promise<Blob> {
  const bytes = new Uint8Array(await blob.arrayBuffer())
  // A file named .csv can still be an Office archive. Decoded as text its bytes would be ruined,
  // so they pass as they are.
  if (isOfficeArchive(bytes)) return blob
  const charset = detectCharset(bytes)
  // Text that is in UTF-8 already keeps its blob, with no second copy.
  return charset === 'utf-8' ? blob : new Blob([decodeText(charset, bytes)], { type: 'text/csv' })
}
