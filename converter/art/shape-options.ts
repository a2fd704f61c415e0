import type { BinaryView } from '../container/binary-view.ts'
import { fixedUnit } from '../drawing/vml/read-vml-values.ts'
import { listHeadSize, shortPairs } from './number-list.ts'
import { option } from './option-numbers.ts'
import { type ArtRecord, recordType } from './records.ts'

const optionRecords: ReadonlySet<number> = new Set([
  recordType.options,
  recordType.moreOptions,
  recordType.evenMoreOptions,
])

/** Bytes of an option: two for its number with flags, four for its value */
const optionSize = 6
const idMask = 0x3fff
/** The value is the length of data that stand behind all options. */
const hasDataFlag = 0x8000

export class ShapeOptions {
  readonly #values: ReadonlyMap<number, number>
  readonly #data: ReadonlyMap<number, BinaryView>

  constructor(values: ReadonlyMap<number, number>, data: ReadonlyMap<number, BinaryView>) {
    this.#values = values
    this.#data = data
  }

  number(id: number): number | undefined {
    return this.#values.get(id)
  }

  /** Of a number that isn't whole: an angle, a share or a size. */
  fraction(id: number): number | undefined {
    const value = this.#values.get(id)
    return value === undefined ? undefined : value / fixedUnit
  }

  /** Several flags share one number, whose upper half says which of them count. */
  flag(id: number, bit: number): boolean | undefined {
    const flags = this.#values.get(id) ?? 0
    return flags & (bit << 16) ? (flags & bit) !== 0 : undefined
  }

  data(id: number): BinaryView | undefined {
    return this.#data.get(id)
  }

  /** These options, and those `below` for what these leave open. */
  over(below: ShapeOptions): ShapeOptions {
    const values = new Map(below.#values)
    const data = new Map(below.#data)
    for (const [id, value] of this.#values) {
      values.set(id, isFlags(id) ? joinFlags(values.get(id) ?? 0, value) : value)
      data.delete(id)
    }
    for (const [id, content] of this.#data) data.set(id, content)
    return new ShapeOptions(values, data)
  }

  text(id: number): string | undefined {
    const data = this.#data.get(id)
    return data?.text(0, data.length >> 1).split('\0')[0]
  }
}

/** A record has as many options as its instance says, each a number, and then the data that didn't fit into numbers. */
export function readOptions(records: readonly ArtRecord[]): ShapeOptions {
  const values = new Map<number, number>()
  const data = new Map<number, BinaryView>()
  for (const { type, instance, content } of records) {
    if (!optionRecords.has(type)) continue
    let dataAt = instance * optionSize
    for (
      let at = 0;
      at < instance * optionSize && at + optionSize <= content.length;
      at += optionSize
    ) {
      const code = content.u16(at)
      const id = code & idMask
      const value = content.i32(at + 2)
      values.set(id, isFlags(id) ? joinFlags(values.get(id) ?? 0, value) : value)
      if (!(code & hasDataFlag)) continue
      const length = lengthOf(id, content, dataAt, content.u32(at + 2))
      if (dataAt + length > content.length) break
      data.set(id, content.part(dataAt, length))
      dataAt += length
    }
  }
  return new ShapeOptions(values, data)
}

/** Options that are lists */
const lists: ReadonlySet<number> = new Set([
  option.pathPoints,
  option.pathParts,
  option.pathGuides,
  option.fillColors,
  // Of places for connectors, handles, text areas, dashes and the outline that text flows around
  ...[337, 338, 341, 343, 463, 899],
])

/** The length of a list is told with its head or without. */
function lengthOf(id: number, content: BinaryView, at: number, told: number): number {
  if (!lists.has(id) || at + listHeadSize > content.length) return told
  const size = content.u16(at + 4)
  const entries = content.u16(at) * (size >= shortPairs ? 4 : size)
  return entries === told ? told + listHeadSize : told
}

/** The last option of each kind is all flags of that kind. */
function isFlags(id: number): boolean {
  return (id & 0x3f) === 0x3f
}

/** The upper half says which flags count. */
function joinFlags(below: number, above: number): number {
  const counted = above >>> 16
  return (below & ~counted) | above
}
