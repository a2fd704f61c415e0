import { viewOf } from '#common/view-of.ts'

/** Sector numbers from here on are marks, such as a chain's end. */
const firstMark = 0xffff_fffa

/** Which sector follows each, by number. */
export type SectorTable = Uint32Array

/** The sectors of a file that is a file system. All but the header lies in them. */
export class CompoundSectors {
  readonly #bytes: Uint8Array
  readonly #view: DataView
  /** bytes of a sector */
  readonly #size: number

  constructor(bytes: Uint8Array, size: number) {
    this.#bytes = bytes
    this.#view = viewOf(bytes)
    this.#size = size
  }

  /** Those that a table lies in: `first` are named in the header, more of them in a chain of lists. */
  listOfTable(first: readonly number[], firstList: number): number[] {
    const sectors = [...first]
    const listLength = this.#size / 4 - 1
    const maximalCount = sectors.length + this.#bytes.length / this.#size
    let list = firstList
    while (list < firstMark && sectors.length <= maximalCount) {
      const numbers = this.numbersOf([list])
      sectors.push(...numbers.subarray(0, listLength))
      list = numbers[listLength]!
    }
    return sectors.filter(sector => sector < firstMark)
  }

  /** Of a damaged chain, what can be followed. One without an end would hold more sectors than there are. */
  chain(
    table: SectorTable,
    start: number,
    mostSectors = this.#bytes.length / this.#size,
  ): number[] {
    const sectors: number[] = []
    for (let sector = start; sector < firstMark; sector = table[sector] ?? firstMark) {
      if (sectors.length > mostSectors) break
      sectors.push(sector)
    }
    return sectors
  }

  /**
   * The sectors of a stream of so many bytes. Where the table is damaged, it goes on with the next sector, as most streams
   * lie in one piece.
   */
  chainOfStream(table: SectorTable, start: number, size: number): number[] {
    const sectorCount = Math.ceil(this.#bytes.length / this.#size)
    const count = Math.min(Math.ceil(size / this.#size), sectorCount)
    const sectors: number[] = []
    for (let sector = start; sector < firstMark && sectors.length < count; ) {
      sectors.push(sector)
      const next = table[sector] ?? firstMark
      const isLost = (next >= sectorCount && next < firstMark) || isWipedOut(table, sector)
      sector = isLost ? sector + 1 : next
    }
    return sectors
  }

  /** The numbers that stand in these sectors. Those that are cut off lead nowhere. */
  numbersOf(sectors: readonly number[]): Uint32Array {
    const count = this.#size / 4
    const numbers = new Uint32Array(sectors.length * count).fill(firstMark)
    for (const [index, sector] of sectors.entries()) {
      const start = this.#startOf(sector)
      const end = Math.min(start + this.#size, this.#bytes.length - 3)
      for (let at = start, number = index * count; at < end; at += 4) {
        numbers[number++] = this.#view.getUint32(at, true)
      }
    }
    return numbers
  }

  /** Most streams lie in one piece, which is no copy then: nobody may write into it. */
  join(sectors: readonly number[]): Uint8Array {
    const size = this.#size
    const [first = 0] = sectors
    if (sectors.every((sector, at) => sector === first + at)) {
      const start = this.#startOf(first)
      return this.#bytes.subarray(start, start + sectors.length * size)
    }
    const joined = new Uint8Array(sectors.length * size)
    // What is cut off leaves a gap, so that all behind it keeps its place.
    let end = 0
    for (const [index, sector] of sectors.entries()) {
      const part = this.#bytes.subarray(this.#startOf(sector), this.#startOf(sector + 1))
      joined.set(part, index * size)
      if (part.length > 0) end = index * size + part.length
    }
    return joined.subarray(0, end)
  }

  /** The header takes the room of one sector, before that with number 0. */
  #startOf(sector: number): number {
    return (sector + 1) * this.#size
  }
}

/** No two sectors are followed by the same one, so zeros in a row are none. */
const isWipedOut = (table: SectorTable, sector: number): boolean =>
  table[sector] === 0 && (table[sector - 1] === 0 || table[sector + 1] === 0)
