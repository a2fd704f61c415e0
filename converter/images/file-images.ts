import type { ImageNames, OfficePackage } from '../container/office-package.ts'
import { partKey } from '../container/part-name.ts'
import { imageUrl } from './image-url.ts'

/** The pictures of one file, read from it when they are asked for. */
export class FileImages implements ImageNames {
  readonly #file: OfficePackage
  readonly #names = new Map<OfficePackage, Map<string, string>>()
  readonly #pictures = new Map<string, { file: OfficePackage; part: string }>()
  /** Also remembers which names have no picture. */
  readonly #urls = new Map<string, Promise<string | undefined>>()

  constructor(file: OfficePackage) {
    this.#file = file
  }

  get isEmpty(): boolean {
    return this.#pictures.size === 0
  }

  nameOf(part: string, file = this.#file): string {
    const key = partKey(part)
    const names = this.#names.get(file) ?? new Map<string, string>()
    this.#names.set(file, names)
    let name = names.get(key)
    if (name === undefined) {
      name = `image${this.#pictures.size + 1}`
      names.set(key, name)
      this.#pictures.set(name, { file, part })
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
    const picture = this.#pictures.get(name)
    if (!picture) return undefined
    const { file, part } = picture
    try {
      const bytes = file.readBytes(part)
      return bytes && (await imageUrl(bytes, part))
    } catch (error) {
      console.warn(`The picture "${part}" can't be shown.`, error)
      return undefined
    }
  }
}
