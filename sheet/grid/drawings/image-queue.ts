import type { ImageView } from './image-view.ts'

/**
 * Pictures that are read at a time: a drawing is a document of its own, which takes browsers some
 * milliseconds.
 */
const mostRead = 30

/** The pictures in or near the view that the browser still has to read. */
export class ImageQueue {
  readonly #getURL: (path: string) => Promise<string | undefined>
  /** Those that wait for others, each with the path of its picture. */
  readonly #unread = new Map<ImageView, string>()
  /** How many are being read. */
  #readCount = 0

  constructor(getURL: (path: string) => Promise<string | undefined>) {
    this.#getURL = getURL
  }

  add(view: ImageView, path: string): void {
    this.#unread.set(view, path)
  }

  clear(): void {
    this.#unread.clear()
  }

  read(): void {
    for (const [view, path] of this.#unread) {
      if (this.#readCount >= mostRead) return
      this.#unread.delete(view)
      this.#readCount++
      void view
        .fillURL(() => this.#getURL(path))
        .then(() => {
          this.#readCount--
          this.read()
        })
    }
  }
}
