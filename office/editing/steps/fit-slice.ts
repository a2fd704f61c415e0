import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { matchAfter, type PlacedContent, placeContent } from './place-content.ts'
import { type OpenContent, RightFitter } from './right-fitter.ts'

/**
 * The slice as it can stand between two positions: its content is put at the depths that take it,
 * wrapped and completed where that helps, and everything that is cut open is closed or joined. Null when
 * the end can't be made to fit.
 */
export function fitSlice(doc: Node, from: number, to: number, slice = Slice.empty): Slice | null {
  const $from = doc.resolve(from)
  const $to = doc.resolve(to)
  const left = fillLeft($from, placeContent($from, slice), 0, false)
  const fitted = new RightFitter($from, $to).fit({
    ...left,
    parent: doc,
    depth: 0,
    openLeft: $from.depth,
  })
  if (!fitted) return null

  let content = fitted
  let openLeft = $from.depth
  let openRight = $to.depth
  while (openLeft > 0 && openRight > 0 && content.childCount === 1) {
    content = content.firstChild!.content
    openLeft--
    openRight--
  }
  return new Slice(content, openLeft, openRight)
}

/**
 * Copies of the nodes around `$from`, from the depth on, with what was placed in them. `close`: something was placed further
 * out, behind these nodes, so that they end here and get what they still need.
 */
function fillLeft(
  $from: ResolvedPos,
  placed: readonly (PlacedContent | undefined)[],
  depth: number,
  close: boolean,
): OpenContent {
  const here = placed[depth]
  let content = Fragment.empty
  let openRight = 0
  if ($from.depth > depth) {
    const inner = fillLeft($from, placed, depth + 1, close || here !== undefined)
    // With null, the copy keeps the node's state rank: a node that only goes on there needn't be updated for that.
    content = Fragment.from($from.node(depth + 1).copy(inner.content, undefined, null))
    openRight = inner.openRight + 1
  }
  if (here) {
    content = content.append(here.content)
    openRight = here.openRight
  }
  if (close) {
    content = content.append(matchAfter($from, depth)?.fillBefore(Fragment.empty, true))
    openRight = 0
  }
  return { content, openRight }
}
