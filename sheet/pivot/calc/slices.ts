import type { PivotLineAxis } from '../shown/shown-axis.ts'
import type { AxisNode, AxisTree } from './axis-tree.ts'
import { SlotTable } from './slot-table.ts'
import { WholeNumbers } from './whole-numbers.ts'

/** How the results of two sets of records become that of both, such as by adding them */
export interface Joining {
  /** The result of no records: joined with another one, it gives that, as 0 does in a sum. */
  readonly neutral: number
  readonly join: (a: number, b: number) => number
}

/**
 * The records that are under a node of each axis, for all pairs of nodes that have some. They are numbered:
 * those of the deepest nodes first, then those that are made of others.
 */
export class Slices {
  readonly #table: SlotTable
  /** For each record the slice of its deepest nodes, −1 for one that the filters leave out */
  readonly #ofRecords: Int32Array
  /** For each slice the one that it is part of, first along the rows and then along the columns; or −1. */
  readonly #parents: readonly WholeNumbers[]

  constructor(rows: AxisTree, cols: AxisTree, passes: Uint8Array) {
    const table = new SlotTable(rows.nodes.length, cols.nodes.length)
    const ofRecords = new Int32Array(passes.length).fill(-1)
    for (let record = 0; record < passes.length; record++) {
      if (passes[record]) ofRecords[record] = table.add(rows.leaves[record]!, cols.leaves[record]!)
    }
    this.#table = table
    this.#ofRecords = ofRecords
    this.#parents = [linkParents(table, rows, 'row'), linkParents(table, cols, 'col')]
  }

  /** −1 for nodes that have no records together */
  find(row: AxisNode, col: AxisNode): number {
    return this.#table.find(row.id, col.id)
  }

  /**
   * Gives for each slice the joined weights of its records. `column` has the value of each record, as its place among the
   * values of the field, and `weights` a number for each of these places.
   */
  gather(
    column: Uint32Array | undefined,
    weights: Float64Array,
    { neutral, join }: Joining,
  ): Float64Array {
    const totals = new Float64Array(this.#table.size).fill(neutral)
    if (!column) return totals
    const ofRecords = this.#ofRecords
    for (let record = 0; record < ofRecords.length; record++) {
      const slice = ofRecords[record]!
      if (slice >= 0) totals[slice] = join(totals[slice]!, weights[column[record]!]!)
    }
    // Slices of a level are numbered before those of the level above: each is complete when its turn comes.
    for (const parents of this.#parents) {
      for (let slice = 0; slice < parents.length; slice++) {
        const parent = parents.at(slice)
        if (parent >= 0) totals[parent] = join(totals[parent]!, totals[slice]!)
      }
    }
    return totals
  }
}

/** Numbers also the parents, and theirs in turn. */
function linkParents(table: SlotTable, { nodes }: AxisTree, axis: PivotLineAxis): WholeNumbers {
  const parents = new WholeNumbers()
  for (let slice = 0; slice < table.size; slice++) {
    const row = table.firsts.at(slice)
    const col = table.seconds.at(slice)
    const { parent } = nodes[axis === 'row' ? row : col]!
    if (!parent) parents.push(-1)
    else parents.push(axis === 'row' ? table.add(parent.id, col) : table.add(row, parent.id))
  }
  return parents
}
