import type { Node } from '../nodes/node.ts'
import { STATE_FIND, STATE_NONE, STATE_PASSING, STATE_SCAN, STATE_UPDATE } from './ranks.ts'

// These say by ranks where the next walk has to go, or the one that runs. Apps know them as static functions of
// `StateUpdater`.

/** The nodes around a position, from the root on, and the node after it. */
interface NodePath {
  readonly depth: number
  readonly parent: Node
  readonly self: Node | null
  node(depth: number): Node
}

/** Whether those who inherit from the node have to be updated, too. */
export function shouldInherited(node: Node): boolean {
  return node.state_rank >= STATE_UPDATE
}

/** Marks the heirs if the node itself is due for an update. */
export function maybeInherited(
  node: Node,
  heirs: readonly Node[],
  from?: number,
  to?: number,
): number {
  return shouldInherited(node) ? markInheritNodesPath(heirs, from, to) : STATE_NONE
}

export function markInheritNodesPath(nodes: readonly Node[], from = 0, to = nodes.length): number {
  for (const node of nodes.slice(from, to)) markInheritNodePath(node)
  return STATE_FIND
}

/** Has the walk come to a node that inherits from an updated one. */
export function markInheritNodePath(node: Node): number {
  node.setMinStateRank(STATE_SCAN)
  let ancestor = node.getState<Node>('parent')
  while (ancestor && ancestor.state_rank < STATE_PASSING) {
    ancestor.setStateRank(STATE_PASSING)
    ancestor = ancestor.getState<Node>('parent')
  }
  return STATE_FIND
}

/** Marks the node after the position, or around it, and the way there. */
export function markResolvedPos($pos: NodePath, rank = STATE_UPDATE): void {
  const target = $pos.self ?? $pos.parent
  for (let depth = 0; depth <= $pos.depth; depth++) {
    $pos.node(depth).setMinStateRank(STATE_PASSING)
  }
  target.setMinStateRank(rank)
}

/** Marks the node to which the indexes of children lead, from the root on, and the way there. */
export function markIndexArr(root: Node, path: readonly number[], rank = STATE_UPDATE): void {
  let node = root
  node.setMinStateRank(STATE_PASSING)
  for (const index of path) {
    node = node.child(index)
    node.setMinStateRank(STATE_PASSING)
  }
  node.setMinStateRank(rank)
}
