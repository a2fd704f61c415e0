import type { Node } from '#office/model/nodes/node.ts'
import type { PresentationState } from './presentation-state.ts'

/** For what covers the whole page. */
export function takePageSize(node: Node, state: PresentationState): void {
  const { width, height } = state.getPageSize()
  node.setState('width', width)
  node.setState('height', height)
}
