import type { BinaryView } from '../../container/binary-view.ts'

/** Reads numbers one after the other. */
export class Cursor {
  readonly view: BinaryView
  at = 0

  constructor(view: BinaryView) {
    this.view = view
  }

  get isAtEnd(): boolean {
    return this.at >= this.view.length
  }

  skip(bytes: number): void {
    this.at += bytes
  }

  u16(): number {
    this.at += 2
    return this.view.u16(this.at - 2)
  }

  i16(): number {
    this.at += 2
    return this.view.i16(this.at - 2)
  }

  u32(): number {
    this.at += 4
    return this.view.u32(this.at - 4)
  }
}
