import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { RENDER_NONE } from '#office/model/state/ranks.ts'
import type { DirtyNodes } from '../flush/dirty-nodes.ts'
import { writeOffset } from '../pm-element/element-kinds.ts'
import type { RedrawnNodes } from '../view/view-events.ts'
import { childPlaces } from './child-places.ts'

/** A child that is drawn anew, and what stands in its place. */
export interface Replacement {
  readonly child: Node
  /** in its parent */
  readonly offset: number
  readonly former: Element | null
}

/**
 * The indexes in the root of nodes whose children are replaced one by one, of those that `isReplaceable` picks. Where
 * children that were there before have moved, or have something to draw in them, all are compared instead.
 */
export function findReplaced(
  root: RootNode,
  oldRoot: RootNode,
  isReplaceable: (node: Node) => boolean,
  dirty?: DirtyNodes,
): readonly number[] {
  const isDrawn = (child: Node) => child.getRenderRank() === RENDER_NONE && !dirty?.has(child)
  return [...root.getContent().keys()].filter(index => {
    const [node, old] = [root.child(index), oldRoot.maybeChild(index)]
    if (!isReplaceable(node) || node.type !== old?.type) return false
    return hasOthers(node, old) && keepsPlaces(node, old, isDrawn)
  })
}

function hasOthers(node: Node, old: Node): boolean {
  return (
    node.childCount !== old.childCount ||
    node.getContent().some((child, at) => child !== old.child(at))
  )
}

/** Whether each child that the old node had, too, is where it was and needs no drawing. */
function keepsPlaces(node: Node, old: Node, isDrawn: (child: Node) => boolean): boolean {
  const places = childPlaces(old)
  return node.getContent().every((child, at) => {
    const place = places.get(child)
    return place === undefined || (place === at && isDrawn(child))
  })
}

/**
 * Gives all elements their new offsets, whichever child is drawn first, and the children to draw. `pos` is that of the
 * node; `redrawn` takes note of the children.
 */
export function placeReplacements(
  node: Node,
  old: Node,
  pos: number,
  redrawn?: RedrawnNodes,
): readonly Replacement[] {
  const replacements: Replacement[] = []
  let offset = 0
  for (const [index, child] of node.getContent().entries()) {
    const former = old.maybeChild(index)
    const element = former?.dom ?? null
    if (element) writeOffset(element, offset)
    if (child !== former) {
      redrawn?.set(child, pos + 1 + offset)
      replacements.push({ child, offset, former: element })
    }
    offset += child.nodeSize
  }
  return replacements
}
