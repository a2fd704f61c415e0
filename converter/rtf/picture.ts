import type { Destination } from './destination.ts'

export interface StoredPicture {
  readonly bytes: Uint8Array
  /** the ending of its part's name */
  readonly extension: string
  /** 1/20 pt */
  readonly width: number
  readonly height: number
}

const kinds: ReadonlyMap<string, string> = new Map([
  ['pngblip', 'png'],
  ['jpegblip', 'jpeg'],
  ['emfblip', 'emf'],
  ['wmetafile', 'wmf'],
  ['dibitmap', 'bmp'],
])

/** Collects a picture, which is mostly written in hex digits. */
export class PictureReader implements Destination {
  readonly #onEnd: (picture: StoredPicture) => void
  readonly #sizes = new Map<string, number>()
  readonly #parts: Uint8Array[] = []
  #extension: string | undefined
  /** A digit whose other half stands behind a line end. */
  #half: number | undefined

  constructor(onEnd: (picture: StoredPicture) => void) {
    this.#onEnd = onEnd
  }

  control(word: string, value = 0): void {
    this.#extension ??= kinds.get(word)
    if (/^pic/.test(word)) this.#sizes.set(word, value)
  }

  text(): void {}

  bytes(digits: Uint8Array): void {
    const result = new Uint8Array((digits.length + 1) >> 1)
    let length = 0
    for (const code of digits) {
      const digit = code <= 57 ? code - 48 : (code | 32) - 87
      if (digit < 0 || digit > 15) continue
      if (this.#half === undefined) this.#half = digit
      else {
        result[length++] = (this.#half << 4) | digit
        this.#half = undefined
      }
    }
    this.#parts.push(result.subarray(0, length))
  }

  addBinary(bytes: Uint8Array): void {
    this.#parts.push(bytes)
  }

  end(): void {
    if (!this.#extension) return
    const bytes = new Uint8Array(this.#parts.reduce((length, part) => length + part.length, 0))
    let at = 0
    for (const part of this.#parts) {
      bytes.set(part, at)
      at += part.length
    }
    if (bytes.length === 0) return
    this.#onEnd({
      bytes,
      extension: this.#extension,
      width: this.#lengthOf('picwgoal', 'picw', 'picscalex'),
      height: this.#lengthOf('pichgoal', 'pich', 'picscaley'),
    })
  }

  /** Without a wanted size, that of the picture counts, in px. */
  #lengthOf(wanted: string, own: string, scale: string): number {
    const length = this.#sizes.get(wanted) || (this.#sizes.get(own) ?? 0) * 15
    return (length * (this.#sizes.get(scale) || 100)) / 100
  }
}
