import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { TableColumn, TableNode } from '#office/model/tables/table-node.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { rootOf } from '../steps/position-step.ts'
import type { CutCell } from './line-cells.ts'
import {
  applyChanges,
  type LineChange,
  offsetOf,
  removedSize,
  replaceLines,
  withChildren,
} from './line-changes.ts'
import { replaceTable, TableStep, tableAt } from './table-step.ts'

/**
 * Inserts or removes rows or columns. Merged cells that reach into them from before cover more or fewer
 * afterwards.
 */
export abstract class ReplaceTableLinesStep extends TableStep {
  static readonly replaceDir: 'row' | 'col'
  static readonly replaceType: 'insert' | 'remove'

  readonly index: number
  /** how many rows or columns come or go */
  abstract readonly count: number

  constructor(pos: number, index: number) {
    super(pos)
    this.index = index
  }

  get #class(): typeof ReplaceTableLinesStep {
    return this.constructor as typeof ReplaceTableLinesStep
  }

  /** Where the change begins in this table, which may have fewer rows or columns than the step knew of. */
  indexIn(_table: TableNode): number {
    return this.index
  }

  protected abstract changesOf(table: TableNode): readonly LineChange[]

  /** Cells that end before the new lines, but are to reach into them. */
  protected getCutCells(): readonly CutCell[] {
    return emptyArray
  }

  /** The columns after the change; nothing when they stay. */
  protected changeColumns(_table: TableNode): readonly TableColumn[] | undefined {
    return undefined
  }

  protected override applyAtPos($pos: ResolvedPos): RootNode {
    const table = tableAt($pos)
    const changes = this.changesOf(table)
    const colgroup = this.changeColumns(table)
    const rows = changes.length > 0 ? this.#resizeMergedCells(table) : table.getContent()
    if (!colgroup && rows === table.getContent() && changes.length < 2) {
      return changes.length > 0 ? replaceLines($pos, changes[0]!) : rootOf($pos)
    }
    const changed = applyChanges(rows, changes)
    return replaceTable($pos, withChildren(table, changed, colgroup && { colgroup }))
  }

  /** The rows, in which cells that reach into the changed lines from before them cover more or fewer. */
  #resizeMergedCells(table: TableNode): readonly Node[] {
    const { replaceType } = this.#class
    const { count } = this
    const attr = this.#spanAttr
    const isRow = attr === 'rowspan'
    const index = this.indexIn(table)
    const cutCells = new Map(
      this.getCutCells().map(({ row, column, covered }) => [`${row} ${column}`, covered]),
    )

    const resize = (cell: Node, row: number, column: number): Node => {
      const start = isRow ? row : column
      if (start >= index) return cell
      const span = cell.getAttrValue<number>(attr)!
      /** of the lines from `index` on; 0 when the cell ends right before them */
      const covered = start + span - index
      const cut = covered === 0 ? (cutCells.get(`${row} ${column}`) ?? 0) : 0
      if (cut > 0) return cell.duplicateWithAttrs({ [attr]: span + Math.min(cut, count) })
      if (span === 1 || covered <= 0) return cell
      const change = replaceType === 'insert' ? count : -Math.min(count, covered)
      return cell.duplicateWithAttrs({ [attr]: span + change })
    }
    return changeEach(table.getContent(), (row, r) => {
      if (isRow && r >= index) return row
      const cells = changeEach(row.getContent(), (cell, c) => resize(cell, r, c))
      return cells === row.getContent() ? row : row.duplicateWithContent(cells)
    })
  }

  get #spanAttr(): 'rowspan' | 'colspan' {
    return this.#class.replaceDir === 'row' ? 'rowspan' : 'colspan'
  }

  /** The merged cells that a removal cuts off where it begins. Only with these can it be undone. */
  protected findCutCells(table: TableNode): readonly CutCell[] | undefined {
    const attr = this.#spanAttr
    const found: CutCell[] = []
    for (const [row, node] of table.getContent().entries()) {
      for (const [column, cell] of node.getContent().entries()) {
        const start = attr === 'rowspan' ? row : column
        const covered = start + cell.getAttrValue<number>(attr)! - this.index
        const isCut = start < this.index && covered > 0 && covered <= this.count
        if (isCut) found.push({ row, column, covered })
      }
    }
    return found.length > 0 ? found : undefined
  }

  protected override createPosMapAtPos($pos: ResolvedPos): StepMap {
    const table = tableAt($pos)
    return ReplacePosMap.create(
      this.changesOf(table).flatMap(change => [
        $pos.pos + 1 + offsetOf(table, change),
        removedSize(table, change),
        Fragment.from(change.added).size,
      ]),
    )
  }
}

/** The very list when no element changes. */
function changeEach(
  nodes: readonly Node[],
  change: (node: Node, index: number) => Node,
): readonly Node[] {
  const changed = nodes.map(change)
  return changed.every((node, i) => node === nodes[i]) ? nodes : changed
}
