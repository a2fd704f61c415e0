import type { PivotCache } from '../cache/pivot-cache.ts'
import type { PivotCacheField } from '../cache/pivot-cache-field.ts'
import type { Statistic } from './aggregate.ts'
import type { AxisNode, AxisTree } from './axis-tree.ts'
import { SlotTable } from './slot-table.ts'

// The places of a statistic's members, one after another
const [count, numberCount, sum, squares, product, max, min, size] = [0, 1, 2, 3, 4, 5, 6, 7]

/**
 * Statistics of the records that are under a node of each axis. Those of the deepest nodes are gathered from
 * the records, all others from them.
 */
export class SliceTotals {
  readonly #slots: SlotTable
  /** by slot */
  readonly #rows: number[] = []
  readonly #cols: number[] = []
  /** By slot, one for each column that is summarised. */
  readonly #statistics: ReadonlyMap<PivotCacheField, StatisticList>

  constructor(
    cache: PivotCache,
    summarised: Iterable<PivotCacheField>,
    rows: AxisTree,
    cols: AxisTree,
    passes: Uint8Array,
  ) {
    this.#slots = new SlotTable(rows.nodes.length, cols.nodes.length)
    const slotOf = new Int32Array(cache.records.count).fill(-1)
    for (let record = 0; record < slotOf.length; record++) {
      if (passes[record]) slotOf[record] = this.#add(rows.leaves[record]!, cols.leaves[record]!)
    }
    const dataFields = cache.getDataFields()
    this.#statistics = new Map(
      [...new Set(summarised)].map(field => {
        const column = cache.records.columns[dataFields.indexOf(field)]
        return [field, new StatisticList(field, column, slotOf, this.#slots.size)]
      }),
    )
    this.#sumUp(this.#rows, this.#cols, rows.nodes)
    this.#sumUp(this.#cols, this.#rows, cols.nodes)
  }

  /** Null for a slice without records */
  get(row: AxisNode, col: AxisNode, field: PivotCacheField): Statistic | null {
    const slot = this.#slots.find(row.id, col.id)
    return slot < 0 ? null : (this.#statistics.get(field)?.read(slot) ?? null)
  }

  has(row: AxisNode, col: AxisNode): boolean {
    return this.#slots.find(row.id, col.id) >= 0
  }

  #add(row: number, col: number): number {
    const slot = this.#slots.add(row, col)
    this.#rows[slot] = row
    this.#cols[slot] = col
    return slot
  }

  /**
   * Adds each slice to that of its parent along one axis. Slices of a level are numbered before those of the
   * level above it, so that each is complete when its turn comes.
   */
  #sumUp(along: readonly number[], across: readonly number[], nodes: readonly AxisNode[]): void {
    const isRows = along === this.#rows
    for (let slot = 0; slot < this.#slots.size; slot++) {
      const parent = nodes[along[slot]!]!.parent
      if (!parent) continue
      const other = across[slot]!
      const target = isRows ? this.#add(parent.id, other) : this.#add(other, parent.id)
      for (const list of this.#statistics.values()) list.merge(slot, target)
    }
  }
}

/** One statistic a slot, all in one array. */
class StatisticList {
  #values: Float64Array
  #count = 0

  constructor(
    { sharedItems }: PivotCacheField,
    column: Uint32Array | undefined,
    slotOf: Int32Array,
    slotCount: number,
  ) {
    this.#values = new Float64Array(Math.max(slotCount, 1) * 2 * size)
    this.#reserve(slotCount)
    // Formulas over fields have no column, and so no values.
    if (!column) return
    const isPresent = Uint8Array.from(sharedItems.items, ({ type }) => Number(type !== 'missing'))
    const numbers = Float64Array.from(sharedItems.items, ({ value }) =>
      typeof value === 'number' ? value : Number.NaN,
    )
    const values = this.#values
    for (let record = 0; record < slotOf.length; record++) {
      const item = column[record]!
      if (slotOf[record]! < 0 || !isPresent[item]) continue
      const at = slotOf[record]! * size
      values[at + count]!++
      const number = numbers[item]!
      if (Number.isNaN(number)) continue
      values[at + numberCount]!++
      values[at + sum]! += number
      values[at + squares]! += number * number
      values[at + product]! *= number
      if (number > values[at + max]!) values[at + max] = number
      if (number < values[at + min]!) values[at + min] = number
    }
  }

  merge(from: number, to: number): void {
    if (to >= this.#count) this.#reserve(to + 1)
    const values = this.#values
    const [source, target] = [from * size, to * size]
    for (const member of [count, numberCount, sum, squares]) {
      values[target + member]! += values[source + member]!
    }
    values[target + product]! *= values[source + product]!
    values[target + max] = Math.max(values[target + max]!, values[source + max]!)
    values[target + min] = Math.min(values[target + min]!, values[source + min]!)
  }

  read(slot: number): Statistic {
    const at = slot * size
    const values = this.#values
    return {
      count: values[at + count]!,
      numberCount: values[at + numberCount]!,
      sum: values[at + sum]!,
      squares: values[at + squares]!,
      product: values[at + product]!,
      max: values[at + max]!,
      min: values[at + min]!,
    }
  }

  #reserve(slotCount: number): void {
    if (slotCount * size > this.#values.length) {
      const values = new Float64Array(slotCount * 2 * size)
      values.set(this.#values)
      this.#values = values
    }
    for (; this.#count < slotCount; this.#count++) {
      const at = this.#count * size
      this.#values[at + product] = 1
      this.#values[at + max] = Number.NEGATIVE_INFINITY
      this.#values[at + min] = Number.POSITIVE_INFINITY
    }
  }
}
