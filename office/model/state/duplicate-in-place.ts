import type { NodesLike } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import { copyState } from '../nodes/node-base.ts'

/**
 * A duplicate in the middle of a walk: it keeps what was already worked out for the node. Inline nodes begin without any
 * state, whatever they are made with.
 */
export function duplicateInPlace<N extends Node>(
  node: N,
  content?: NodesLike,
  marks = node.marksRaw,
): N {
  const duplicate = node.duplicate(content, undefined, marks)
  if (node.state) duplicate.state = copyState(node.state)
  return duplicate
}
