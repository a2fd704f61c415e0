import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'

/** Something below the node has to be drawn anew. */
const dirtyPath = 1
/** The node itself has to be drawn anew. */
export const dirtyNode = 2

/** What has to be drawn although the document didn't change there. Levels only go up. */
export type DirtyNodes = Map<Node, typeof dirtyPath | typeof dirtyNode>

export function markRange(dirty: DirtyNodes, $from: ResolvedPos, $to: ResolvedPos): void {
  const depth = $from.commonDepth($to)
  markPath(dirty, $from, depth)
  const parent = $from.node(depth)
  const endsBetweenChildren = $to.depth === depth && $to.atNodeBoundary
  const end = $to.index(depth) + (endsBetweenChildren ? 0 : 1)
  for (let index = $from.index(depth); index < end; index++) {
    dirty.set(parent.child(index), dirtyNode)
  }
}

/** False when no node starts at the position. */
export function markNode(dirty: DirtyNodes, $pos: ResolvedPos): boolean {
  const { self } = $pos
  if (!self) return false
  markPath(dirty, $pos, $pos.depth)
  dirty.set(self, dirtyNode)
  return true
}

function markPath(dirty: DirtyNodes, $pos: ResolvedPos, deepest: number): void {
  for (let depth = 0; depth <= deepest; depth++) {
    const node = $pos.node(depth)
    if (!dirty.has(node)) dirty.set(node, dirtyPath)
  }
}
