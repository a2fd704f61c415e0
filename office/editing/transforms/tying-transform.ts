/*
 * Ties comments to ranges of the document and unties them, with each such change made as a step. A
 * new comment's ranges are checked before it is created; from then on the comment store tells what
 * a comment is tied to and whether it is sticky. Calls that take ids look the comments up there,
 * part them by sticky, and end in the two methods that make the steps. A comment therefore has to
 * be in the store for as long as it is to be untied.
 */
import { randomId } from '#common/random-id.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { SuggestionComment } from '#office/model/comments/suggestion-comment.ts'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection } from '#office/model/selection/editor-state-base.ts'
import { isTrackable } from '#office/model/tracking/tracked-items.ts'
import type { TrackingIds } from '#office/model/tracking/tracking-ids.ts'
import {
  iterateRanges,
  rangesEqual,
  rangesOverlap,
  sortRanges,
  type TrackingRanges,
} from '#office/model/tracking/tracking-ranges.ts'
import {
  AddCommentTrackingStep,
  RemoveCommentTrackingStep,
} from '../comments/comment-tracking-steps.ts'
import { CommentTransform, type NewComment } from './comment-transform.ts'
import type { StepOptions } from './step-options.ts'
import { TransformError } from './transform-error.ts'

/** Content to tie to a comment, or to untie from it. */
export interface TrackingItem {
  readonly id: string
  /**
   * A flat list of starts and ends in turn: [1, 24, 30, 36] is 1 to 24 and 30 to 36.
   */
  readonly ranges: TrackingRanges
  readonly sticky?: boolean
}

type CommentFilter = (comment: SuggestionComment) => unknown

/** Ties comments to content of the document, and unties them, by steps of their own. In names, that is "tracking". */
export class TyingTransform extends CommentTransform {
  /**
   * Only narrows the type. A plain field here could be defined anew after super() and lose the
   * store set there.
   */
  declare commentStore: TrackingCommentStore

  constructor(doc: RootNode, commentStore: CommentStore, selection?: AnySelection | null) {
    super(doc, TrackingCommentStore.from(doc, commentStore), selection)
  }

  /**
   * All checks of the ranges come before the first step, so refused ranges leave no comment
   * behind.
   */
  createCommentWithRange(
    comment: NewComment,
    ranges: TrackingRanges,
    sticky = false,
    options?: StepOptions,
  ): this {
    if (ranges.length === 0) {
      throw new TransformError(
        `Empty ranges when creating comment from ${JSON.stringify(comment)}.`,
      )
    }
    const sorted = checkRanges(ranges)
    if (sticky) this.#checkSelfRanges(sorted)
    // The id is settled here, not left to createComment, because the tying step below needs the
    // same one.
    const { id = randomId() } = comment
    this.createComment({ ...comment, id }, options)
    // Throws for a comment that isn't there: no content may be tied to it.
    this.commentStore.getCommentById(id, true)
    return this.doAddCommentTracking([id], sorted, sticky, options)
  }

  /**
   * A sticky comment is tied to whole nodes. Each range is one position long, whatever the size of
   * the node: [5, 6] stands for the node that starts at 5, and there must be a trackable one.
   */
  #checkSelfRanges(ranges: TrackingRanges): void {
    for (const { from, to } of iterateRanges(ranges)) {
      if (to !== from + 1) throw new TransformError(`Invalid self tracking ranges: ${ranges}`)
      const node = this.doc.resolve(from).self
      if (!node) throw new TransformError(`Empty node at position ${from}`)
      if (!isTrackable(node)) {
        throw new TransformError(`Invalid node \`${node.name}\` at position ${from}`)
      }
    }
  }

  override removeComment(id: string, options?: StepOptions): this {
    // Has to come first: the ranges to untie are read from the stored comment, and the lookup
    // throws for an id that isn't there.
    this.clearCommentTracking(id, options)
    return super.removeComment(id, options)
  }

  resolveDiscussionsWith(filter?: CommentFilter | null, options?: StepOptions): this {
    for (const comment of this.commentStore.getAllCommentValues()) {
      const isOpen = comment.isDiscussion && comment.isOpened
      if (isOpen && (!filter || filter(comment))) this.resolveComment(comment.id, options)
    }
    return this
  }

  resolveAllDiscussions(options?: StepOptions): this {
    return this.resolveDiscussionsWith(null, options)
  }

  doAddCommentTracking(
    ids: TrackingIds,
    ranges: TrackingRanges,
    sticky = false,
    options?: StepOptions,
  ): this {
    if (ids.length === 0 || ranges.length === 0) return this
    return this.step(new AddCommentTrackingStep(this.getUserId(), ids, ranges, sticky), options)
  }

  doRemoveCommentTracking(
    ids: TrackingIds,
    ranges: TrackingRanges,
    sticky = false,
    options?: StepOptions,
  ): this {
    if (ids.length === 0 || ranges.length === 0) return this
    return this.step(new RemoveCommentTrackingStep(this.getUserId(), ids, ranges, sticky), options)
  }

  clearCommentTracking(ids: string | TrackingIds, options?: StepOptions): this {
    for (const id of [ids].flat()) {
      // Each comment has its own ranges and sticky value, so each gets its own step; one without
      // ranges gets none.
      const { ranges, sticky } = this.commentStore.getCommentById(id, true)
      this.doRemoveCommentTracking([id], ranges, sticky, options)
    }
    return this
  }

  addCommentTracking(
    ids: string | TrackingIds,
    ranges: TrackingRanges,
    options?: StepOptions,
  ): this {
    return this.handleCommentTracking(ids, ranges, true, options)
  }

  removeCommentTracking(
    ids: string | TrackingIds,
    ranges: TrackingRanges,
    options?: StepOptions,
  ): this {
    return this.handleCommentTracking(ids, ranges, false, options)
  }

  /** Comments on whole nodes need a step of their own. */
  handleCommentTracking(
    ids: string | TrackingIds,
    ranges: TrackingRanges,
    add: boolean,
    options?: StepOptions,
  ): this {
    // All ids are looked up before any step is made, so an unknown one throws with the document
    // unchanged.
    const comments = [ids].flat().map(id => this.commentStore.getCommentById(id, true))
    // Makes at most two steps, sticky comments first; an empty group makes none.
    for (const sticky of [true, false]) {
      const group = comments.filter(comment => comment.sticky === sticky).map(({ id }) => id)
      if (add) this.doAddCommentTracking(group, ranges, sticky, options)
      else this.doRemoveCommentTracking(group, ranges, sticky, options)
    }
    return this
  }

  mergeRemoveCommentTracking(items: readonly TrackingItem[], options?: StepOptions): this {
    const [first, ...others] = items
    if (!first) return this
    // Several items with equal ranges are untied together. Otherwise, as for a single item, each
    // is untied by itself, from the last to the first.
    if (others.length > 0 && others.every(({ ranges }) => rangesEqual(ranges, first.ranges))) {
      const ids = items.map(({ id }) => id)
      return this.removeCommentTracking(ids, first.ranges, options)
    }
    for (const { id, ranges } of [...items].reverse()) {
      this.removeCommentTracking(id, ranges, options)
    }
    return this
  }
}

/** The ranges by their start. */
function checkRanges(ranges: TrackingRanges): TrackingRanges {
  if (ranges.length % 2 === 1) throw new TransformError(`Odd tracking ranges: ${ranges}`)
  for (const { from, to } of iterateRanges(ranges)) {
    // Written as a negation so that NaN is refused too, along with empty and reversed ranges.
    if (!(from < to)) throw new TransformError(`Invalid tracking ranges: ${ranges}`)
  }
  if (!rangesOverlap(ranges)) return ranges
  const sorted = sortRanges(ranges)
  // Only ranges that still overlap once sorted are refused: [1, 5, 3, 8] does, as 3 lies before 5.
  if (!rangesOverlap(sorted)) return sorted
  throw new TransformError(`Invalid tracking ranges with overlaps: ${sorted}`)
}
