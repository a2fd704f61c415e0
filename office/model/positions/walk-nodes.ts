import type {
  NodeMapOptions,
  NodeMapper,
  NodeParent,
  NodeVisitor,
  NodeWalkOptions,
} from '../nodes/installed-members.ts'
import type { Node } from '../nodes/node.ts'
import { ResolvedPos } from './resolved-pos.ts'

/** What one walk goes by: a single record for all of its levels. */
interface Walk {
  readonly visit: NodeVisitor
  readonly skipInlineContent: boolean
  readonly enableLeaving: boolean
  lastResult: unknown
}

const editorPreset: NodeWalkOptions = { overrideRoot: 'ContentEditable', skipInlineContent: true }

/**
 * Visits the nodes that overlap a range of the container's content. The result is true when a visit
 * ended the walk, else what the last one gave.
 */
export function visitNodesInside(
  container: NodeParent,
  from: number,
  to: number,
  visit: NodeVisitor,
  given: NodeWalkOptions,
): unknown {
  container.assertOffset(from)
  container.assertOffset(to)
  const options = given.preset === 'editor' ? { ...editorPreset, ...given } : given
  const { start = 0, parent = null } = options
  const walk: Walk = {
    visit: options.skipOutOfRange ? withinRange(visit, start + from, start + to) : visit,
    skipInlineContent: options.skipInlineContent ?? false,
    enableLeaving: options.enableLeaving ?? false,
    lastResult: undefined,
  }

  const root = findRoot(container, from, to, options.overrideRoot)
  const isStopped = root
    ? visitChildren(
        walk,
        root.node,
        from - root.start,
        to - root.start,
        start + root.start,
        root.node,
      )
    : visitChildren(walk, container, from, to, start, parent)
  return isStopped || walk.lastResult
}

/** Texts are visited even where they start before the range. */
function withinRange(visit: NodeVisitor, from: number, to: number): NodeVisitor {
  return (node, pos, index, parent, leaving) => {
    const place = leaving ? pos + node.nodeSize - 1 : pos
    if (!node.isText && (place < from || place >= to)) return undefined
    return visit(node, pos, index, parent, leaving)
  }
}

interface WalkRoot {
  readonly node: Node
  /** of its content */
  readonly start: number
}

/** The node inside the container at which the walk begins instead, if any. */
function findRoot(
  container: NodeParent,
  from: number,
  to: number,
  override: NodeWalkOptions['overrideRoot'],
): WalkRoot | undefined {
  if (!override) return undefined
  const $common = ResolvedPos.resolveCommon(container, from, to)
  if (!$common) return undefined
  if (typeof override === 'string') {
    const found = $common.findData(override)
    return found ? { node: found.node, start: found.pos + 1 } : undefined
  }
  const depth = override === true ? $common.depth + 1 : override
  return { node: $common.node(depth), start: $common.before(depth) + 1 }
}

/** True ends the whole walk. */
function visitChildren(
  walk: Walk,
  container: NodeParent,
  from: number,
  to: number,
  start: number,
  parent: NodeParent | null,
): boolean {
  const children = container.getContent()
  let { index, offset } = container.findIndex(from)
  for (; index < children.length && offset < to; index++) {
    const node = children[index]!
    const pos = start + offset
    const result = walk.visit(node, pos, index, parent, false)
    walk.lastResult = result
    if (result === true) return true

    const isEntered =
      result !== false && !node.isEmpty && !(walk.skipInlineContent && node.isInline)
    if (isEntered) {
      const innerFrom = Math.max(from - offset - 1, 0)
      const innerTo = Math.min(to - offset - 1, node.getContentSize())
      if (visitChildren(walk, node, innerFrom, innerTo, pos + 1, node)) return true
    }
    if (walk.enableLeaving && !node.isLeaf) {
      walk.lastResult = walk.visit(node, pos, index, parent, true)
      if (walk.lastResult === true) return true
    }
    offset += node.nodeSize
  }
  return false
}

/**
 * The children of a container. Those that overlap the range are replaced by what the mapper gives for them, and so are
 * the nodes inside them.
 */
export function mapNodesInside(
  container: NodeParent,
  from: number,
  to: number,
  map: NodeMapper,
  options: NodeMapOptions,
): readonly Node[] {
  const { start = 0, parent = null, skipInlineContent, enableLeaving } = options
  const mapped = [...container.getContent()]
  let { index, offset } = container.findIndex(from)
  for (; index < mapped.length && offset < to; index++) {
    const node = mapped[index]!
    const pos = start + offset
    let result = sameSize(node, map(node, pos, index, parent, false))
    if (!(skipInlineContent && result.isInline)) {
      const innerFrom = Math.max(from - offset - 1, 0)
      const innerTo = Math.min(to - offset - 1, result.getContentSize())
      result = result.mapNodesInside(innerFrom, innerTo, map, { ...options, start: pos + 1 })
    }
    if (enableLeaving && !result.isLeaf) {
      result = sameSize(result, map(result, pos, index, parent, true))
    }
    mapped[index] = result
    offset += node.nodeSize
  }
  return mapped
}

function sameSize(node: Node, mapped: Node): Node {
  if (mapped.nodeSize === node.nodeSize) return mapped
  throw new RangeError(
    `Size of mapped node has changed from ${node.nodeSize} to ${mapped.nodeSize}.`,
  )
}
