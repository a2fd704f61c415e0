import type { Matrix } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { viewOf } from '#common/view-of.ts'
import { type Bitmap, readBitmap } from './bitmap.ts'
import type { Box } from './coordinates.ts'
import { colorText } from './tools.ts'

/** Points are stored as two numbers of four bytes, or of two. */
export type NumberLength = 'long' | 'short'

/** One command of an enhanced metafile. Places count from the record's start. */
export class EmfRecord {
  readonly type: number
  /** bytes, of this record */
  readonly size: number
  readonly #view: DataView

  constructor(bytes: Uint8Array, at: number) {
    const whole = viewOf(bytes)
    this.type = whole.getUint32(at, true)
    this.size = whole.getUint32(at + 4, true)
    const length = Math.min(this.size, bytes.length - at)
    this.#view = new DataView(bytes.buffer, bytes.byteOffset + at, length)
  }

  u8(at: number): number {
    return this.#view.getUint8(at)
  }

  u16(at: number): number {
    return this.#view.getUint16(at, true)
  }

  i32(at: number): number {
    return this.#view.getInt32(at, true)
  }

  u32(at: number): number {
    return this.#view.getUint32(at, true)
  }

  holds(at: number, value: number): boolean {
    return at + 4 <= this.#view.byteLength && this.u32(at) === value
  }

  color(at: number): string {
    return colorText(this.u32(at))
  }

  point(at: number): Point {
    return { x: this.i32(at), y: this.i32(at + 4) }
  }

  /** Of left, top, right, bottom. */
  box(at: number): Box {
    return {
      left: this.i32(at),
      top: this.i32(at + 4),
      right: this.i32(at + 8),
      bottom: this.i32(at + 12),
    }
  }

  /** Of left, top, width, height. */
  boxOfSize(at: number, sizeAt = at + 8): Box {
    const corner = this.point(at)
    const size = this.point(sizeAt)
    return {
      left: corner.x,
      top: corner.y,
      right: corner.x + size.x,
      bottom: corner.y + size.y,
    }
  }

  matrix(at: number): Matrix {
    const value = (index: number) => this.#view.getFloat32(at + index * 4, true)
    return [value(0), value(1), value(2), value(3), value(4), value(5)]
  }

  points(at: number, count: number, numbers: NumberLength): Point[] {
    const size = numbers === 'short' ? 4 : 8
    this.#checkLength(at, count * size)
    return Array.from({ length: count }, (_, index) => {
      const start = at + index * size
      return numbers === 'short' ? this.#shortPoint(start) : this.point(start)
    })
  }

  #shortPoint(at: number): Point {
    return { x: this.#view.getInt16(at, true), y: this.#view.getInt16(at + 2, true) }
  }

  /** The boxes of a region, which begins with a header. */
  region(at: number): Box[] {
    const count = this.u32(at + 8)
    const first = at + this.u32(at)
    this.#checkLength(first, count * 16)
    return Array.from({ length: count }, (_, index) => this.box(first + index * 16))
  }

  utf16(at: number, count: number): string {
    return new TextDecoder('utf-16le').decode(this.bytes(at, count * 2))
  }

  bytes(at: number, length: number): Uint8Array {
    this.#checkLength(at, length)
    return new Uint8Array(this.#view.buffer, this.#view.byteOffset + at, length)
  }

  /** By place and length of its header, then of its pixels. Undefined when the record has none. */
  bitmap(at: number, hasOpacity = false): Bitmap | undefined {
    if (this.u32(at + 4) === 0) return undefined
    return readBitmap(
      this.bytes(this.u32(at), this.u32(at + 4)),
      this.bytes(this.u32(at + 8), this.u32(at + 12)),
      hasOpacity,
    )
  }

  #checkLength(at: number, length: number): void {
    if (at + length > this.#view.byteLength) throw new RangeError('The record is cut short.')
  }
}
