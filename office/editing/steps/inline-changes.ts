import type { MarkType } from '#office/model/marks/mark-type.ts'
import type { NodeMapper } from '#office/model/nodes/installed-members.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'

/**
 * The document with its nodes from one position to the other changed; none may change its size. What stands within
 * inline nodes, such as drawings and fields, stays unless `skipInlineContent` is false.
 */
export function mapRange(
  doc: RootNode,
  from: number,
  to: number,
  map: NodeMapper,
  { skipInlineContent = true } = {},
): RootNode {
  const slice = doc.slice(from, to)
  return doc.replace(from, to, slice.mapDescendants(map, { start: from, skipInlineContent }))
}

/** Whether the inline node at, or around, the position may have marks of the type where it stands. */
export function allowsMarkAt(doc: RootNode, pos: number, type: MarkType): boolean {
  const $pos = doc.resolveNoCache(pos)
  return $pos.parent.contentMatchAt($pos.index() + 1)?.allowsMark(type) ?? false
}
