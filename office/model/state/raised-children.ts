import type { Node } from '../nodes/node.ts'
import { STATE_NONE, STATE_PASSING } from './ranks.ts'

/*
 * An update after a small change must not look at every child of a large node to find the few that need
 * it. So a node whose state is up to date keeps a list, `raisedChildren`, of the children whose rank has
 * risen since. A list is only there while all children have the node as their `parent`, which is how they
 * find it; a node that is new, or lost a child to the next version of the tree, has none.
 */

const noChildren: readonly Node[] = Object.freeze([])

/** With more, looking at all children is as fast as finding each of them. */
const maxSearched = 8

function parentOf(node: Node): Node | undefined {
  return node.getState<Node>('parent')
}

/** To be called when the rank of an up-to-date node rises. */
export function noteRaised(node: Node): void {
  const parent = parentOf(node)
  if (parent?.raisedChildren) parent.raisedChildren = [...parent.raisedChildren, node]
}

/** Makes the node the `parent` of its children and starts its list. */
export function adoptChildren(node: Node): void {
  const children = node.raisedChildren ?? node.getContent()
  let raised = noChildren
  for (const child of children) {
    if (!child.state) continue
    const previous = parentOf(child)
    if (previous !== node) {
      if (previous) previous.raisedChildren = null
      child.state.parent = node
    }
    if (child.state_rank > STATE_NONE) raised = [...raised, child]
  }
  node.raisedChildren = raised
}

/** The next index, from this one on, at which a partial update may have something to do. */
export function nextRaised(node: Node, from: number): number {
  const raised = node.raisedChildren
  if (!raised || raised.length > maxSearched) return from
  const children = node.getContent()
  let next = children.length
  for (const child of raised) {
    const index = child.state_rank < STATE_PASSING ? -1 : children.indexOf(child, from)
    if (index !== -1 && index < next) next = index
  }
  return next
}
