import type { PivotCacheField } from '../cache/pivot-cache-field.ts'
import type { PivotLineJson } from '../pivot-json.ts'
import { PivotCellDescriber } from '../shown/describe-pivot-cells.ts'
import type { DataField } from '../table/field-layout.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { listRecordFilters } from '../table/record-filters.ts'
import { aggregate } from './aggregate.ts'
import { AxisLines } from './axis-lines.ts'
import { type AxisNode, type AxisTree, buildAxisTree, createNode, noId } from './axis-tree.ts'
import { showPivotTable } from './show-pivot-table.ts'
import { SliceTotals } from './slice-totals.ts'

export type LineAxis = 'row' | 'col'

/** One calculation of a table as it is: which records count, how they group, and what they come to. */
export class PivotCalculation {
  readonly table: PivotTable
  readonly #passes: Uint8Array
  readonly #trees: Readonly<Record<LineAxis, AxisTree>>
  readonly #lines: Readonly<Record<LineAxis, AxisLines>>
  readonly #baseFields: ReadonlyMap<DataField, PivotCacheField>
  /** Made when the first value is asked for. */
  #totals: SliceTotals | undefined

  constructor(table: PivotTable) {
    this.table = table
    const { cache } = table
    this.#passes = filterRecords(table)
    this.#trees = {
      row: buildAxisTree(cache, table.getAxisPivotFields('row'), this.#passes),
      col: buildAxisTree(cache, table.getAxisPivotFields('col'), this.#passes),
    }
    this.#baseFields = new Map(
      table.dataFields.map(field => [field, cache.getBaseField(field.fieldId)]),
    )
    this.#lines = { row: this.#createLines('row'), col: this.#createLines('col') }
  }

  /** Gives the table the lines that its records make. */
  updateLines(): void {
    this.table.rowItems = this.#lines.row.list(this.getRoot('row'))
    this.table.colItems = this.#lines.col.list(this.getRoot('col'))
  }

  /** What its cells are. The lines must be up to date. */
  describe(): PivotCellDescriber {
    return new PivotCellDescriber(showPivotTable(this.table))
  }

  getRoot(axis: LineAxis): AxisNode {
    return this.#trees[axis].nodes[0]!
  }

  /** Items that no record has together give a node without records. */
  findNode(axis: LineAxis, { items }: PivotLineJson): AxisNode {
    const valuesLevel = this.table.getAxisPivotFields(axis, true).indexOf(this.table.valuesField)
    let node = this.getRoot(axis)
    for (const [level, item] of items.entries()) {
      if (item === null || level === valuesLevel) continue
      node = node.children.get(item) ?? createNode(noId, node, item)
    }
    return node
  }

  hasTotals(row: PivotLineJson): boolean {
    return this.#lines.row.hasTotals(row)
  }

  hasRecords(row: AxisNode, col: AxisNode): boolean {
    return this.#getTotals().has(row, col)
  }

  measure(row: AxisNode, col: AxisNode, field: DataField): number | string {
    const statistic = this.#getTotals().get(row, col, this.#baseFields.get(field)!)
    return aggregate(statistic, field.aggregation)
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

  #createLines(axis: LineAxis): AxisLines {
    return new AxisLines(this.table, axis, (node, dataFieldId) => {
      const field = this.table.getDataField(dataFieldId)!
      return axis === 'row'
        ? this.measure(node, this.getRoot('col'), field)
        : this.measure(this.getRoot('row'), node, field)
    })
  }

  #getTotals(): SliceTotals {
    const { row, col } = this.#trees
    const fields = this.#baseFields.values()
    this.#totals ??= new SliceTotals(this.table.cache, fields, row, col, this.#passes)
    return this.#totals
  }
}

/** 1 for each record that every filter lets through */
function filterRecords(table: PivotTable): Uint8Array {
  const { count, columns } = table.cache.records
  const passes = new Uint8Array(count).fill(1)
  for (const { column, passing } of listRecordFilters(table)) {
    const values = columns[column]!
    for (let record = 0; record < count; record++) {
      if (!passing.has(values[record]!)) passes[record] = 0
    }
  }
  return passes
}

function isBelow(node: AxisNode, ancestor: AxisNode): boolean {
  let one: AxisNode | null = node
  while (one && one.id > ancestor.id) one = one.parent
  return one === ancestor
}
