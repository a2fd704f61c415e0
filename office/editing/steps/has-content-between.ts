import type { Node } from '#office/model/nodes/node.ts'

/** Whether the range holds more than ends of nodes followed by starts of nodes, like `</p></li><li><p>`. */
export function hasContentBetween(doc: Node, from: number, to: number): boolean {
  const $from = doc.resolve(from)
  if (!$from.atNodeBoundary) return to > from
  let left = to - from
  let { depth } = $from
  while (left > 0 && depth > 0 && $from.indexAfter(depth) === $from.node(depth).childCount) {
    depth--
    left--
  }
  let next = left > 0 ? $from.node(depth).maybeChild($from.indexAfter(depth)) : null
  for (; left > 0; left--) {
    if (!next || next.isLeaf) return true
    next = next.firstChild
  }
  return false
}
