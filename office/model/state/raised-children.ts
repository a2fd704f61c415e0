import type { Node } from '../nodes/node.ts'
import type { NodeBase } from '../nodes/node-base.ts'
import { STATE_NONE, STATE_PASSING } from './ranks.ts'

/**
 * The children whose rank rose since their node was last updated. With this list the next update needn't look at every
 * child of a large node. Children report to the `parent` in their state, so the list is complete only while that is
 * this node for all of them. Otherwise it is null, and any child may need an update: in a new node, and after a later
 * version of the tree took some children over.
 */
export type RaisedChildren = readonly NodeBase[] | null

const none: RaisedChildren = Object.freeze([])

/** With more, looking at all children is as fast as searching for each. */
const maxListed = 8

function add(raised: RaisedChildren, child: NodeBase): RaisedChildren {
  return raised && raised.length < maxListed ? [...raised, child] : null
}

function parentOf(node: NodeBase): NodeBase | undefined {
  return node.getState<NodeBase>('parent')
}

/** To be called when the rank of an up-to-date node rises. */
export function reportRaised(node: NodeBase): void {
  const parent = parentOf(node)
  if (parent) parent.raisedChildren = add(parent.raisedChildren, node)
}

/** Makes the node the `parent` of its children, and starts their list anew. */
export function adoptChildren(node: Node): void {
  let raised = none
  for (const child of node.raisedChildren ?? node.getContent()) {
    if (!child.state) continue
    const previous = parentOf(child)
    if (previous !== node) {
      if (previous) previous.raisedChildren = null
      child.state.parent = node
    }
    if (child.state_rank > STATE_NONE) raised = add(raised, child)
  }
  node.raisedChildren = raised
}

/** The next index, from this one on, of a child that may need an update; the child count when none does. */
export function nextRaised(node: Node, from: number): number {
  if (!node.raisedChildren) return from
  const children: readonly NodeBase[] = node.getContent()
  let next = children.length
  for (const child of node.raisedChildren) {
    if (child.state_rank < STATE_PASSING) continue
    const index = children.indexOf(child, from)
    if (index !== -1 && index < next) next = index
  }
  return next
}
