import type { RootNode } from '../nodes/root-node.ts'
import type { Slice } from '../nodes/slice.ts'
import { STATE_PASSING } from '../state/ranks.ts'
import { replaceResolved } from './replace-resolved.ts'
import type { ResolvedPos } from './resolved-pos.ts'

/**
 * Replaces a range and updates the derived state. Only what the change touches is visited for that. `rank` is the state
 * rank (`ranks.ts`) to which nodes in the range are raised, both the old and the new ones.
 */
export function replaceInRoot(
  root: RootNode,
  from: number,
  to: number,
  slice: Slice,
  rank: number,
): RootNode {
  if (from === to && slice.size === 0) return root
  const $from = root.resolve(from)
  const $to = root.resolve(to)
  const after = replaceResolved($from, $to, slice) as RootNode
  const replaced = root.type.keepPlaces(root, after, from, to, slice)
  const $newFrom = replaced.resolve(from)
  const $newTo = replaced.resolve(from + slice.size)
  const depth = Math.min($from.commonDepth($to), $newFrom.commonDepth($newTo))
  // The trees share nodes, and some of these are in only one of the two ranges.
  markReplacedRange($from, $to, depth, rank)
  markReplacedRange($newFrom, $newTo, depth, rank)
  return replaced.updateStateAndTrim({ partialUpdate: true })
}

/**
 * Has the next update visit the nodes from one position to the other, below the node at the depth.
 */
export function markReplacedRange(
  $from: ResolvedPos,
  $to: ResolvedPos,
  depth: number,
  rank: number,
): void {
  const parent = $from.node(depth)
  if (parent !== $to.node(depth)) throw new Error('Given depth is not common depth.')
  for (let level = 0; level <= depth; level++) $from.node(level).setMinStateRank(STATE_PASSING)

  const children = parent.getContent()
  const endsBetween = $to.depth === depth && $to.atNodeBoundary
  // Where texts are cut or joined, the neighbours of the range are new nodes too.
  const marked = parent.firstChild?.isInline
    ? children
    : children.slice($from.index(depth), $to.index(depth) + (endsBetween ? 0 : 1))
  for (const child of marked) child.setMinStateRank(rank)
}
