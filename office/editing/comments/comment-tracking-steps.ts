/*
 * Writes the ids of comments into the content they are about, or takes them out again. Applying a
 * step drops the ids that the store does not know and then goes through the ranges: a sticky range
 * changes one node as a whole, another one the text and blocks that it covers. The two concrete
 * steps differ only in how they change a list of ids, and each is the other's inverse. To undo no
 * more than was done, the inverse compares the ranges with what the comments covered before the
 * step.
 */
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { SuggestionComment } from '#office/model/comments/suggestion-comment.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { getTrackingAttr, type TrackingAttr } from '#office/model/tracking/trackable.ts'
import {
  enteringRange,
  isCovered,
  isTrackable,
  leavingRange,
} from '#office/model/tracking/tracked-items.ts'
import {
  addTrackingIds,
  removeTrackingIds,
  type TrackingIds,
} from '#office/model/tracking/tracking-ids.ts'
import {
  intersectRanges,
  iterateRanges,
  joinAllRanges,
  mapTrackingRanges,
  pushRange,
  rangesEqual,
  subtractRanges,
  type TrackingRanges,
  walkRanges,
} from '#office/model/tracking/tracking-ranges.ts'
import { changeNodesBetween } from '../steps/change-nodes-between.ts'
import { allowsMarkAt } from '../steps/mark-steps.ts'
import type { Step, StepJson } from '../steps/step.ts'
import { CommentOperatorStep } from './comment-operator-step.ts'

/** Ties comments to content, or unties them: the content carries the comments' ids. */
export abstract class CommentTrackingStep extends CommentOperatorStep {
  readonly ids: TrackingIds
  /**
   * A flat list in which each pair of numbers is one range: `[1, 4, 6, 8]` is 1 to 4 and 6 to 8.
   */
  readonly ranges: TrackingRanges
  /** The ranges are whole nodes, commented on as objects: each goes from the position before its node to the next one. */
  readonly sticky: boolean

  constructor(operator: number, ids: TrackingIds, ranges: TrackingRanges, sticky = false) {
    super(operator)
    this.ids = ids
    this.ranges = ranges
    this.sticky = sticky
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    // A step stored without `sticky` counts as not sticky.
    return this.create(json.operator, json.ids, json.ranges, json.sticky === true)
  }

  /**
   * Gives the ids that a place carries afterwards. `#changeAttrs` takes the very same array as
   * `present` to mean that nothing changes there.
   */
  protected abstract changeIds(present: TrackingIds, ids: TrackingIds): TrackingIds

  /** The parts of the document that the step really ties or unties. */
  collectTrackingRanges(doc: RootNode): TrackingRanges {
    const collected = Array.from(iterateRanges(this.ranges), ({ from, to }) =>
      this.sticky ? collectSelfRange(doc, from) : collectRanges(doc, from, to),
    )
    return joinAllRanges(collected)
  }

  /**
   * The part of the ranges that the step really changes, given what its comments cover before it: the step that undoes it
   * changes this part back. That step, too, has one set of ranges for all its comments. Where another part changes for each
   * of them, it takes the whole ranges, and may untie what a comment covered before. This matters only once others have
   * changed the document: until then, undoing gives back the very document (`Step.invert`).
   */
  protected findChanged(
    commentStore: CommentStore,
    cut: (ranges: TrackingRanges, covered: TrackingRanges) => TrackingRanges,
  ): TrackingRanges {
    const [changed, ...others] = this.ids.map(id => {
      // Only comments of a `TrackingCommentStore` know what they cover.
      const comment = commentStore.getCommentById(id) as Partial<SuggestionComment> | undefined
      // A comment that is unknown or has no ranges gives no hint of what it covered, so the whole
      // ranges count as changed for it.
      return comment?.ranges ? cut(this.ranges, comment.ranges) : this.ranges
    })
    const isSame = changed && others.every(ranges => rangesEqual(ranges, changed))
    // Suppose ids are added on 3 to 11. If each comment covered 3 to 5 before, the part is 5 to 11
    // for all of them and is used. If one covered nothing, its part is 3 to 11, they differ, and
    // the whole ranges are taken.
    return isSame ? changed : this.ranges
  }

  protected override doApply(doc: RootNode, commentStore: CommentStore): RootNode {
    // Content must not carry ids without a comment. The step itself keeps them all, so its inverse
    // names them too.
    const ids = this.ids.filter(id => commentStore.getCommentById(id))
    if (ids.length === 0) return doc
    let changed = doc
    // Each range is changed in the result of the one before. The positions still fit, since marks
    // and attributes do not alter the size of anything.
    walkRanges(this.ranges, (from, to) => {
      changed = this.sticky
        ? this.#changeSelf(changed, from, ids)
        : this.#changeRange(changed, from, to, ids)
    })
    return changed
  }

  /**
   * The range's end is not needed: the node at `pos` gives its own size. Where there is no node,
   * or one that cannot be tracked, the document stays as it is.
   */
  #changeSelf(doc: RootNode, pos: number, ids: TrackingIds): RootNode {
    const node = doc.resolve(pos).self
    if (!node || !isTrackable(node)) return doc
    const changed = this.#changeAttrs(node, ['trackingSelf'], ids)
    return changed === node ? doc : doc.replace(pos, pos + node.nodeSize, Slice.from(changed))
  }

  #changeRange(doc: RootNode, from: number, to: number, ids: TrackingIds): RootNode {
    return changeNodesBetween(doc, from, to, (node, pos) => {
      if (!node.is('EditableType')) return node
      if (node.isInline) {
        // Inline content carries the ids in a mark, and only where the range covers it.
        return isCovered(node, pos, from, to) ? this.#changeMark(node, pos, ids, doc) : node
      }
      if (!isTrackable(node)) return node
      if (node.isLeaf) return this.#changeAttrs(node, ['trackingLeaf'], ids)
      const names: TrackingAttr[] = []
      // The two ends of a block count separately. With a range from 3 to 11, a block from 0 to 5
      // gets only `trackingEnd`; with 1 to 4, it gets neither, and `#changeAttrs` returns it
      // untouched.
      if (pos >= from) names.push('trackingStart')
      if (pos + node.nodeSize <= to) names.push('trackingEnd')
      return this.#changeAttrs(node, names, ids)
    })
  }

  #changeMark(node: Node, pos: number, ids: TrackingIds, doc: RootNode): Node {
    const type = node.schema.markType('tracking')
    // Where the mark is not allowed, the node is left alone and the rest of the range is still
    // changed.
    if (!allowsMarkAt(doc, pos, type)) return node
    const present = type.findFromSet(node.marksRaw)
    const changed = this.changeIds(present?.getValue<TrackingIds>() ?? [], ids)
    // The old mark is taken out before one with the new ids goes in, so the ids stay together in a
    // single mark. When no ids are left, the mark goes as well, rather than staying with an empty
    // list.
    const others = type.removeFromSet(node.marksRaw)
    return node.mark(changed.length > 0 ? type.create({ id: changed }).addToSet(others) : others)
  }

  #changeAttrs(node: Node, names: readonly TrackingAttr[], ids: TrackingIds): Node {
    const changes: Partial<Record<TrackingAttr, TrackingIds | null>> = {}
    for (const name of names) {
      const present = getTrackingAttr(node, name)
      const changed = this.changeIds(present, ids)
      // An attribute that loses its last id is set to null, not to an empty list, so that untied
      // content equals content that was never tied.
      if (changed !== present) changes[name] = changed.length > 0 ? changed : null
    }
    // Returning the node itself tells `#changeSelf` that there is nothing to replace.
    return Object.keys(changes).length > 0 ? node.copy(node.content, changes) : node
  }

  protected override doMap(mapping: Mappable): Step | null {
    const ranges = mapTrackingRanges(this.ranges, this.sticky, mapping)
    // A step whose ranges have all vanished has nothing left to tie and is dropped.
    return ranges.length > 0 ? this.with({ ranges }) : null
  }
}

function collectSelfRange(doc: RootNode, pos: number): TrackingRanges {
  const node = doc.resolve(pos).self
  // The result has the form of a sticky range, one position long whatever the size of the node.
  return node && isTrackable(node) ? [pos, pos + 1] : []
}

function collectRanges(doc: RootNode, from: number, to: number): TrackingRanges {
  const ranges: number[] = []
  doc.nodesInside(
    from,
    to,
    (node, pos, _index, _parent, leaving) => {
      if (!isCovered(node, pos, from, to)) return
      // A node with content is visited twice, on entering and on leaving, so that its start and
      // its end can each add a part of their own.
      const range = leaving ? leavingRange(node, pos) : enteringRange(node, pos)
      // Parts are cut to the range asked for: with `from` at 3, a part from 1 to 4 becomes 3 to 4.
      if (range) pushRange(ranges, Math.max(range[0], from), Math.min(range[1], to))
    },
    {
      overrideRoot: true,
      skipOutOfRange: true,
      skipInlineContent: true,
      enableLeaving: true,
    },
  )
  return ranges
}

export class AddCommentTrackingStep extends CommentTrackingStep {
  protected override changeIds(present: TrackingIds, ids: TrackingIds): TrackingIds {
    return addTrackingIds(present, ids)
  }

  protected override doInvert(_doc: RootNode, commentStore: CommentStore): Step {
    // Only what the comments did not cover before is untied again; otherwise undoing would also
    // take away older ties.
    const ranges = this.findChanged(commentStore, subtractRanges)
    return new RemoveCommentTrackingStep(this.operator, this.ids, ranges, this.sticky)
  }
}

export class RemoveCommentTrackingStep extends CommentTrackingStep {
  protected override changeIds(present: TrackingIds, ids: TrackingIds): TrackingIds {
    return removeTrackingIds(present, ids)
  }

  protected override doInvert(_doc: RootNode, commentStore: CommentStore): Step {
    // Only what the comments did cover before is tied again: if 3 to 11 was untied and a comment
    // covered 0 to 5, that is 3 to 5.
    const ranges = this.findChanged(commentStore, intersectRanges)
    return new AddCommentTrackingStep(this.operator, this.ids, ranges, this.sticky)
  }
}

// Stored steps are found again by these names, so they have to stay as they are.
AddCommentTrackingStep.register('addCommentTracking')
RemoveCommentTrackingStep.register('removeCommentTracking')
