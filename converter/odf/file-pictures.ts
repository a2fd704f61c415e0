import { attempt } from '../attempt.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { bitmapOfDrawing, isOwnDrawing } from './own-drawing.ts'

/** The pictures of a file, by their paths in it. Those that are shown become part of the new file, each once. */
export class FilePictures {
  readonly #source: OfficePackage
  readonly #file: BuiltPackage
  /** null for a picture that can't be shown */
  readonly #pictures = new Map<string, Uint8Array | null>()
  readonly #added = new Set<string>()

  constructor(source: OfficePackage, file: BuiltPackage) {
    this.#source = source
    this.#file = file
  }

  /** False for a picture that can't be shown. */
  add(path: string): boolean {
    const bytes = this.bytesOf(path)
    if (!bytes) return false
    if (!this.#added.has(path)) this.#file.add(path, bytes)
    this.#added.add(path)
    return true
  }

  /** Undefined for a picture that can't be shown. */
  bytesOf(path: string): Uint8Array | undefined {
    let bytes = this.#pictures.get(path)
    if (bytes === undefined) {
      const stored = path ? this.#source.readBytes(path) : undefined
      bytes = (stored && this.#shownBytes(stored)) ?? null
      this.#pictures.set(path, bytes)
    }
    return bytes ?? undefined
  }

  /** Undefined for a picture that nobody else can draw. */
  #shownBytes(picture: Uint8Array): Uint8Array | undefined {
    if (/^%(?:PDF|!PS)/.test(String.fromCharCode(...picture.subarray(0, 4)))) return undefined
    if (!isOwnDrawing(picture)) return picture
    return attempt('The bitmap of a drawing', () => bitmapOfDrawing(picture, this.#file.budget))
  }
}
