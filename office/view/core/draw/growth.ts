import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { childPlaces } from './child-places.ts'

/** A drawn node that got more children at its end, or near it a child with more parts. */
export interface Growth {
  readonly node: Node
  /** its place in the root */
  readonly index: number
  /** index of the first child to draw: a new one, or the one that got more parts */
  readonly first: number
  /** how many parts that child had before; 0 for a new one */
  readonly shownParts: number
}

/** Says which nodes may be long, as the draw plugin does. */
interface LongNodes {
  filterContentProgressiveRenderable(node: Node): boolean
  filterSteppable(node: Node): boolean
}

/** Fewer new blocks than these are drawn at once, without slices. */
const fewBlocks = 20

/** The body, if it or a block near its end got many parts there, and none of the blocks before moved. */
export function findGrowth(
  root: RootNode,
  oldRoot: RootNode,
  longNodes: LongNodes,
): Growth | undefined {
  const index = root
    .getContent()
    .findIndex(child => longNodes.filterContentProgressiveRenderable(child))
  if (index === -1) return undefined
  const node = root.child(index)
  const old = oldRoot.maybeChild(index)
  if (node.type !== old?.type || old.isEmpty) return undefined
  const { first, shownParts } = findGrownChild(node, old, longNodes)
  const hasGrown = first < old.childCount || node.childCount >= first + fewBlocks
  return hasGrown && canDrawFrom(first, node, old) ? { node, index, first, shownParts } : undefined
}

/** The first child that got many more parts, or else the place behind the last one. */
function findGrownChild(
  node: Node,
  old: Node,
  longNodes: LongNodes,
): Pick<Growth, 'first' | 'shownParts'> {
  for (const [at, child] of old.getContent().entries()) {
    if (goesOn(child, node.maybeChild(at)) && longNodes.filterSteppable(child)) {
      return { first: at, shownParts: child.childCount }
    }
  }
  return { first: old.childCount, shownParts: 0 }
}

function goesOn(old: Node, child: Node | null): boolean {
  return child?.type === old.type && child.childCount >= old.childCount + fewBlocks
}

/**
 * Whether the children from an index on can all be drawn anew: those that the old node had, too, are only a few, and
 * are where they were.
 */
function canDrawFrom(first: number, node: Node, old: Node): boolean {
  const places = childPlaces(old)
  let oldCount = 0
  for (let at = first; at < node.childCount; at++) {
    const place = places.get(node.child(at))
    if (place === undefined) continue
    if (place !== at) return false
    oldCount++
  }
  return oldCount <= fewBlocks
}
