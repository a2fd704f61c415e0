import { viewOf } from '#common/view-of.ts'

const utf16 = new TextDecoder('utf-16le', { ignoreBOM: true })

/** Numbers and parts of a stream. Reading beyond its end throws: places and lengths in files may lie. */
export class BinaryView {
  readonly bytes: Uint8Array
  readonly #view: DataView

  constructor(bytes: Uint8Array) {
    this.bytes = bytes
    this.#view = viewOf(bytes)
  }

  get length(): number {
    return this.bytes.length
  }

  u8(at: number): number {
    return this.#view.getUint8(at)
  }

  u16(at: number): number {
    return this.#view.getUint16(at, true)
  }

  i16(at: number): number {
    return this.#view.getInt16(at, true)
  }

  u32(at: number): number {
    return this.#view.getUint32(at, true)
  }

  i32(at: number): number {
    return this.#view.getInt32(at, true)
  }

  part(at: number, length: number): BinaryView {
    if (at < 0 || length < 0 || at + length > this.length) {
      throw new RangeError(`The file has no ${length} bytes at ${at}.`)
    }
    return new BinaryView(this.bytes.subarray(at, at + length))
  }

  from(at: number): BinaryView {
    return this.part(at, this.length - at)
  }

  /** As many UTF-16 units; halves of a pair become signs of their own. */
  text(at: number, length: number): string {
    return utf16.decode(this.part(at, length * 2).bytes)
  }
}

/** Stands for a part that a file doesn't have. */
export const nothing = new BinaryView(new Uint8Array())
