import { own } from '#common/own.ts'
import type { Fragment, NodesLike } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import type { Slice } from '../nodes/slice.ts'
import { duplicateInPlace } from '../state/duplicate-in-place.ts'
import { ReplaceError } from './doc-engine-error.ts'
import { joinTexts, withOwnMarks } from './known-marks.ts'
import type { ResolvedPos } from './resolved-pos.ts'

/**
 * The tree with the content between two of its positions replaced by a slice. The nodes that the
 * positions cut open are joined with the open ends of the slice, or with each other. Only the nodes
 * on the way to the positions are made anew.
 */
export function replaceResolved($from: ResolvedPos, $to: ResolvedPos, slice: Slice): Node {
  if (slice.openLeft > $from.depth) {
    throw new ReplaceError('Inserted content deeper than insertion position')
  }
  if ($from.depth - slice.openLeft !== $to.depth - slice.openRight) {
    throw new ReplaceError('Inconsistent open depths')
  }
  return replaceAtDepth($from, $to, slice, 0)
}

function replaceAtDepth($from: ResolvedPos, $to: ResolvedPos, slice: Slice, depth: number): Node {
  const node = $from.node(depth)
  const index = $from.index(depth)
  if (index === $to.index(depth) && depth < $from.depth - slice.openLeft) {
    const inner = replaceAtDepth($from, $to, slice, depth + 1)
    return duplicateInPlace(node, node.content.replaceChild(index, inner))
  }
  const exchanged = exchangeBlock($from, $to, slice, depth)
  if (exchanged) return duplicateInPlace(node, exchanged)
  const content =
    slice.content.size === 0
      ? twoWayContent($from, $to, depth)
      : threeWayContent($from, ...placeSlice($from, slice), $to, depth)
  checkContent(node, content)
  return duplicateInPlace(node, content)
}

/**
 * The content with one block in place of another of the same type. That fits without a check of its siblings, which may
 * be thousands. Null for any other replacement.
 */
function exchangeBlock(
  $from: ResolvedPos,
  $to: ResolvedPos,
  { content, openLeft }: Slice,
  depth: number,
): Fragment | null {
  if ($from.depth !== depth || $to.depth !== depth || openLeft > 0) return null
  const { parent } = $from
  const index = $from.index()
  const old = parent.maybeChild(index)
  const block = content.childCount === 1 ? content.firstChild : null
  const isLikeOld =
    block?.isBlock &&
    block.type === old?.type &&
    block.marks.length === 0 &&
    $to.index() === index + 1 &&
    $from.atNodeBoundary &&
    $to.atNodeBoundary
  // Content expressions may also ask for attributes.
  const isTypeEnough = parent.type.contentExpr.elements.every(({ attrs }) => !attrs)
  return isLikeOld && isTypeEnough ? parent.content.replaceChild(index, block) : null
}

/** The positions of the slice's two ends, in a tree made to hold it at the depth at which it is inserted. */
function placeSlice($from: ResolvedPos, slice: Slice): [$start: ResolvedPos, $end: ResolvedPos] {
  const depth = $from.depth - slice.openLeft
  let tree = withContent($from.node(depth), slice.content)
  for (let level = depth - 1; level >= 0; level--) {
    tree = withContent($from.node(level), tree)
  }
  return [
    tree.resolveNoCache(slice.openLeft + depth),
    tree.resolveNoCache(tree.getContentSize() - slice.openRight - depth),
  ]
}

/** The content before `$a` and after `$b`. If these lie inside children, the two that they cut open become one. */
function twoWayContent($a: ResolvedPos, $b: ResolvedPos, depth: number): Fragment {
  const nodes: Node[] = []
  addRange(null, $a, depth, nodes)
  if ($a.depth > depth) {
    const joined = joinAtDepth($a, $b, depth + 1)
    nodes.push(close(joined, twoWayContent($a, $b, depth + 1)))
  }
  addRange($b, null, depth, nodes)
  return joinTexts(nodes)
}

/**
 * Like `twoWayContent`, with the content between `$start` and `$end` in the middle. These are positions in the slice's
 * tree.
 */
function threeWayContent(
  $from: ResolvedPos,
  $start: ResolvedPos,
  $end: ResolvedPos,
  $to: ResolvedPos,
  depth: number,
): Fragment {
  const inner = depth + 1
  const openStart = $from.depth > depth ? joinAtDepth($from, $start, inner) : null
  const openEnd = $to.depth > depth ? joinAtDepth($end, $to, inner) : null

  const nodes: Node[] = []
  addRange(null, $from, depth, nodes)
  if (openStart && openEnd && $start.index(depth) === $end.index(depth)) {
    const joined = joinNodes(openStart, openEnd)
    nodes.push(close(joined, threeWayContent($from, $start, $end, $to, inner)))
  } else {
    if (openStart) nodes.push(close(openStart, twoWayContent($from, $start, inner)))
    addRange($start, $end, depth, nodes)
    if (openEnd) nodes.push(close(openEnd, twoWayContent($end, $to, inner)))
  }
  addRange($to, null, depth, nodes)
  return joinTexts(nodes)
}

/**
 * Adds the whole children between two positions at a depth, and the parts of the texts they divide.
 */
function addRange(
  $start: ResolvedPos | null,
  $end: ResolvedPos | null,
  depth: number,
  nodes: Node[],
): void {
  const parent = ($end ?? $start)!.node(depth)
  const end = $end ? $end.index(depth) : parent.childCount
  let start = 0
  if ($start) {
    start = $start.index(depth)
    if ($start.depth > depth) {
      start++
    } else if (!$start.atNodeBoundary) {
      nodes.push(withOwnMarks($start.nodeAfter!, parent.child(start)))
      start++
    }
  }
  for (let i = start; i < end; i++) nodes.push(parent.child(i))
  if ($end && $end.depth === depth && !$end.atNodeBoundary) {
    nodes.push(withOwnMarks($end.nodeBefore!, parent.child(end)))
  }
}

function joinAtDepth($left: ResolvedPos, $right: ResolvedPos, depth: number): Node {
  return joinNodes($left.node(depth), $right.node(depth))
}

/** The left node, with those attributes of the right one that belong to the end of a node (`backward`). */
export function joinNodes(left: Node, right: Node): Node {
  if (!right.type.compatibleContent(left.type)) {
    throw new ReplaceError(`Cannot join ${right.name} onto ${left.name}`)
  }
  const changes: Record<string, unknown> = {}
  for (const [name, spec] of Object.entries(left.type.attrs)) {
    if (!spec.backward || !own(right.type.attrs, name)?.backward) continue
    const value = right.getAttrValue(name)
    if (value !== left.getAttrValue(name)) changes[name] = value
  }
  return Object.keys(changes).length > 0 ? left.copy(left.content, changes, null) : left
}

/** The node with other content. */
function close(node: Node, content: Fragment): Node {
  checkContent(node, content)
  return withContent(node, content)
}

/** The copy keeps the node's state rank (null): the next update needn't work out its state anew. */
function withContent(node: Node, content: NodesLike): Node {
  return node.copy(content, undefined, null)
}

function checkContent(node: Node, content: Fragment): void {
  if (!node.type.validContent(content, node.attrs)) {
    throw new ReplaceError(`Invalid content for node ${node.name}`)
  }
}
