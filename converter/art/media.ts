import { attempt } from '../attempt.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import type { StoredPicture } from './stored-picture.ts'

/** The pictures of a document, each once, as parts of the modern file. */
export class Media {
  readonly #file: BuiltPackage
  /** By key; undefined for pictures that can't be shown. */
  readonly #parts = new Map<string, string | undefined>()
  readonly #ids = new Map<string, string>()

  constructor(file: BuiltPackage) {
    this.#file = file
  }

  /** The id by which `part` refers to a picture; `key` tells pictures apart. */
  idOf(part: string, key: string, read: () => StoredPicture | undefined): string | undefined {
    if (!this.#parts.has(key)) this.#parts.set(key, this.#add(attempt('A picture', read)))
    const target = this.#parts.get(key)
    if (target === undefined) return undefined
    const reference = `${part} ${target}`
    let id = this.#ids.get(reference)
    if (id === undefined) {
      id = this.#file.relate(part, { type: 'image', target, external: false })
      this.#ids.set(reference, id)
    }
    return id
  }

  #add(picture: StoredPicture | undefined): string | undefined {
    if (!picture) return undefined
    const part = `media/image${this.#parts.size + 1}.${picture.extension}`
    this.#file.addLater(part, () => picture.bytes)
    return part
  }
}
