import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { Replacement } from './replace-ranges.ts'

/** The replacement of the node at the position by what `change` makes of it. */
export function replaceNodeAt(
  doc: RootNode,
  pos: number,
  change: (node: Node) => Node | readonly Node[],
): Replacement {
  const node = doc.nodeAt(pos)!
  return { from: pos, to: pos + node.nodeSize, slice: Slice.from(change(node)) }
}
