/*
 * Rebuilds a slice from the top down, handing each inline node to a callback and copying the
 * blocks around it.
 */
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'

type InlineMapper = (node: Node, parent: Node | null, index: number) => Node

/** The slice with other inline nodes; unlike with `mapDescendants` their size may change. */
export function mapSliceInlineNodes(slice: Slice, map: InlineMapper): Slice {
  const mapContent = (content: Fragment, parent: Node | null): Fragment =>
    Fragment.from(
      content.content.map((node, index) => {
        if (node.isInline) return map(node, parent, index)
        return node.isEmpty ? node : node.copy(mapContent(node.content, node))
      }),
    )
  const content = mapContent(slice.content, slice.possibleParent)
  // Blocks are neither added nor removed, so the open depths still fit, even where texts have
  // changed their length.
  return new Slice(content, slice.openLeft, slice.openRight)
}
