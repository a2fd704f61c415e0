import type { Mappable } from '../maps/mappable.ts'
import { ReplacePosMap } from '../maps/replace-pos-map.ts'
import type { StepMap } from '../maps/step-map.ts'
import type { RootNode } from '../nodes/root-node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { insertedRangesOf } from '../tracking/changed-ranges.ts'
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
import { buildTrackingRangesMap } from './collect-trackings.ts'
import type { CommentJson } from './comment.ts'
import { type CommentMap, CommentStore } from './comment-store.ts'
import { SuggestionComment } from './suggestion-comment.ts'

/** A step of a change. Its name says whether it matters to comments. */
interface NamedStep {
  is(name: string): boolean
}

/** Ties comments to content, or unties them. */
interface CommentTracking extends NamedStep {
  readonly ids: TrackingIds
  /** the ranges are whole nodes, commented on as objects */
  readonly sticky: boolean
  /** the parts of the document that the step really ties or unties */
  collectTrackingRanges(doc: RootNode): TrackingRanges
}

/** Steps with the states around them. */
export interface StepSequence {
  readonly steps: readonly NamedStep[]
  readonly posMaps: readonly StepMap[]
  /** the documents before each step */
  readonly docs: readonly RootNode[]
  /** the document after the last one */
  readonly doc: RootNode
}

export interface FoundIds {
  readonly ids: TrackingIds
  /** the position is inside one inline node: both of its sides are the same */
  readonly whole: boolean
}

type SuggestionMap = CommentMap<SuggestionComment>

/** The comments of one document root, each with the content that carries its id there. */
export class TrackingCommentStore extends CommentStore<SuggestionComment> {
  readonly doc: RootNode

  /** `doc` is needed. It is optional only because `fromJSON` has to take as little as that of the base class. */
  constructor(comments?: SuggestionMap, doc?: RootNode) {
    super(comments)
    if (!doc) throw new Error('doc is not initialized.')
    this.doc = doc
  }

  static readonly buildTrackingRangesMap = buildTrackingRangesMap

  static override createComment(json: CommentJson): SuggestionComment {
    return SuggestionComment.fromJSON(json) as SuggestionComment
  }

  static override fromJSON(
    list?: readonly CommentJson[] | null,
    doc?: RootNode,
  ): TrackingCommentStore {
    return new this(this.readComments(list) as SuggestionMap, doc).init()
  }

  static fromCommentStore(store: CommentStore, doc: RootNode): TrackingCommentStore {
    return this.fromJSON(store.toJSON(), doc)
  }

  /** The store itself if it is already the document's. */
  static from(
    doc: RootNode,
    comments?: CommentStore | readonly CommentJson[] | null,
  ): TrackingCommentStore {
    if (!(comments instanceof CommentStore)) return this.fromJSON(comments, doc)
    if (comments instanceof TrackingCommentStore && comments.doc === doc) return comments
    return this.fromCommentStore(comments, doc)
  }

  /** Reads from the document what each comment is about. */
  init(): this {
    if (this.getCommentCount() === 0) return this
    const trackings = buildTrackingRangesMap([{ fragment: this.doc.content }])
    return this.updateCommentsMapped(comment => {
      const tracking = trackings.get(comment.id)
      return tracking ? comment.withTracking(tracking) : comment
    })
  }

  /** Has nothing to check, as no invalid store can be made. */
  assertValid(): void {}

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

  updateDoc(doc: RootNode): this {
    return doc === this.doc ? this : this.with({ doc })
  }

  updateComments(comments: SuggestionMap): this {
    return this.with({ comments })
  }

  updateCommentsMapped(map: (comment: SuggestionComment) => SuggestionComment): this {
    const comments: Record<string, SuggestionComment> = Object.create(null)
    let isChanged = false
    for (const [id, comment] of Object.entries(this.comments)) {
      comments[id] = map(comment)
      if (comments[id] !== comment) isChanged = true
    }
    return isChanged ? this.updateComments(comments) : this
  }

  /** Moves all ranges along with a change. The store's document has to be the one after it. */
  mapPos(map: Mappable): this {
    if (!map.isMappable()) return this
    // Moved content may have been a part of a range, whose ends don't tell where it went.
    if (!(map instanceof ReplacePosMap)) return this.init()
    const inserted = insertedRangesOf(map)
    const enclosed = [...iterateRanges(inserted)].map(({ from, to }) => ({
      from,
      to,
      ids: this.findEnclosingIds(from, to),
    }))
    return this.updateCommentsMapped(comment => {
      const isInside = enclosed.some(({ ids }) => ids.includes(comment.id))
      if (!isInside) return comment.mapRanges(map, inserted)
      const outside = enclosed.filter(({ ids }) => !ids.includes(comment.id))
      return comment.mapRanges(
        map,
        outside.flatMap(({ from, to }) => [from, to]),
      )
    })
  }

  /** What is put into an inline node with content of its own belongs to that node's comments. */
  private findEnclosingIds(from: number, to: number): TrackingIds {
    const $from = this.doc.resolve(from)
    const depth = $from.commonDepth(this.doc.resolve(to))
    const ids: string[] = []
    for (let level = 1; level <= depth; level++) {
      const node = $from.node(level)
      if (node.isInline) ids.push(...trackingMarkIds(node))
    }
    return ids
  }

  mapStep(step: NamedStep): this {
    if (!isCommentTracking(step)) return this
    return this.mapCommentRanges(
      step.ids,
      step.collectTrackingRanges(this.doc),
      step.sticky,
      step.is('addCommentTracking'),
    )
  }

  /** The store for the document after a step. */
  mapChange(doc: RootNode, step: NamedStep, map: Mappable = ReplacePosMap.empty): this {
    return this.updateDoc(doc).mapStep(step).mapPos(map)
  }

  mapTransform({ steps, posMaps, docs, doc }: StepSequence): this {
    return steps.reduce<this>(
      (store, step, i) => store.mapChange(docs[i + 1] ?? doc, step, posMaps[i]),
      this,
    )
  }

  mapCommentRanges(ids: TrackingIds, ranges: TrackingRanges, sticky: boolean, add: boolean): this {
    if (ids.length === 0 || ranges.length === 0) return this
    return this.updateCommentsMapped(comment => {
      if (!ids.includes(comment.id)) return comment
      return add ? comment.addRanges(ranges, sticky) : comment.removeRanges(ranges, sticky)
    })
  }
}

/** By name: whoever only reads comments does without the code of steps. */
function isCommentTracking(step: NamedStep): step is CommentTracking {
  return step.is('addCommentTracking') || step.is('removeCommentTracking')
}
