import type { RootNode } from '../nodes/root-node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import {
  endTrackingIds,
  startTrackingIds,
  type TrackedWalkOptions,
  trackingMarkIds,
  walkTrackedItems,
} from '../tracking/tracked-items.ts'
import { commonTrackingIds, type TrackingIds } from '../tracking/tracking-ids.ts'
import { iterateRanges, type TrackingRanges, walkRanges } from '../tracking/tracking-ranges.ts'
import { emptyArray } from '../values/empty.ts'
import { unionArrays } from '../values/lists.ts'
import { type CommentMap, CommentStore } from './comment-store.ts'
import type { SuggestionComment } from './suggestion-comment.ts'

export interface FoundIds {
  readonly ids: TrackingIds
  /** the position is inside one inline node: both of its sides are the same */
  readonly whole: boolean
}

/** Finds the comments of one document root by the places that they are about. */
export abstract class DocumentComments extends CommentStore<SuggestionComment> {
  readonly doc: RootNode

  /** `doc` is needed. It is optional only because `fromJSON` has to take as little as that of the base class. */
  constructor(comments?: CommentMap<SuggestionComment>, doc?: RootNode) {
    super(comments)
    if (!doc) throw new Error('doc is not initialized.')
    this.doc = doc
  }

  get hasVisibleSuggestion(): boolean {
    return this.getAllCommentValues().some(comment => comment.isVisible && comment.isSuggestion)
  }

  commentIdsBetween(
    from: number,
    to: number,
    visit: (ids: TrackingIds, sticky: boolean) => void,
    options?: TrackedWalkOptions,
  ): void {
    walkTrackedItems(this.doc, from, to, ({ ids, sticky }) => visit(ids, sticky), options)
  }

  commentsBetween(
    from: number,
    to: number,
    visit: (comments: readonly SuggestionComment[], sticky: boolean) => void,
    options?: TrackedWalkOptions,
  ): void {
    const visitIds = (ids: TrackingIds, sticky: boolean) => {
      const comments = this.idsToComments(ids)
      if (comments.length > 0) visit(comments, sticky)
    }
    this.commentIdsBetween(from, to, visitIds, options)
  }

  /** The ids on the side of the position that the bias names. */
  findCommentIdsAt($pos: ResolvedPos, bias: number): FoundIds {
    const { parent } = $pos
    if (parent.isTextblock && !$pos.atNodeBoundary) {
      return { ids: trackingMarkIds(parent.child($pos.index())), whole: true }
    }
    if (bias > 0) {
      const after = $pos.nodeAfter
      return { ids: after ? startTrackingIds(after) : endTrackingIds(parent), whole: false }
    }
    const before = $pos.nodeBefore
    return { ids: before ? endTrackingIds(before) : startTrackingIds(parent), whole: false }
  }

  findCommentIdsUnion($pos: ResolvedPos): TrackingIds {
    const { ids, whole } = this.findCommentIdsAt($pos, -1)
    return whole ? ids : unionArrays(ids, this.findCommentIdsAt($pos, 1).ids)
  }

  getCommentsAt(pos: number, bias = 0): SuggestionComment[] {
    const $pos = this.doc.resolve(pos)
    return this.idsToComments(
      bias === 0 ? this.findCommentIdsUnion($pos) : this.findCommentIdsAt($pos, bias).ids,
    )
  }

  // Apps know this search and those below by a long name and a short one.

  getAt(pos: number, bias?: number): SuggestionComment[] {
    return this.getCommentsAt(pos, bias)
  }

  /** Comments on any content in the ranges, that of inline nodes included. */
  getCommentsInsideRanges(ranges: TrackingRanges): SuggestionComment[] {
    return this.collect(ranges, false)
  }

  getInsideRanges(ranges: TrackingRanges): SuggestionComment[] {
    return this.getCommentsInsideRanges(ranges)
  }

  getCommentsInside(from: number, to: number): SuggestionComment[] {
    return this.getCommentsInsideRanges([from, to])
  }

  getInside(from: number, to: number): SuggestionComment[] {
    return this.getCommentsInside(from, to)
  }

  /** Like `getCommentsInsideRanges`, without the content of inline nodes. */
  getCommentsBetweenRanges(ranges: TrackingRanges): SuggestionComment[] {
    return this.collect(ranges, true)
  }

  getBetweenRanges(ranges: TrackingRanges): SuggestionComment[] {
    return this.getCommentsBetweenRanges(ranges)
  }

  getCommentsBetween(from: number, to: number): SuggestionComment[] {
    return this.getCommentsBetweenRanges([from, to])
  }

  getBetween(from: number, to: number): SuggestionComment[] {
    return this.getCommentsBetween(from, to)
  }

  private collect(ranges: TrackingRanges, skipInlineContent: boolean): SuggestionComment[] {
    const found = new Set<SuggestionComment>()
    const visit = (comments: readonly SuggestionComment[]) => {
      for (const comment of comments) found.add(comment)
    }
    walkRanges(ranges, (from, to) => this.commentsBetween(from, to, visit, { skipInlineContent }))
    return [...found]
  }

  /** Comments on the content just inside both ends of every range. */
  getCommentsFittingRanges(ranges: TrackingRanges): SuggestionComment[] {
    return this.findAtEnds(ranges, 1)
  }

  getFittingRanges(ranges: TrackingRanges): SuggestionComment[] {
    return this.getCommentsFittingRanges(ranges)
  }

  getCommentsFitting(from: number, to = from): SuggestionComment[] {
    return this.getCommentsFittingRanges([from, to])
  }

  getFitting(from: number, to?: number): SuggestionComment[] {
    return this.getCommentsFitting(from, to)
  }

  /** Comments on the content just outside both ends of every range. */
  getCommentsAcrossRanges(ranges: TrackingRanges): SuggestionComment[] {
    return this.findAtEnds(ranges, -1)
  }

  getAcrossRanges(ranges: TrackingRanges): SuggestionComment[] {
    return this.getCommentsAcrossRanges(ranges)
  }

  getCommentsAcross(from: number, to: number): SuggestionComment[] {
    return this.getCommentsAcrossRanges([from, to])
  }

  getAcross(from: number, to: number): SuggestionComment[] {
    return this.getCommentsAcross(from, to)
  }

  private findAtEnds(ranges: TrackingRanges, startBias: number): SuggestionComment[] {
    let common: TrackingIds | undefined
    for (const { from, to } of iterateRanges(ranges)) {
      const { ids } = this.findCommentIdsAt(this.doc.resolve(from), startBias)
      const { ids: endIds } = this.findCommentIdsAt(this.doc.resolve(to), -startBias)
      common = commonTrackingIds(common ? commonTrackingIds(common, ids) : ids, endIds)
    }
    return this.idsToComments(common ?? emptyArray)
  }

  /** Each once, without those that the store doesn't hold. */
  idsToComments(ids: TrackingIds): SuggestionComment[] {
    return [...new Set(ids)].map(id => this.comments[id]).filter(comment => comment !== undefined)
  }
}
