import { provideFittedFonts } from '#common/fitted-fonts.ts'
import { isOfficeArchive } from '#common/is-office-archive.ts'
import { writeWorkbook } from '#common/workbook-text.ts'
import type { OfficeParseResult, OfficeWorkerApi, ShowTop } from './api.ts'
import { attempt } from './attempt.ts'
import { isCompoundFile } from './container/compound-file.ts'
import type { EncryptedPackage } from './container/encryption/encrypted-package.ts'
import { ReadingBudget } from './container/reading-budget.ts'
import type { DocumentPayload } from './document-json.ts'
import { FileImages } from './images/file-images.ts'
import { cutLongParagraphs } from './long-paragraphs.ts'
import type { EncryptedOdf } from './odf/encryption/encrypted-odf.ts'
import { isOdf } from './odf/is-odf.ts'
import { openOfficeFile } from './open-office-file.ts'
import { readerFor } from './package-readers.ts'
import type { WorkbookPayload } from './xlsx/convert-xlsx.ts'

interface InputFile {
  readonly bytes: Uint8Array
  /** Read with the first question about it. It remembers the key that opened the file. */
  encryption?: EncryptedPackage | EncryptedOdf | undefined
}

/** The files that the page has given to the worker, and the pictures of those that were read. */
export class OfficeFiles implements OfficeWorkerApi {
  readonly #inputs = new Map<string, InputFile>()
  readonly #images = new Map<string, FileImages>()
  readonly #reportWork: () => void

  /** `reportWork` is called now and then while a file is read. */
  constructor(reportWork: () => void = () => {}) {
    this.#reportWork = reportWork
  }

  async writeFile(path: string, bytes: Uint8Array): Promise<void> {
    this.#inputs.set(path, { bytes })
  }

  async unlinkFile(path: string): Promise<void> {
    this.#inputs.delete(path)
    this.#images.delete(storageOf(path))
  }

  /** A file whose encryption can't be understood counts as open: reading it then fails. */
  async checkEncrypt(_extension: string, path: string, password: string): Promise<boolean> {
    try {
      const encryption = await this.#encryptionOf(this.#inputAt(path))
      return (await encryption?.opensWith(password)) ?? true
    } catch (error) {
      console.warn("The file's encryption can't be read.", error)
      return true
    }
  }

  async parse(
    extension: string,
    path: string,
    password: string,
    showTop?: ShowTop,
  ): Promise<OfficeParseResult | null> {
    try {
      const input = this.#inputAt(path)
      if (extension === 'csv' && !isOfficeArchive(input.bytes)) {
        const { convertCsv, firstLines } = await import('./csv/convert-csv.ts')
        const read = (lines: string) => new Blob([...writeWorkbook(convertCsv(lines))])
        const text = new TextDecoder().decode(input.bytes)
        const top = firstLines(text)
        if (top !== undefined) showTop?.(read(top))
        return { payload: read(text) }
      }
      const encryption = await this.#encryptionOf(input)
      const bytes = (await encryption?.decrypt(password)) ?? input.bytes
      const isTopShown = showTop && (await showFirstRows(bytes, extension, showTop))
      const showNext = isTopShown ? undefined : showTop
      const file = await openOfficeFile(bytes, new ReadingBudget(this.#reportWork), extension)
      const { kind, load } = readerFor(file)
      const [convert] = await Promise.all([load(), provideFittedFonts()])
      if (!this.#inputs.has(path)) return null // closed meanwhile
      const images = new FileImages(file)
      const document = convert(file, images, showNext && (top => showNext(toJson(top))))
      if (document.content.data) cutLongParagraphs(document.content.data)
      const payload = toJson(document)
      const storage = storageOf(path)
      if (!images.isEmpty) this.#images.set(storage, images)
      return { storage, kind, payload }
    } catch (error) {
      console.warn("The file can't be read.", error)
      return null
    } finally {
      this.#inputs.delete(path)
    }
  }

  async getImageURL(storage: string, name: string): Promise<string | undefined> {
    return this.#images.get(storage)?.urlOf(name)
  }

  async getImage(storage: string, name: string): Promise<Blob | undefined> {
    const image = await this.#images.get(storage)?.read(name)
    return image && new Blob([image.bytes as Uint8Array<ArrayBuffer>], { type: image.type })
  }

  async cleanImages(storage: string): Promise<void> {
    this.#images.delete(storage)
  }

  #inputAt(path: string): InputFile {
    const input = this.#inputs.get(path)
    if (!input) throw new Error(`There is no file at ${path}.`)
    return input
  }

  async #encryptionOf(input: InputFile): Promise<InputFile['encryption']> {
    const { bytes } = input
    if (isCompoundFile(bytes)) {
      const { EncryptedPackage } = await import('./container/encryption/encrypted-package.ts')
      input.encryption ??= EncryptedPackage.from(bytes)
    } else if (isOdf(bytes)) {
      const { EncryptedOdf } = await import('./odf/encryption/encrypted-odf.ts')
      input.encryption ??= EncryptedOdf.from(bytes)
    }
    return input.encryption
  }
}

/** Of a long open spreadsheet, which takes a while to become a modern one. False for any other file. */
async function showFirstRows(
  bytes: Uint8Array,
  extension: string,
  showTop: ShowTop,
): Promise<boolean> {
  if (!/^(?:ods|ots)$/i.test(extension) || !isOdf(bytes)) return false
  const { readFirstRows } = await import('./odf/sheets/first-rows.ts')
  await provideFittedFonts()
  const top = attempt('The beginning', () => readFirstRows(bytes))
  if (top) showTop(toJson(top))
  return top !== undefined
}

/** The name under which the page asks for the pictures of the file at `path`. */
function storageOf(path: string): string {
  return `${path}.unarchive`
}

function toJson(payload: DocumentPayload | WorkbookPayload): Blob {
  if (payload.content.data) return new Blob([JSON.stringify(payload)])
  const { content, ...others } = payload
  const start = JSON.stringify(others).slice(0, -1)
  return new Blob([`${start},"content":`, ...writeWorkbook(content), '}'])
}
