import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { ReplaceError } from '#office/model/positions/doc-engine-error.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { TableNode } from '#office/model/tables/table-node.ts'
import { rootOf } from '../steps/position-step.ts'
import { tableAt } from './table-step.ts'

/** Children of the table, or of one of its rows, that make way for others. */
export interface LineChange {
  /** absent for children of the table itself */
  readonly row?: number
  readonly index: number
  readonly removedCount: number
  readonly added: readonly Node[]
}

/** For a single change, which needs no copy of the whole table. */
export function replaceLines($pos: ResolvedPos, change: LineChange): RootNode {
  const table = tableAt($pos)
  const from = $pos.pos + 1 + offsetOf(table, change)
  return rootOf($pos).replace(from, from + removedSize(table, change), Slice.from(change.added))
}

function parentOf(table: TableNode, { row }: LineChange): Node {
  return row === undefined ? table : table.child(row)
}

/** Counted from the start of the table's content. */
export function offsetOf(table: TableNode, change: LineChange): number {
  const offset = parentOf(table, change).offsetAt(change.index)
  return change.row === undefined ? offset : table.offsetAt(change.row) + 1 + offset
}

export function removedSize(table: TableNode, change: LineChange): number {
  return parentOf(table, change).sizeBetween(change.index, change.index + change.removedCount)
}

/**
 * There is one change of the table's own children, or at most one for each row. So their indexes are those of the table
 * before all of them, as `offsetOf` takes them.
 */
export function applyChanges(
  rows: readonly Node[],
  changes: readonly LineChange[],
): readonly Node[] {
  const changed = [...rows]
  for (const { row, index, removedCount, added } of changes) {
    if (row === undefined) {
      changed.splice(index, removedCount, ...added)
    } else {
      const cells = changed[row]!.getContent().toSpliced(index, removedCount, ...added)
      changed[row] = withChildren(changed[row]!, cells)
    }
  }
  return changed
}

export function withChildren(node: Node, children: readonly Node[], attrs?: AttrValues): Node {
  const content = Fragment.from(children)
  if (node.type.validContent(content, node.attrs)) return node.duplicate(content, attrs)
  throw new ReplaceError(`Invalid content for node ${node.name}`)
}
