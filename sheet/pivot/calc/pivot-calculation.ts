import { otherAxis } from '../../range/coord.ts'
import type { PivotLineJson } from '../pivot-json.ts'
import { PivotCellLayout } from '../shown/pivot-cell-layout.ts'
import type { PivotLineAxis } from '../shown/shown-axis.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { getFilterInfos } from '../table/record-filters.ts'
import { createAggregator } from './aggregate.ts'
import { AxisLines } from './axis-lines.ts'
import { type AxisNode, type AxisTree, buildAxisTree, createNode, noId } from './axis-tree.ts'
import { ColumnTotals } from './column-totals.ts'
import { showPivotTable } from './show-pivot-table.ts'
import { Slices } from './slices.ts'

/** What some values come to under two nodes; null where these have no records together. */
export type Measure = (row: AxisNode, col: AxisNode) => number | string | null

/** One calculation of a table as it is: which records count, how they group, and what they come to. */
export class PivotCalculation {
  readonly table: PivotTable
  /** 1 for each record that every filter lets through */
  readonly #passes: Uint8Array
  readonly #trees: Readonly<Record<PivotLineAxis, AxisTree>>
  readonly #lines: Readonly<Record<PivotLineAxis, AxisLines>>
  /** The level of the values field on each axis, −1 where it doesn't stand there */
  readonly #valuesLevels: Readonly<Record<PivotLineAxis, number>>
  /** Made anew when the lines change. */
  #layout: PivotCellLayout | undefined
  /** Made when the first value is asked for. */
  #slices: Slices | undefined
  /** By the id of the field that is summarised */
  readonly #totals = new Map<string, ColumnTotals>()

  constructor(table: PivotTable) {
    this.table = table
    const { cache } = table
    this.#passes = filterRecords(table)
    this.#trees = {
      row: buildAxisTree(cache, table.getAxisPivotFields('row'), this.#passes),
      col: buildAxisTree(cache, table.getAxisPivotFields('col'), this.#passes),
    }
    this.#valuesLevels = {
      row: table.getAxisPivotFields('row', true).indexOf(table.valuesField),
      col: table.getAxisPivotFields('col', true).indexOf(table.valuesField),
    }
    this.#lines = { row: this.#createLines('row'), col: this.#createLines('col') }
  }

  /** Gives the table the lines that its records make. */
  updateLines(): void {
    this.table.rowItems = this.#lines.row.list(this.getRoot('row'))
    this.table.colItems = this.#lines.col.list(this.getRoot('col'))
    this.#layout = undefined
  }

  /** Where its labels and values stand. The lines must be up to date. */
  layOut(): PivotCellLayout {
    this.#layout ??= new PivotCellLayout(showPivotTable(this.table))
    return this.#layout
  }

  getRoot(axis: PivotLineAxis): AxisNode {
    return this.#trees[axis].nodes[0]!
  }

  /** Items that no record has together give a node without records. */
  findNode(axis: PivotLineAxis, { items }: PivotLineJson): AxisNode {
    const valuesLevel = this.#valuesLevels[axis]
    let node = this.getRoot(axis)
    for (const [level, item] of items.entries()) {
      if (item === null || level === valuesLevel) continue
      node = node.children?.get(item) ?? createNode(noId, node, item)
    }
    return node
  }

  /** See `AxisLines.findTotal` */
  findTotal(row: PivotLineJson): string | null {
    return this.#lines.row.findTotal(row)
  }

  createMeasure(fieldId: string, aggregation: string): Measure {
    const slices = this.#getSlices()
    const aggregate = createAggregator(this.#getTotals(fieldId), aggregation)
    return (row, col) => {
      const slice = slices.find(row, col)
      return slice < 0 ? null : aggregate(slice)
    }
  }

  /** The places of the records that are under both nodes */
  listRecords(row: AxisNode, col: AxisNode): number[] {
    const records: number[] = []
    const { row: rows, col: cols } = this.#trees
    for (const [record, passes] of this.#passes.entries()) {
      if (
        passes &&
        isBelow(rows.nodes[rows.leaves[record]!]!, row) &&
        isBelow(cols.nodes[cols.leaves[record]!]!, col)
      ) {
        records.push(record)
      }
    }
    return records
  }

  #createLines(axis: PivotLineAxis): AxisLines {
    return new AxisLines(this.table, axis, ({ fieldId, aggregation }) => {
      const measure = this.createMeasure(fieldId, aggregation)
      const all = this.getRoot(otherAxis(axis))
      return node => (axis === 'row' ? measure(node, all) : measure(all, node)) ?? 0
    })
  }

  #getSlices(): Slices {
    this.#slices ??= new Slices(this.#trees.row, this.#trees.col, this.#passes)
    return this.#slices
  }

  #getTotals(fieldId: string): ColumnTotals {
    const known = this.#totals.get(fieldId)
    if (known) return known
    const { cache } = this.table
    // Groups have the values of their column.
    const base = cache.getBaseField(fieldId)
    const column = cache.records.columns[cache.getDataFields().indexOf(base)]
    const totals = new ColumnTotals(this.#getSlices(), base.sharedItems.items, column)
    this.#totals.set(fieldId, totals)
    return totals
  }
}

function filterRecords(table: PivotTable): Uint8Array {
  const { count, columns } = table.cache.records
  const passes = new Uint8Array(count).fill(1)
  for (const [column, passing] of getFilterInfos(table)) {
    const values = columns[column]!
    for (let record = 0; record < count; record++) {
      if (!passing.has(values[record]!)) passes[record] = 0
    }
  }
  return passes
}

/** Each node has a higher number than the one above it. */
function isBelow(node: AxisNode, ancestor: AxisNode): boolean {
  let one: AxisNode | null = node
  while (one && one.id > ancestor.id) one = one.parent
  return one === ancestor
}
