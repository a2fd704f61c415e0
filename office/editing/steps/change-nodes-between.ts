import type { NodeMapper } from '#office/model/nodes/installed-members.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'

/**
 * The document with its nodes from one position to the other changed; none may change its size. What stands within
 * inline nodes, such as drawings and fields, stays unless `skipInlineContent` is false.
 */
export function changeNodesBetween(
  doc: RootNode,
  from: number,
  to: number,
  change: NodeMapper,
  { skipInlineContent = true } = {},
): RootNode {
  const slice = doc.slice(from, to)
  return doc.replace(from, to, slice.mapDescendants(change, { start: from, skipInlineContent }))
}
