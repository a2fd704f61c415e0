import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { TableNode } from '#office/model/tables/table-node.ts'
import { PositionStep, rootOf } from '../steps/position-step.ts'

/** A change of the table that starts at a position. */
export abstract class TableStep extends PositionStep {
  static override checkNode(node: Node): boolean {
    return node.is('Table')
  }
}

/** The table that starts at the position. That one does is up to the caller, such as `resolvePos` of a table step. */
export function tableAt({ self }: ResolvedPos): TableNode {
  return self as TableNode
}

/** The document with the table in place of the one at the position. */
export function replaceTable($pos: ResolvedPos, table: Node): RootNode {
  const root = rootOf($pos)
  const before = tableAt($pos)
  if (table === before) return root
  return root.replace($pos.pos, $pos.pos + before.nodeSize, Slice.from(table))
}
