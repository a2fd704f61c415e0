import type { Point } from '#common/point.ts'
import { viewOf } from '#common/view-of.ts'
import { type Bitmap, readBitmap } from './bitmap.ts'
import type { Box } from './coordinates.ts'
import { colorText } from './tools.ts'

/** Types that matter to a drawing's size, too */
export const wmfRecordType = {
  windowOrigin: 0x020b,
  windowSize: 0x020c,
  copiedBitmap: 0x0940,
  stretchedCopy: 0x0b41,
  stretchedBitmap: 0x0f43,
} as const

/**
 * One command of an old metafile. Places count in words of two bytes, from behind the record's
 * type. Numbers mostly stand in reverse order: y before x, bottom before top.
 */
export class WmfRecord {
  readonly type: number
  /** bytes, of the whole record */
  readonly size: number
  readonly #view: DataView

  constructor(bytes: Uint8Array, at: number) {
    const whole = viewOf(bytes)
    this.size = whole.getUint32(at, true) * 2
    this.type = whole.getUint16(at + 4, true)
    const length = Math.max(0, Math.min(this.size, bytes.length - at) - 6)
    this.#view = new DataView(bytes.buffer, bytes.byteOffset + at + 6, length)
  }

  /** in words */
  get length(): number {
    return this.#view.byteLength >> 1
  }

  i16(at: number): number {
    return this.#view.getInt16(at * 2, true)
  }

  u16(at: number): number {
    return this.#view.getUint16(at * 2, true)
  }

  u32(at: number): number {
    return this.#view.getUint32(at * 2, true)
  }

  color(at: number): string {
    return colorText(this.u32(at))
  }

  point(at: number): Point {
    return { x: this.i16(at + 1), y: this.i16(at) }
  }

  /** Of bottom, right, top, left. */
  box(at: number): Box {
    const { x: right, y: bottom } = this.point(at)
    const { x: left, y: top } = this.point(at + 2)
    return { left, top, right, bottom }
  }

  /** Of height, width, top, left. */
  boxOfSize(at: number): Box {
    const { x: width, y: height } = this.point(at)
    const { x: left, y: top } = this.point(at + 2)
    return { left, top, right: left + width, bottom: top + height }
  }

  /** Lists of points have x first. */
  points(at: number, count: number): Point[] {
    if (at + count * 2 > this.length) throw new RangeError('The record is cut short.')
    return Array.from({ length: count }, (_, index) => ({
      x: this.i16(at + index * 2),
      y: this.i16(at + index * 2 + 1),
    }))
  }

  /** `length` in bytes; to the record's end without one. */
  bytes(at: number, length = this.#view.byteLength - at * 2): Uint8Array {
    if (length < 0 || at * 2 + length > this.#view.byteLength) {
      throw new RangeError('The record is cut short.')
    }
    return new Uint8Array(this.#view.buffer, this.#view.byteOffset + at * 2, length)
  }

  bitmap(at: number): Bitmap {
    return readBitmap(this.bytes(at))
  }
}
