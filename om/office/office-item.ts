import type { PasswordAttempt } from '#om/framework/password/password-validator.ts'
import { PaperItem } from '#om/framework/previewable-item.ts'
import { type OfficePreviewPromises, OpeningFile, type ParseInfo } from './opening-file.ts'
import { officeWorker } from './worker-client.ts'

let writtenFileCount = 0

/**
 * A file that the worker for office files turns into the document engine's JSON. Its pictures stay
 * there and come one by one.
 */
export class OfficeItem extends PaperItem {
  /** where the worker holds the file's pictures; undefined before the file is read, and for CSV */
  storagePath: string | undefined

  private _previewPromises: OpeningFile | null = null

  getPreviewPromises(): OfficePreviewPromises {
    return this.openingFile()
  }

  needPassword(): Promise<PasswordAttempt | null> {
    return this.getPreviewPromises().needPassword
  }

  getParseInfo(): Promise<ParseInfo | null> {
    return this.getPreviewPromises().parseInfo
  }

  /** Gives the file to the worker. Answers where it is there, or null. */
  async writeBlob(blob: Blob): Promise<string | null> {
    try {
      writtenFileCount += 1
      const path = `file-${writtenFileCount}`
      await officeWorker.writeFile(path, new Uint8Array(await blob.arrayBuffer()))
      return path
    } catch (error) {
      console.warn("The office file can't be handed to its reader.", error)
      return null
    }
  }

  /** A data URL, or nothing. */
  async getImageHandler(name: string): Promise<string | undefined> {
    return this.storagePath === undefined
      ? undefined
      : officeWorker.getImageURL(this.storagePath, name)
  }

  override destroy(): void {
    super.destroy()
    this._previewPromises?.close()
    this._previewPromises = null
    cleanImages(this.storagePath)
    this.storagePath = undefined
  }

  /** The JSON text {"data":…,"success":true}. Waits until the file's password is known. */
  protected override async _handlePreview(): Promise<Blob | null> {
    const result = await this.openingFile().parse(top => this.takeTop(toPreview(top)))
    if (!result) return null
    this.storagePath = result.storage
    return toPreview(result.payload)
  }

  /** Hears what can be shown of a large workbook while the rest is read. */
  protected takeTop(_preview: Blob): void {}

  private openingFile(): OpeningFile {
    this._previewPromises ??= new OpeningFile({
      extension: this.getFileExt(),
      write: async () => {
        const blob = await this.fetchPreview()
        return blob && this.writeBlob(blob)
      },
    })
    return this._previewPromises
  }
}

/** From parts: joined to one text, a large document would be there twice. */
function toPreview(payload: Blob): Blob {
  return new Blob(['{"data":', payload, ',"success":true}'], { type: 'application/json' })
}

function cleanImages(storage: string | undefined): void {
  if (storage === undefined) return
  officeWorker.cleanImages(storage).catch(() => {
    // The worker has failed, and its pictures went with it.
  })
}
