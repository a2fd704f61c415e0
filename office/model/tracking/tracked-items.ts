import type { NodeParent } from '../nodes/installed-members.ts'
import type { Node } from '../nodes/node.ts'
import { emptyArray, emptyObject } from '../values/empty.ts'
import { getTrackingAttr } from './trackable.ts'
import type { TrackingIds } from './tracking-ids.ts'

export function isTrackable(node: Node): boolean {
  return node.is('Trackable')
}

export function trackingMarkIds(node: Node): TrackingIds {
  const mark = node.marks.find(({ type }) => type.is('Tracking'))
  return mark?.getValue<TrackingIds>() ?? emptyArray
}

export function inlineTrackingIds(node: Node): TrackingIds | undefined {
  return node.isInline ? trackingMarkIds(node) : undefined
}

function edgeTrackingIds(node: Node, name: 'trackingStart' | 'trackingEnd'): TrackingIds {
  if (node.isInline) return trackingMarkIds(node)
  return getTrackingAttr(node, node.isLeaf ? 'trackingLeaf' : name)
}

/** A comment on the whole node stands for its first position, which of a leaf is the last one, too. */
export function startTrackingIds(node: Node): TrackingIds {
  return [...edgeTrackingIds(node, 'trackingStart'), ...getTrackingAttr(node, 'trackingSelf')]
}

export function endTrackingIds(node: Node): TrackingIds {
  const ids = edgeTrackingIds(node, 'trackingEnd')
  return node.isLeaf ? [...ids, ...getTrackingAttr(node, 'trackingSelf')] : ids
}

type Range = readonly [from: number, to: number]

/** A comment on a whole object stands for the position before it. */
function selfRange(_node: Node, pos: number): Range {
  return [pos, pos + 1]
}

/** What a comment covers of an editable node at which it begins: a block's start, or all of an inline node. */
export function enteringRange(node: Node, pos: number): Range | null {
  if (!node.is('EditableType')) return null
  if (node.isInline) return [pos, pos + node.nodeSize]
  return isTrackable(node) ? [pos, pos + 1] : null
}

/** The same of a node at which it ends. */
export function leavingRange(node: Node, pos: number): Range | null {
  if (!node.is('EditableType')) return null
  const end = pos + node.nodeSize
  if (node.isInline) return [pos, end]
  return isTrackable(node) ? [end - 1, end] : null
}

/** Inline content with content of its own counts only as a whole. */
export function isCovered(node: Node, pos: number, from: number, to: number): boolean {
  return !node.isInline || node.isLeaf || (pos >= from && pos + node.nodeSize <= to)
}

/** A piece of content, and the ids of the comments that speak of it. */
export interface TrackedItem {
  readonly ids: TrackingIds
  readonly from: number
  readonly to: number
  /** the comments speak of a whole node as one object */
  readonly sticky: boolean
}

export interface TrackedWalkOptions {
  readonly skipInlineContent?: boolean
}

/** Visits what carries ids of comments between two positions, by ascending `from`. Ranges aren't cut. */
export function walkTrackedItems(
  content: NodeParent,
  from: number,
  to: number,
  visit: (item: TrackedItem) => void,
  { skipInlineContent }: TrackedWalkOptions = emptyObject,
): void {
  const visitItem = (
    node: Node,
    pos: number,
    ids: TrackingIds,
    findRange: (node: Node, pos: number) => Range | null,
    sticky = false,
  ) => {
    if (ids.length === 0) return
    const range = findRange(node, pos)
    if (!range) return
    const [itemFrom, itemTo] = range
    if (itemTo > from && itemFrom < to) visit({ ids, from: itemFrom, to: itemTo, sticky })
  }

  content.nodesInside(
    from,
    to,
    (node, pos, _index, _parent, leaving) => {
      if (!leaving) {
        visitItem(node, pos, getTrackingAttr(node, 'trackingSelf'), selfRange, true)
        visitItem(node, pos, edgeTrackingIds(node, 'trackingStart'), enteringRange)
      } else if (!node.isInline) {
        visitItem(node, pos, getTrackingAttr(node, 'trackingEnd'), leavingRange)
      }
    },
    { skipInlineContent, enableLeaving: true },
  )
}
