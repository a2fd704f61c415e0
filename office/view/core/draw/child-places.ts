import type { Node } from '#office/model/nodes/node.ts'

/** The index of each child. One map spares long documents a search for every child. */
export function childPlaces(parent: Node): ReadonlyMap<Node, number> {
  return new Map(parent.getContent().map((child, index) => [child, index]))
}
