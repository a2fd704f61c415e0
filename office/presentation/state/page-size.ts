import type { Node } from '#office/model/nodes/node.ts'
import type { PresentationState } from './presentation-state.ts'

/** Gives the page's size to a node that covers all of it. */
export function takePageSize(node: Node, state: PresentationState): void {
  const { width, height } = state.getPageSize()
  node.setState('width', width)
  node.setState('height', height)
}
