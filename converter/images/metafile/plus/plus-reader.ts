import type { Matrix } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { viewOf } from '#common/view-of.ts'
import type { PaintColor } from '../../../drawing/color/paint-color.ts'
import type { Box } from '../coordinates.ts'

/** Bits of records and paths that tell how their points are stored. */
const isShort = 0x4000
const isRelative = 0x0800

/** Reads a record of the newer kind, from its start on. Beyond the end it throws a RangeError. */
export class PlusReader {
  readonly #view: DataView
  #at = 0

  constructor(bytes: Uint8Array) {
    this.#view = viewOf(bytes)
  }

  /** bytes that are still to be read */
  get left(): number {
    return this.#view.byteLength - this.#at
  }

  u8(): number {
    return this.#view.getUint8(this.#move(1))
  }

  i16(): number {
    return this.#view.getInt16(this.#move(2), true)
  }

  u32(): number {
    return this.#view.getUint32(this.#move(4), true)
  }

  i32(): number {
    return this.#view.getInt32(this.#move(4), true)
  }

  f32(): number {
    return this.#view.getFloat32(this.#move(4), true)
  }

  /** Numbers of four bytes that change nothing here. */
  skip(count: number): void {
    this.bytes(count * 4)
  }

  /** Objects begin with the version of the program that wrote them. */
  skipVersion(): void {
    this.skip(1)
  }

  bytes(length: number): Uint8Array {
    if (length > this.left) throw new RangeError('The record is cut short.')
    return new Uint8Array(this.#view.buffer, this.#view.byteOffset + this.#move(length), length)
  }

  /** Each takes at least `size` bytes: a count that the record has no room for is refused before anything is read. */
  list<Item>(count: number, size: number, read: () => Item): Item[] {
    if (count * size > this.left) throw new RangeError('The record is cut short.')
    return Array.from({ length: count }, read)
  }

  numbers(count: number): number[] {
    return this.list(count, 4, () => this.f32())
  }

  text(length: number): string {
    return new TextDecoder('utf-16le').decode(this.bytes(length * 2))
  }

  color(): PaintColor {
    const color = this.u32()
    return {
      color: `#${(color & 0xff_ffff).toString(16).padStart(6, '0')}`,
      opacity: (color >>> 24) / 255,
    }
  }

  matrix(): Matrix {
    return [this.f32(), this.f32(), this.f32(), this.f32(), this.f32(), this.f32()]
  }

  point(): Point {
    return { x: this.f32(), y: this.f32() }
  }

  box(flags = 0): Box {
    const next = () => (flags & isShort ? this.i16() : this.f32())
    const [left, top, width, height] = [next(), next(), next(), next()]
    return { left, top, right: left + width, bottom: top + height }
  }

  boxes(count: number, flags: number): Box[] {
    return this.list(count, flags & isShort ? 8 : 16, () => this.box(flags))
  }

  points(count: number, flags: number): Point[] {
    if (flags & isRelative) {
      let [x, y] = [0, 0]
      return this.list(count, 2, () => {
        x += this.#smallNumber()
        y += this.#smallNumber()
        return { x, y }
      })
    }
    return flags & isShort
      ? this.list(count, 4, () => ({ x: this.i16(), y: this.i16() }))
      : this.list(count, 8, () => this.point())
  }

  /** A signed number of 7 bits, or of 15 where the first bit is set. */
  #smallNumber(): number {
    const first = this.u8()
    return first & 0x80 ? (((first << 8) | this.u8()) << 17) >> 17 : (first << 25) >> 25
  }

  #move(length: number): number {
    const at = this.#at
    this.#at += length
    return at
  }
}
