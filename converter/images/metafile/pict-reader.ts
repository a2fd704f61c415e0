import { hexDigits } from '#common/hex-digits.ts'
import type { Point } from '#common/point.ts'
import { viewOf } from '#common/view-of.ts'
import type { Box } from './coordinates.ts'

/** Reads a drawing of older Macs, whose numbers begin with their highest byte. Throws beyond its end. */
export class PictReader {
  at = 0
  readonly #bytes: Uint8Array
  readonly #view: DataView

  constructor(bytes: Uint8Array) {
    this.#bytes = bytes
    this.#view = viewOf(bytes)
  }

  get length(): number {
    return this.#bytes.length
  }

  /** Whether less is left than the two bytes of a command or number. */
  get isAtEnd(): boolean {
    return this.at + 2 > this.#bytes.length
  }

  u8(): number {
    this.at += 1
    return this.#view.getUint8(this.at - 1)
  }

  i8(): number {
    this.at += 1
    return this.#view.getInt8(this.at - 1)
  }

  u16(): number {
    this.at += 2
    return this.#view.getUint16(this.at - 2)
  }

  i16(): number {
    this.at += 2
    return this.#view.getInt16(this.at - 2)
  }

  u32(): number {
    this.at += 4
    return this.#view.getUint32(this.at - 4)
  }

  /** A number with 16 bits after its point. */
  fixed(): number {
    this.at += 4
    return this.#view.getInt32(this.at - 4) / 65_536
  }

  bytes(length: number): Uint8Array {
    if (length < 0 || this.at + length > this.#bytes.length) {
      throw new RangeError('The drawing is cut short.')
    }
    this.at += length
    return this.#bytes.subarray(this.at - length, this.at)
  }

  point(): Point {
    const y = this.i16()
    return { x: this.i16(), y }
  }

  box(): Box {
    const { x: left, y: top } = this.point()
    const { x: right, y: bottom } = this.point()
    return { left, top, right, bottom }
  }

  color(): string {
    const channels = [this.u16(), this.u16(), this.u16()]
    return `#${hexDigits(channels.map(channel => channel >> 8))}`
  }

  /** A part that begins with its length, which counts its own two bytes, too. */
  sized(): PictReader {
    return new PictReader(this.bytes(Math.max(0, this.u16() - 2)))
  }
}
