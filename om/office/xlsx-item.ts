/*
 * Prepares spreadsheets and CSV files for the worker. Files with an ending other than csv are
 * handed over as they are, while CSV goes through a check of its content and a conversion to UTF-8
 * first.
 */
import { decodeText, detectCharset } from '#common/charset.ts'
import { isOfficeArchive } from '#common/is-office-archive.ts'
import { officeEndings } from '#common/office-endings.ts'
import { findRightExtension } from '#om/framework/right-extension.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { PictureFileItem } from './picture-file-item.ts'

export class XlsxItem extends PictureFileItem {
  static override readonly type = ItemType.XLSX
  static override readonly previewableSize = 10 * 1024 * 1024
  static override readonly previewableExtensions = officeEndings('xlsx')

  /** A CSV file doesn't name its character set: the worker gets UTF-8 always. It would read anything as a table. */
  override async writeBlob(blob: Blob): Promise<string | null> {
    if (this.isReadAsStored()) return super.writeBlob(blob)
    // Any ending found here gives null, so the worker never gets the file and parsing ends without
    // a result.
    const isOther = (await findRightExtension(blob, this.getFileExt())) !== undefined
    return isOther ? null : super.writeBlob(await inUtf8(blob))
  }

  protected override isReadAsStored(): boolean {
    return this.getFileExt() !== 'csv'
  }
}

async function inUtf8(blob: Blob): Promise<Blob> {
  const bytes = new Uint8Array(await blob.arrayBuffer())
  if (isOfficeArchive(bytes)) return blob
  const charset = detectCharset(bytes)
  // A Blob made from a string is encoded as UTF-8, so decoding is the whole conversion.
  return charset === 'utf-8' ? blob : new Blob([decodeText(charset, bytes)], { type: 'text/csv' })
}
