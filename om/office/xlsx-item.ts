import { decodeText, detectCharset } from '#common/charset.ts'
import { Deferred } from '#common/deferred.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { OfficeItem } from './office-item.ts'

export class XlsxItem extends OfficeItem {
  static override readonly type = ItemType.XLSX
  static override readonly previewableSize = 10 * 1024 * 1024
  static override readonly previewableExtensions = [
    'csv',
    'et',
    'ett',
    'ods',
    'ots',
    'xla',
    'xlam',
    'xls',
    'xlsm',
    'xlsx',
    'xlt',
    'xltm',
    'xltx',
  ]

  private top = new Deferred<Blob>()

  /** A preview of what a screen shows first. Null where the whole workbook is there as soon. */
  loadTop(): Promise<Blob | null> {
    return Promise.race([this.handlePreview().then(() => null), this.top.promise])
  }

  protected override takeTop(preview: Blob): void {
    this.top.resolve(preview)
  }

  protected override async _handlePreview(): Promise<Blob | null> {
    const preview = await super._handlePreview()
    // Whoever asks from now on needs no top.
    this.top = new Deferred()
    return preview
  }

  /** The spreadsheet asks by object and picture; the picture's name says enough. */
  readonly imageURLHandler = (_objectId: string, imagePath: string): Promise<string | undefined> =>
    this.getImageHandler(imagePath)

  /** A CSV file doesn't name its character set: the worker gets UTF-8 always. */
  override async writeBlob(blob: Blob): Promise<string | null> {
    return super.writeBlob(this.getFileExt() === 'csv' ? await inUtf8(blob) : blob)
  }
}

async function inUtf8(blob: Blob): Promise<Blob> {
  const bytes = new Uint8Array(await blob.arrayBuffer())
  const charset = detectCharset(bytes)
  return charset === 'utf-8' ? blob : new Blob([decodeText(charset, bytes)], { type: 'text/csv' })
}
