import type { Mappable } from '../maps/mappable.ts'
import { ReplacePosMap } from '../maps/replace-pos-map.ts'
import type { StepMap } from '../maps/step-map.ts'
import type { RootNode } from '../nodes/root-node.ts'
import { insertedRangesOf } from '../tracking/changed-ranges.ts'
import { trackingMarkIds } from '../tracking/tracked-items.ts'
import type { TrackingIds } from '../tracking/tracking-ids.ts'
import { iterateRanges, type TrackingRanges } from '../tracking/tracking-ranges.ts'
import { buildTrackingRangesMap } from './collect-trackings.ts'
import type { CommentJson } from './comment.ts'
import { type CommentMap, CommentStore } from './comment-store.ts'
import { DocumentComments } from './document-comments.ts'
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

type SuggestionMap = CommentMap<SuggestionComment>

/** Ties the comments of one document root to the content that carries their ids there, and keeps them so through changes. */
export class TrackingCommentStore extends DocumentComments {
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
