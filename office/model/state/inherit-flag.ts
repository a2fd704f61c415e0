import type { Node } from '../nodes/node.ts'

/**
 * `inherit` is true in a node's state from when it inherits something new until its own update functions have merged
 * that with its attributes or marks.
 */
export function clearInheritFlag(node: Node): void {
  node.setState('inherit', false)
}
