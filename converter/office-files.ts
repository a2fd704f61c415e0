import { provideFittedFonts } from '#common/fitted-fonts.ts'
import type { OfficeParseResult, OfficeWorkerApi } from './api.ts'
import { isCompoundFile } from './container/compound-file.ts'
import type { EncryptedPackage } from './container/encryption/encrypted-package.ts'
import { ReadingBudget } from './container/reading-budget.ts'
import { FileImages } from './images/file-images.ts'
import { cutLongParagraphs } from './long-paragraphs.ts'
import { openOfficeFile } from './open-office-file.ts'
import { readerFor } from './package-readers.ts'

interface InputFile {
  readonly bytes: Uint8Array
  /** Read with the first question about it. It remembers the key that opened the file. */
  encryption?: EncryptedPackage | undefined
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
      return encryption?.opensWith(password) ?? true
    } catch (error) {
      console.warn("The file's encryption can't be read.", error)
      return true
    }
  }

  async parse(
    extension: string,
    path: string,
    password: string,
  ): Promise<OfficeParseResult | null> {
    try {
      const input = this.#inputAt(path)
      if (extension === 'csv') {
        const { convertCsv } = await import('./csv/convert-csv.ts')
        return { payload: toJsonBytes(convertCsv(new TextDecoder().decode(input.bytes))) }
      }
      const encryption = await this.#encryptionOf(input)
      const file = await openOfficeFile(
        encryption?.decrypt(password) ?? input.bytes,
        new ReadingBudget(this.#reportWork),
      )
      const [convert] = await Promise.all([readerFor(file), provideFittedFonts()])
      if (!this.#inputs.has(path)) return null // closed meanwhile
      const images = new FileImages(file)
      const document = convert(file, images)
      if (document.content.data) cutLongParagraphs(document.content.data)
      const payload = toJsonBytes(document)
      const storage = storageOf(path)
      if (!images.isEmpty) this.#images.set(storage, images)
      return { storage, payload }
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

  async #encryptionOf(input: InputFile): Promise<EncryptedPackage | undefined> {
    if (!isCompoundFile(input.bytes)) return undefined
    const { EncryptedPackage } = await import('./container/encryption/encrypted-package.ts')
    input.encryption ??= EncryptedPackage.from(input.bytes)
    return input.encryption
  }
}

/** The name under which the page asks for the pictures of the file at `path`. */
function storageOf(path: string): string {
  return `${path}.unarchive`
}

function toJsonBytes(payload: object): Uint8Array<ArrayBuffer> {
  return new TextEncoder().encode(JSON.stringify(payload))
}
