import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Slice } from '#office/model/nodes/slice.ts'
import { ReplaceError } from '#office/model/positions/doc-engine-error.ts'
import { duplicateInPlace } from '#office/model/state/duplicate-in-place.ts'

export interface Replacement {
  readonly from: number
  readonly to: number
  readonly slice: Slice
}

/**
 * Makes many replacements in one pass over the tree: one after the other, each would copy the list of all
 * blocks. They are in the document's order and don't overlap. The derived state isn't updated.
 */
export function replaceRanges(root: RootNode, replacements: readonly Replacement[]): RootNode {
  const replaced = replacements.every(({ slice }) => slice.openLeft === 0 && slice.openRight === 0)
    ? replaceInside(root, 0, replacements)
    : undefined
  return (
    replaced ??
    replacements.reduceRight((doc, { from, to, slice }) => doc.replaceSimple(from, to, slice), root)
  )
}

/** Nothing when one of the ranges cuts a node open. */
function replaceInside<N extends Node>(
  node: N,
  /** of the node's content */
  start: number,
  replacements: readonly Replacement[],
): N | undefined {
  // Filled one by one: a slice may have more nodes than a call takes arguments.
  const children: Node[] = []
  /** the end of what was replaced last: up to there, children are gone */
  let replacedTo = start
  let next = 0
  let pos = start
  for (const child of node.getContent()) {
    const end = pos + child.nodeSize
    // Ranges that begin before the child: what they put there, and how far they reach.
    for (; replacements[next]?.from === pos && pos >= replacedTo; next++) {
      const { slice, to } = replacements[next]!
      for (const added of slice.content.content) children.push(added)
      replacedTo = to
    }
    if (pos >= replacedTo) {
      // Ranges that begin within the child have to end there, too.
      const first = next
      while (next < replacements.length && replacements[next]!.from < end) next++
      const inner = replacements.slice(first, next)
      const isOpen = inner.length > 0 && (child.isText || inner.at(-1)!.to >= end)
      const changed = isOpen ? undefined : replaceInner(child, pos + 1, inner)
      if (!changed) return undefined
      children.push(changed)
    } else if (end > replacedTo) {
      // The last range ends within this child.
      return undefined
    }
    pos = end
  }
  // What is left goes behind the last child.
  for (const { slice } of replacements.slice(next)) {
    for (const added of slice.content.content) children.push(added)
  }

  const content = Fragment.fromArray(children)
  if (node.type.validContent(content, node.attrs)) return duplicateInPlace(node, content)
  throw new ReplaceError(`Invalid content for node ${node.type.name}`)
}

function replaceInner(
  node: Node,
  start: number,
  replacements: readonly Replacement[],
): Node | undefined {
  return replacements.length > 0 ? replaceInside(node, start, replacements) : node
}
