import { isPageInstead } from '#common/files/is-page-instead.ts'
import type { OfficeKind } from '#common/files/office-endings.ts'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { Deferred } from '#common/waiting/deferred.ts'
import type { PagesInView } from '#converter/api.ts'
import type { PasswordAttempt } from '#om/framework/password/password-validator.ts'
import { PaperItem } from '#om/framework/previewable-item.ts'
import { recogniseFile } from '#om/framework/recognise-file.ts'
import { isUrlRequest } from '#om/shell/items/host-answer.ts'
import type { ItemType } from '#om/shell/types/item-type.ts'
import { EarlyPreviews } from './early-previews.ts'
import { type OfficePreviewPromises, OpeningFile, type ParseInfo } from './opening-file.ts'
import { officeWorker } from './worker-client.ts'

/** of all files that the workers have been given, to name the next one */
let fileCount = 0

/**
 * A file that the worker for office files turns into the document engine's JSON. Its pictures stay
 * there and come one by one.
 */
export class OfficeItem extends PaperItem {
  static prepare(extension: string): void {
    officeWorker.start(extension)
    void provideFittedFonts()
  }

  /** where the worker holds the file's pictures; undefined before it gives any, and for CSV */
  storagePath: string | undefined

  /** made when it is first needed, and kept until `destroy` */
  private _previewPromises: OpeningFile | null = null
  #early = new EarlyPreviews()
  /** where the worker puts the file if it fetches it by itself */
  #fetchedPath = new Deferred<string>()
  /** Known once the file is read. */
  #kind: OfficeKind | undefined

  /** By the file's name until its content says what it is. */
  override getType(): ItemType {
    return this.#kind ?? super.getType()
  }

  /** The file as the engine's JSON, read once. Null where it can't be read. */
  override handlePreview(): Promise<Blob | null> {
    return super.handlePreview() as Promise<Blob | null>
  }

  /** A preview of what a screen shows first. Null where the whole file is read before, or is of another type. */
  loadTop(): Promise<Blob | null> {
    return Promise.race([this.handlePreview().then(() => null), this.#early.top])
  }

  /** After a top: previews with the pages that came into view, as soon as there are any. None once the file is read. */
  async loadParts(): Promise<readonly Blob[]> {
    const early = this.#early
    await Promise.race([this.handlePreview(), early.untilParts])
    // Read to its end, or closed and maybe opened again.
    return early === this.#early ? early.takeParts() : []
  }

  readNext(inView: PagesInView): void {
    this._previewPromises?.readNext(inView)
  }

  getPreviewPromises(): OfficePreviewPromises {
    return this.#openingFile()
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
      const path = nextPath()
      await officeWorker.writeFile(path, new Uint8Array(await blob.arrayBuffer()))
      return path
    } catch (error) {
      console.warn("The office file can't be handed to its reader.", error)
      return null
    }
  }

  /** The address of a picture for this page, or nothing. */
  getImageHandler(name: string): Promise<string | undefined> {
    return this.getPictureData(name)
  }

  /** Takes pictures that the worker sends along with some pages, before anybody asks for them. */
  protected keepPictures(_pictures: ReadonlyMap<string, Blob>): void {}

  /** A data URL, which holds anywhere, or nothing. */
  async getPictureData(name: string): Promise<string | undefined> {
    return this.storagePath === undefined
      ? undefined
      : officeWorker.getImageURL(this.storagePath, name)
  }

  /** The spreadsheet asks by object and picture; the picture's name says enough. */
  readonly imageURLHandler = (_objectId: string, imagePath: string): Promise<string | undefined> =>
    this.getImageHandler(imagePath)

  override destroy(): void {
    super.destroy()
    this._previewPromises?.close()
    this._previewPromises = null
    this.#early = new EarlyPreviews()
    this.#fetchedPath = new Deferred()
    cleanImages(this.storagePath)
    this.storagePath = undefined
  }

  /** Has the worker fetch the file if the host gives a plain address: the page is busy with starting the engine. */
  protected override async _fetchPreview(): Promise<Blob | null> {
    const fetchedPath = this.#fetchedPath
    const answer = await this.requestPreview()
    const isPlainUrl = isUrlRequest(answer) && !answer[1]
    if (!isPlainUrl || !officeWorker.canFetch) return this.fetchItemUrl(answer)
    // Closed meanwhile: nobody would have the worker forget the file.
    if (fetchedPath !== this.#fetchedPath) return null
    const path = nextPath()
    const file = officeWorker.fetchFile(path, new URL(answer[0], document.baseURI).href, 'no-cache')
    fetchedPath.resolve(path)
    this.#openingFile()
    return file
  }

  /** The JSON text {"data":…,"success":true}. Waits until the file's password is known. */
  protected override async _handlePreview(): Promise<Blob | null> {
    const fetched = this.fetchPreview()
    const opening = this.#openingFile()
    const result = await opening.parse((top, kind, storage, pictures) => {
      if (kind !== super.getType() || opening !== this._previewPromises) return
      this.storagePath = storage
      if (pictures) this.keepPictures(pictures)
      this.#early.add(toPreview(top))
    })
    // The whole preview has come, which makes the earlier ones needless.
    if (opening === this._previewPromises) this.#early = new EarlyPreviews()
    if (!result) {
      const file = await fetched
      if (file) this.found = await recogniseFile(file, this.getFileExt())
      return null
    }
    this.storagePath = result.storage
    this.#kind = result.kind
    return toPreview(result.payload)
  }

  #openingFile(): OpeningFile {
    this._previewPromises ??= new OpeningFile({
      extension: this.getFileExt(),
      write: async () => {
        const file = this.fetchPreview()
        const path = await Promise.race([this.#fetchedPath.promise, file.then(() => null)])
        if (path !== null) return path
        const blob = await file
        const isFile = blob && !(await isPageInstead(blob, this.getFileExt()))
        return isFile ? this.writeBlob(blob) : null
      },
    })
    return this._previewPromises
  }
}

function nextPath(): string {
  fileCount += 1
  return `file-${fileCount}`
}

/** The payload becomes a part of a new Blob: joined to a text, a large document would be in memory twice. */
export function toPreview(payload: Blob): Blob {
  return new Blob(['{\n"data":', payload, ',"success":true\n}'], { type: 'application/json' })
}

function cleanImages(storage: string | undefined): void {
  if (storage === undefined) return
  officeWorker.cleanImages(storage).catch(() => {
    // The worker has failed, and its pictures went with it.
  })
}
