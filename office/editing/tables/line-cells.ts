import { isList } from '#common/is-list.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { emptyArray } from '#office/model/values/empty.ts'

/** A cell for a new row, by its column, or for a new column, by its row. */
export interface IndexedCell {
  readonly index: number
  readonly node: Node
}

/** The cells given for each new row or column; the others are made empty. */
export type LineCells = readonly (readonly IndexedCell[])[]

/** A merged cell that came to an end when lines were removed, and how many of those it covered. */
export interface CutCell {
  readonly row: number
  readonly column: number
  readonly covered: number
}

/** The cells of one new row or column: copies of those given, at their indexes, and empty ones elsewhere. */
export function createCells(schema: Schema, given: readonly IndexedCell[], count: number): Node[] {
  const byIndex = new Map(given.map(({ index, node }) => [index, node]))
  return Array.from({ length: count }, (_, index) => createCell(schema, byIndex.get(index)))
}

function createCell(schema: Schema, given: Node | undefined): Node {
  return given?.deepCopy({ target: 'replace' }) ?? schema.nodeType('table_cell').createFilled()
}

export function copyCells(cells: Iterable<[index: number, cell: Node]>): IndexedCell[] {
  return Array.from(cells, ([index, cell]) => ({
    index,
    node: cell.deepCopy({ target: 'replace' }),
  }))
}

export function cellsToJson(cells: LineCells, options?: JsonConversionOptions) {
  return cells.map(line => line.map(({ index, node }) => ({ index, node: node.toJSON(options) })))
}

interface IndexedCellJson {
  readonly index: number
  readonly node: NodeJson
}

export function cellsFromJson(schema: Schema, json: unknown): LineCells {
  const lines = (json ?? emptyArray) as readonly (readonly IndexedCellJson[] | null)[]
  return lines.map(line =>
    (line ?? []).map(({ index, node }) => ({ index, node: schema.nodeFromJSON(node) })),
  )
}

export function cutCellsFromJson(json: unknown): readonly CutCell[] | undefined {
  return isList(json) ? (json as readonly CutCell[]) : undefined
}

/** The list, filled up with `empty` where the other one is longer. */
export function pad<T>(list: readonly T[], other: readonly unknown[], empty: T): readonly T[] {
  const missing = other.length - list.length
  return missing > 0 ? [...list, ...Array<T>(missing).fill(empty)] : list
}
