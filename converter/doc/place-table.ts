import type { BinaryView } from '../container/binary-view.ts'

/**
 * How old Word files say what stands where: places in the text or in the file, in rising order, and a
 * record for what lies between each and the next one.
 */
export class PlaceTable {
  readonly #view: BinaryView
  readonly #recordSize: number
  /** of records; there is one place more */
  readonly count: number

  constructor(view: BinaryView, recordSize: number) {
    this.#view = view
    this.#recordSize = recordSize
    this.count = Math.max(0, Math.floor((view.length - 4) / (4 + recordSize)))
  }

  place(index: number): number {
    return this.#view.u32(index * 4)
  }

  record(index: number): BinaryView {
    return this.#view.part((this.count + 1) * 4 + index * this.#recordSize, this.#recordSize)
  }
}
