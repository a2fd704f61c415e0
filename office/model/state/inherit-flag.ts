import type { Node } from '../nodes/node.ts'

/** As long as a node's state `inherit` is true, its own merges know that it inherits something new. */
export function clearInheritFlag(node: Node): void {
  node.setState('inherit', false)
}
