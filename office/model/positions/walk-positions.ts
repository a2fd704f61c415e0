import type { NodeParent, PosVisitor } from '../nodes/installed-members.ts'
import { TreeCursor } from './tree-cursor.ts'

/**
 * Steps through the positions of a tree from `from` on, up to `end` when there is one. Each node is
 * visited at the position before it, and each end of a content with no node. `start` is added to
 * what the visitor is told.
 */
export function walkPositions(
  root: NodeParent,
  from: number,
  direction: number,
  visit: PosVisitor,
  start: number,
  end?: number,
): void {
  const cursor = TreeCursor.create(root, from, -direction)
  for (;;) {
    const step = direction > 0 ? cursor : cursor.clone().prev()
    if (step.isAtEnd) return
    if (end !== undefined && (direction > 0 ? step.pos >= end : step.pos < end)) return
    const result = visit(step.node, start + step.pos, step.index, step.parentNode)
    if (result === true) return
    cursor.walk(direction, result === false)
  }
}
