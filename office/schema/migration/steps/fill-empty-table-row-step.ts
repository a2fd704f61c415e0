import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { NodeVisitor } from '#office/model/nodes/installed-members.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { TableColumn } from '#office/model/tables/table-node.ts'
import { defaultColumnWidth } from '../../tables/columns.ts'
import { MigrationStep } from './migration-step.ts'
import { replaceNodeAt } from './node-replacement.ts'

interface FillAction {
  /** "table": at the table, which gets that many columns; "row": at the end of a row, for new cells */
  readonly kind: 'table' | 'row'
  readonly pos: number
  readonly count: number
}

/** Positions of a cell with an empty paragraph. */
const cellSize = 4

/** Gives rows without cells, and the others of their table, a cell for every column. */
export class FillEmptyTableRowStep extends MigrationStep {
  override applyMigration(doc: RootNode): RootNode {
    const cell = doc.schema.nodeType('table_cell')
    return this.performReplacement(doc, collectActions(doc), (current, { kind, pos, count }) => {
      if (kind === 'table')
        return replaceNodeAt(current, pos, table => completeColumns(table, count))
      const cells = Array.from({ length: count }, () => cell.createFilled())
      return { from: pos, to: pos, slice: Slice.from(cells) }
    })
  }

  override getMigrationPosMap(doc: RootNode): ReplacePosMap {
    const ranges: number[] = []
    for (const { kind, pos, count } of collectActions(doc)) {
      if (kind === 'row') ReplacePosMap.appendRange(ranges, pos, 0, count * cellSize)
    }
    return ReplacePosMap.create(ranges)
  }
}

/** Tables inside a table that is filled are found among its rows, so that the actions stay in order. */
function collectActions(container: Node): readonly FillAction[] {
  const actions: FillAction[] = []
  addActions(actions, container, 0)
  return actions
}

/** `start` is the position of the container's content. */
function addActions(actions: FillAction[], container: Node, start: number): void {
  const visit: NodeVisitor = (node, pos) => {
    if (!node.is('isTable') || node.getContent().every(row => row.childCount > 0)) return undefined
    fillTable(actions, node, pos)
    return false
  }
  container.descendants(visit, { start })
}

function fillTable(actions: FillAction[], table: Node, pos: number): void {
  const count = table.getContent().reduce((most, row) => Math.max(most, row.childCount), 1)
  actions.push({ kind: 'table', pos, count })
  table.forEach((row, offset) => {
    const rowStart = pos + 1 + offset + 1
    const missing = count - row.childCount
    addActions(actions, row, rowStart)
    if (missing > 0) {
      actions.push({ kind: 'row', pos: rowStart + row.getContentSize(), count: missing })
    }
  })
}

function completeColumns(table: Node, count: number): Node {
  const columns = table.getAttrValue<readonly TableColumn[]>('colgroup') ?? []
  const missing = Math.max(count - columns.length, 0)
  const added = Array.from({ length: missing }, () => ({ width: defaultColumnWidth }))
  return table.copyWithAttrs({ colgroup: [...columns, ...added] })
}

FillEmptyTableRowStep.register('fillEmptyTableRow')
