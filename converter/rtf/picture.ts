import { attempt } from '../attempt.ts'
import { joinBytes } from '../container/join-bytes.ts'
import { twipsFromPx } from '../drawing/units.ts'
import { bmpOfBitmap } from '../images/bmp.ts'
import { imageSize } from '../images/image-size.ts'
import { letterA, nine, smallBit, zero } from './ascii-codes.ts'
import type { Destination } from './destination.ts'

export interface StoredPicture {
  readonly bytes: Uint8Array
  /** the ending of its part's name */
  readonly extension: string
  /** 1/20 pt, without what is cut away */
  readonly width: number
  readonly height: number
  /** shares of the whole picture that are cut away at its sides */
  readonly crop: Readonly<Record<'l' | 't' | 'r' | 'b', number>>
}

const kinds: ReadonlyMap<string, string> = new Map([
  ['pngblip', 'png'],
  ['jpegblip', 'jpeg'],
  ['emfblip', 'emf'],
  ['wmetafile', 'wmf'],
  ['dibitmap', 'bmp'],
])

/** The value of a hex digit. For any other sign it is below 0 or above 15. */
function hexDigit(code: number): number {
  if (code <= nine) return code - zero
  const letter = (code | smallBit) - letterA
  return letter < 0 ? -1 : letter + 10
}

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
      const digit = hexDigit(code)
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
    const stored = joinBytes(this.#parts)
    if (stored.length === 0) return
    const bytes =
      this.#extension === 'bmp' ? attempt('A picture', () => bmpOfBitmap(stored)) : stored
    if (!bytes) return
    const own = imageSize(bytes)
    const width = this.#lengthOf('picwgoal', 'picw', own?.width)
    const height = this.#lengthOf('pichgoal', 'pich', own?.height)
    const [l, r] = this.#sharesCut(width, 'piccropl', 'piccropr')
    const [t, b] = this.#sharesCut(height, 'piccropt', 'piccropb')
    const crop = { l, t, r, b }
    const scale = (word: string) => (this.#sizes.get(word) || 100) / 100
    this.#onEnd({
      bytes,
      extension: this.#extension,
      width: width * (1 - crop.l - crop.r) * scale('picscalex'),
      height: height * (1 - crop.t - crop.b) * scale('picscaley'),
      crop,
    })
  }

  /**
   * In 1/20 pt: the wanted length, or else that of the picture in px, as the file (`own`) or the picture itself says. Damaged
   * files have lengths below 0.
   */
  #lengthOf(wanted: string, own: string, px = 0): number {
    const sizeOf = (word: string) => Math.max(0, this.#sizes.get(word) ?? 0)
    return sizeOf(wanted) || twipsFromPx(sizeOf(own) || px)
  }

  /** What is cut away at both ends of a length: nothing where no picture would be left, as in damaged files. */
  #sharesCut(length: number, start: string, end: string): readonly [number, number] {
    const shareOf = (word: string) => (this.#sizes.get(word) ?? 0) / (length || 1)
    const [atStart, atEnd] = [shareOf(start), shareOf(end)]
    return atStart + atEnd < 1 ? [atStart, atEnd] : [0, 0]
  }
}
