import type { ImageNames, OfficePackage } from '../container/office-package.ts'
import { partKey } from '../container/part-name.ts'
import { imageUrl } from './image-url.ts'

/** The pictures of one file, read from it when they are asked for. */
export class FileImages implements ImageNames {
  readonly #file: OfficePackage
  readonly #names = new Map<string, string>()
  readonly #parts = new Map<string, string>()
  /** Also remembers which names have no picture. */
  readonly #urls = new Map<string, Promise<string | undefined>>()

  constructor(file: OfficePackage) {
    this.#file = file
  }

  get isEmpty(): boolean {
    return this.#names.size === 0
  }

  nameOf(part: string): string {
    const key = partKey(part)
    let name = this.#names.get(key)
    if (name === undefined) {
      name = `image${this.#names.size + 1}`
      this.#names.set(key, name)
      this.#parts.set(name, part)
    }
    return name
  }

  urlOf(name: string): Promise<string | undefined> {
    let url = this.#urls.get(name)
    if (!url) {
      url = this.#readUrl(name)
      this.#urls.set(name, url)
    }
    return url
  }

  async #readUrl(name: string): Promise<string | undefined> {
    const part = this.#parts.get(name)
    if (part === undefined) return undefined
    try {
      const bytes = this.#file.readBytes(part)
      return bytes && (await imageUrl(bytes, part))
    } catch (error) {
      console.warn(`The picture "${part}" can't be shown.`, error)
      return undefined
    }
  }
}
