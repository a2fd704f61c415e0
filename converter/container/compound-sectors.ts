import { maxBy } from 'es-toolkit'
import { viewOf } from '#common/view-of.ts'

/** Sector numbers from here on are marks, such as a chain's end. This one stands where a table is cut off. */
export const firstMark = 0xffff_fffa
/** stands for the sectors that the table itself lies in */
const tableMark = 0xffff_fffd
const endMark = 0xffff_fffe
export const freeMark = 0xffff_ffff

/** Which sector follows each, by number. */
export type SectorTable = Uint32Array

/** The sectors of a file that is a file system. All but the header lies in them. */
export class CompoundSectors {
  /** How many there are. The last one may be cut off. */
  readonly count: number
  /** bytes of a sector */
  readonly size: number
  readonly #bytes: Uint8Array
  readonly #view: DataView

  constructor(bytes: Uint8Array, size: number) {
    this.#bytes = bytes
    this.#view = viewOf(bytes)
    this.size = size
    this.count = Math.max(0, Math.ceil(bytes.length / size) - 1)
  }

  /** `first` are the sectors of the table that the header names. A chain of lists has more of them. */
  readTable(first: readonly number[], firstList: number): SectorTable {
    const sectors = [...first]
    const listLength = this.size / 4 - 1
    let list = firstList
    while (list < firstMark && sectors.length <= first.length + this.count) {
      const numbers = this.numbersOf([list])
      sectors.push(...numbers.subarray(0, listLength))
      list = numbers[listLength]!
    }
    const listed = sectors.filter(sector => sector < firstMark)
    const table = this.numbersOf(listed)
    const isWhole =
      table.length >= this.count && listed.every(sector => table[sector] === tableMark)
    if (isWhole) return table
    return this.#mendTable(listed)
  }

  /** The numbers that stand in these sectors. Those that are cut off lead nowhere. */
  numbersOf(sectors: readonly number[]): Uint32Array {
    const count = this.size / 4
    const numbers = new Uint32Array(sectors.length * count).fill(firstMark)
    for (const [index, sector] of sectors.entries()) {
      const start = this.#startOf(sector)
      const end = Math.min(start + this.size, this.#bytes.length - 3)
      for (let at = start, number = index * count; at < end; at += 4) {
        numbers[number++] = this.#view.getUint32(at, true)
      }
    }
    return numbers
  }

  findAll(isWanted: (sector: Uint8Array) => boolean): number[] {
    const sectors = Array.from({ length: this.count }, (_, sector) => sector)
    return sectors.filter(sector => isWanted(this.join([sector])))
  }

  /** Most streams lie in one piece, which is no copy then: nobody may write into it. */
  join(sectors: readonly number[]): Uint8Array {
    const size = this.size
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

  /**
   * A table marks the sectors that it lies in itself, which tells its parts where their list is damaged. Most of the sectors
   * that a part tells of are followed by the next one, which tells its place.
   */
  #mendTable(listed: readonly number[]): SectorTable {
    const length = this.size / 4
    const places = new Map<number, number>()
    for (let sector = 0; sector < this.count; sector++) {
      const place = this.#placeInTable(sector)
      if (place !== undefined) places.set(sector, place)
    }
    const marksOf = (sectors: Iterable<number>) => {
      const marked = new Set<number>()
      for (const sector of sectors) {
        for (const [index, next] of this.numbersOf([sector]).entries()) {
          if (next === tableMark) marked.add(places.get(sector)! * length + index)
        }
      }
      return marked
    }
    const isRight = (sector: number, place: number) => places.get(sector) === place
    const marked = marksOf(places.keys())
    const markedByRight = marksOf(listed.filter(isRight))
    const partCount = Math.ceil(this.count / length)
    const parts = Array.from({ length: partCount }, (_, place) => listed[place] ?? this.count)
    // A part that is listed rightly may be overwritten.
    const isKnown = parts.map(
      (sector, place) =>
        isRight(sector, place) || (!places.has(sector) && markedByRight.has(sector)),
    )
    for (const [sector, place] of places) {
      // A sector that is free may have an older part.
      if (marked.has(sector) && !isKnown[place]) parts[place] = sector
    }
    const table = this.numbersOf(parts)
    for (const sector of parts) if (sector < this.count) table[sector] = tableMark
    return table
  }

  /** Undefined for a sector that holds anything else than a part of the table. */
  #placeInTable(sector: number): number | undefined {
    const start = this.#startOf(sector)
    const end = start + this.size
    if (end > this.#bytes.length) return undefined
    const votes = new Map<number, number>()
    for (let at = start; at < end; at += 4) {
      const next = this.#view.getUint32(at, true)
      if (next >= firstMark) continue
      if (next >= this.count) return undefined
      const place = (next - (at - start) / 4 - 1) / (this.size / 4)
      if (place >= 0 && Number.isInteger(place)) votes.set(place, (votes.get(place) ?? 0) + 1)
    }
    return maxBy([...votes], ([, count]) => count)?.[0]
  }

  /** The header takes the room of one sector, before that with number 0. */
  #startOf(sector: number): number {
    return (sector + 1) * this.size
  }
}

/**
 * Tells by number of which sectors the table doesn't say what follows, as it is damaged there. Undefined for a sound table.
 * `starts` are sectors that streams begin with. `count` is how many there are, unless the table is cut off.
 */
export function findLostLinks(
  table: SectorTable,
  starts: readonly number[] = [],
  count = table.length,
): Uint8Array | undefined {
  const lost = new Uint8Array(table.length)
  /** how many links lead to each sector, up to 2 */
  const useCounts = new Uint8Array(table.length)
  const countUse = (sector: number) => {
    if (sector < table.length && useCounts[sector]! < 2) useCounts[sector]!++
  }
  for (const start of starts) countUse(start)
  for (const next of table) countUse(next)
  // Sectors that are in use aren't free: where they are marked so, the table was overwritten from there on.
  const markOverwritten = (used: number) => {
    if (table[used] !== freeMark) return
    // The table's own sectors lie among the others, and are known without it.
    const isSkipped = (at: number) => table[at] === tableMark
    for (let at = used; isSkipped(at) || (table[at] === freeMark && !lost[at]); at++) {
      if (!isSkipped(at)) lost[at] = 1
    }
  }
  for (const start of starts) markOverwritten(start)
  const leavesOutNext = (sector: number) =>
    useCounts[sector + 1] === 0 && (table[sector + 1]! < firstMark || table[sector + 1] === endMark)
  for (let sector = 0; sector < table.length; sector++) {
    const next = table[sector]!
    if (next >= Math.max(count, table.length)) {
      // Of a file that is cut off, the table still names the sectors behind its end.
      if (next <= firstMark) lost[sector] = 1
    } else if (next === 0 && isWipedOut(table, sector)) {
      lost[sector] = 1
    } else if (useCounts[next]! > 1 || table[next] === freeMark) {
      // Of two links to a sector, that one is wrong which leaves out a sector that no other leads to.
      if (next !== sector + 1 && leavesOutNext(sector)) lost[sector] = 1
    }
    if (lost[sector] || next === sector + 1) markOverwritten(sector + 1)
  }
  return lost.includes(1) ? lost : undefined
}

/**
 * Most streams lie in one piece: a sector that has lost its link is followed by the next one, unless that is in `others` or
 * belongs elsewhere by the rest of the table. `count` is that of all sectors.
 */
export function mendLinks(
  table: SectorTable,
  lost: Uint8Array,
  count: number,
  others: readonly number[],
): SectorTable {
  const isTaken = new Uint8Array(count)
  for (const sector of others) isTaken[sector] = 1
  for (const [sector, next] of table.entries()) {
    if (lost[sector]) continue
    if (next < firstMark) isTaken[next] = 1
    else if (next !== endMark) isTaken[sector] = 1
  }
  const mended = table.slice()
  let open = endMark
  for (let sector = Math.min(count, table.length) - 1; sector >= 0; sector--) {
    if (lost[sector]) mended[sector] = open
    if (!isTaken[sector]) open = sector
  }
  return mended
}

/** Of a damaged chain, what can be followed. One without an end would hold more sectors than `most`, which there are. */
export function followChain(table: SectorTable, start: number, most: number): number[] {
  const sectors: number[] = []
  for (let sector = start; sector < firstMark; sector = table[sector] ?? firstMark) {
    if (sectors.length >= most) break
    sectors.push(sector)
  }
  return sectors
}

/** All chains that lead to an end, or to another one. */
export function listChains(table: SectorTable, count: number): number[][] {
  const isFollowed = new Uint8Array(count)
  // Behind the sectors that there are, a damaged table may name any.
  for (const next of table.subarray(0, count)) if (next < count) isFollowed[next] = 1
  const isListed = new Uint8Array(count)
  const chains: number[][] = []
  for (let start = 0; start < Math.min(count, table.length); start++) {
    if (isFollowed[start] || (table[start]! >= firstMark && table[start] !== endMark)) continue
    const chain: number[] = []
    for (let sector = start; sector < count && !isListed[sector]; sector = table[sector]!) {
      isListed[sector] = 1
      chain.push(sector)
    }
    chains.push(chain)
  }
  return chains
}

/** No two sectors are followed by the same one, so zeros in a row are none. */
const isWipedOut = (table: SectorTable, sector: number): boolean =>
  table[sector - 1] === 0 || table[sector + 1] === 0
