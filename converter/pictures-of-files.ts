import { type BrowserImage, toBlob } from './images/browser-image.ts'
import type { FileImages } from './images/file-images.ts'
import type { Reading } from './reading.ts'

/** The pictures of files that were read, by the name under which the page asks for them. */
export class PicturesOfFiles {
  readonly #images = new Map<string, FileImages>()
  /** that the page waits for */
  readonly #asked = new Set<Promise<unknown>>()

  add(storage: string, images: FileImages): void {
    this.#images.set(storage, images)
  }

  remove(storage: string): void {
    this.#images.delete(storage)
  }

  async urlOf(storage: string, name: string): Promise<string | undefined> {
    return this.#readFirst(this.#images.get(storage)?.urlOf(name))
  }

  async read(storage: string, name: string): Promise<Blob | undefined> {
    const image = await this.#readFirst<BrowserImage | undefined>(
      this.#images.get(storage)?.read(name),
    )
    return image && toBlob(image)
  }

  /**
   * Reads the pictures that the page asks for before it goes on with the file. Otherwise each would wait for another
   * slide.
   */
  async *beforeRest(reading: Reading): Reading {
    for (;;) {
      const { done, value } = await reading.next()
      if (!done) yield value
      await Promise.allSettled(this.#asked)
      if (done) return value
    }
  }

  /** Nothing else is read before the picture is there. */
  async #readFirst<Picture>(picture: Promise<Picture> | undefined): Promise<Picture | undefined> {
    if (!picture) return undefined
    this.#asked.add(picture)
    try {
      return await picture
    } finally {
      this.#asked.delete(picture)
    }
  }
}
