// Registers the steps of older documents.
import './legacy-line-steps.ts'
// Registers how changes of tables are suggested.
import './table-suggestion-handler.ts'
import { isList } from '#common/is-list.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { mixinClassMembers } from '#office/model/mixins/mixin.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TableNode } from '#office/model/tables/table-node.ts'
import { isRecord } from '#office/model/values/records.ts'
import { columnsOf, defaultColumnWidth } from '#office/schema/tables/columns.ts'
import type { StepOptions } from '../transforms/step-options.ts'
import { Transform } from '../transforms/transform.ts'
import { TransformError } from '../transforms/transform-error.ts'
import type { CellEntry, CellNode } from './cell-action-step.ts'
import {
  type CellAttrs,
  DeleteTableCellsStep,
  InsertTableCellsStep,
  SetTableCellAttrsStep,
} from './cell-steps.ts'
import { checkCell, checkRange, requireCell } from './check-cells.ts'
import { InsertTableColStep, RemoveTableColStep } from './column-steps.ts'
import { type CellReplacement, ReplaceTableCellsStep } from './replace-cells-step.ts'
import { InsertTableRowStep, RemoveTableRowStep } from './row-steps.ts'
import { TableStep, tableAt } from './table-step.ts'

/** The rows or columns that new ones are to be like: one new one for each. `to` isn't included. */
export type TableReference =
  number | readonly number[] | { readonly from?: number | null; readonly to?: number | null }

/** Each `pos` is that of a table. */
interface TableOperations {
  insertTableRow(pos: number, index: number, reference: TableReference): this
  removeTableRow(pos: number, index: number, count: number): this
  /** The table keeps its width. */
  insertTableCol(pos: number, index: number, reference: TableReference): this
  /** The other columns keep their widths, so the table gets narrower. */
  removeTableCol(pos: number, index: number, count: number): this
  setTableCellAttrs(pos: number, cells: readonly CellAttrs[]): this
  insertTableCells(pos: number, cells: readonly CellNode[], options?: StepOptions): this
  deleteTableCells(pos: number, cells: readonly CellEntry[], options?: StepOptions): this
  replaceTableCells(pos: number, cells: readonly CellReplacement[]): this
}

declare module '../transforms/installed-operations.ts' {
  interface InstalledOperations extends TableOperations {}
}

mixinClassMembers<Transform, TableOperations>(Transform, {
  insertTableRow(pos, index, reference) {
    const table = requireTable(this, pos)
    const rows = normalizeTableRange(reference, table, true).map(row => table.maybeChild(row))
    const attrs = rows.map(row => row?.type.settableAttrValues(row.attrs) ?? null)
    const cells = rows.map(row =>
      (row?.getContent() ?? []).map((cell, column) => ({
        index: column,
        node: createLike(cell, { rowspan: 1 }),
      })),
    )
    return this.step(new InsertTableRowStep(pos, index, attrs, cells))
  },
  removeTableRow(pos, index, count) {
    requireTable(this, pos)
    return this.step(new RemoveTableRowStep(pos, index, count))
  },
  insertTableCol(pos, index, reference) {
    const table = requireTable(this, pos)
    const columns = normalizeTableRange(reference, table, false)
    const colgroup = columns.map(column => ({
      width: table.getColWidth(column) || defaultColumnWidth,
    }))
    const cells = columns.map(column =>
      table.getContent().flatMap((row, r) => {
        const cell = row.maybeChild(column)
        return cell ? [{ index: r, node: createLike(cell, { colspan: 1 }) }] : []
      }),
    )
    const added = colgroup.reduce((sum, { width }) => sum + width, 0)
    const ratio = ratioAfter(table, added)
    return this.step(new InsertTableColStep(pos, index, ratio, colgroup, cells))
  },
  removeTableCol(pos, index, count) {
    requireTable(this, pos)
    return this.step(new RemoveTableColStep(pos, index, 1, count))
  },
  setTableCellAttrs(pos, cells) {
    const table = requireTable(this, pos)
    const sorted = [...cells].sort((a, b) => a.pos - b.pos)
    for (const [i, entry] of sorted.entries()) {
      const { type } = requireCell(checkCell(this, pos, table, entry), entry.pos)
      const { attrs } = entry
      if (!isRecord(attrs) || !AttrSpec.checkAttrs(type.attrs, attrs)) {
        throw new TransformError(`Invalid attrs for cell. ${JSON.stringify(attrs)}`)
      }
      if (entry.pos === sorted[i - 1]?.pos) {
        throw new TransformError(`Repeatedly set table cell attrs at ${entry.pos}.`)
      }
    }
    return this.step(SetTableCellAttrsStep.create(pos, cells))
  },
  insertTableCells(pos, cells, options) {
    const table = requireTable(this, pos)
    for (const entry of cells) {
      checkCell(this, pos, table, entry)
      if (!entry.node) throw new TransformError('node is required when inserting table cells.')
    }
    return this.step(InsertTableCellsStep.create(pos, cells), options)
  },
  // Here and below, a place that comes again only later in the list isn't refused: the step leaves it out.
  deleteTableCells(pos, cells, options) {
    const table = requireTable(this, pos)
    for (const [i, entry] of cells.entries()) {
      const cell = checkCell(this, pos, table, entry)
      if (entry.pos === cells[i - 1]?.pos) {
        throw new TransformError(`Repeatedly deleting table cell at ${entry.pos}.`)
      }
      requireCell(cell, entry.pos)
      if ('node' in entry && entry.node) {
        throw new TransformError('node is not required when deleting table cells.')
      }
    }
    return this.step(DeleteTableCellsStep.create(pos, cells), options)
  },
  replaceTableCells(pos, cells) {
    const table = requireTable(this, pos)
    for (const [i, entry] of cells.entries()) {
      const cell = checkCell(this, pos, table, entry)
      if (entry.pos === cells[i - 1]?.pos) {
        throw new TransformError(`Repeatedly replacing table cell at ${entry.pos}.`)
      }
      checkRange(entry, requireCell(cell, entry.pos))
    }
    return this.step(ReplaceTableCellsStep.create(pos, cells))
  },
})

function requireTable({ doc }: Transform, pos: number): TableNode {
  return tableAt(TableStep.resolvePos(doc, pos, true))
}

export function normalizeTableRange(
  reference: TableReference,
  table: TableNode,
  isRow: boolean,
): readonly number[] {
  const indexes = listIndexes(reference, isRow ? table.getRowCount() : table.getColCount())
  if (!indexes) throw new RangeError(`Given reference range ${reference} is invalid.`)
  if (indexes.length === 0) throw new RangeError('Given reference range is empty.')
  return indexes
}

function listIndexes(reference: TableReference, count: number): readonly number[] | null {
  if (typeof reference === 'number') return [reference]
  if (isList(reference)) return reference
  if (!isRecord(reference)) return null
  const from = reference.from ?? 0
  const length = Math.max((reference.to ?? count) - from, 0)
  return Array.from({ length }, (_, i) => from + i)
}

/** An empty cell that looks like the other one, down to its first paragraph. */
function createLike({ type, attrs, firstChild }: Node, changes: AttrValues): Node {
  const paragraph = firstChild?.is('Paragraph')
    ? firstChild.type.createFilled(firstChild.type.settableAttrValues(firstChild.attrs))
    : null
  return type.createFilled({ ...type.settableAttrValues(attrs), ...changes }, paragraph)
}

/** What widths are multiplied by so that the table keeps its own with new columns. */
function ratioAfter(table: TableNode, added: number): number {
  const { total } = columnsOf(table)
  return total / (total + added)
}
