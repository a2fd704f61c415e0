import { Deferred } from '#common/waiting/deferred.ts'

/**
 * What the worker gives of a file before it has read all: first the top, with what a screen shows, then parts, each with what
 * the one before lacks.
 */
export class EarlyPreviews {
  readonly #top = new Deferred<Blob>()
  #hasTop = false
  /** came after the top, and weren't asked for yet */
  #parts: Blob[] = []
  #firstPart = new Deferred()

  readonly top: Promise<Blob> = this.#top.promise

  add(preview: Blob): void {
    if (!this.#hasTop) {
      this.#hasTop = true
      this.#top.resolve(preview)
      return
    }
    this.#parts.push(preview)
    this.#firstPart.resolve()
  }

  /** Fulfilled as soon as there are parts to take. */
  get untilParts(): Promise<void> {
    return this.#firstPart.promise
  }

  takeParts(): readonly Blob[] {
    const parts = this.#parts
    this.#parts = []
    this.#firstPart = new Deferred()
    return parts
  }
}
