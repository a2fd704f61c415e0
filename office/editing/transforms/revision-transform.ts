/*
 * Makes changes into suggestions and carries out the decisions on them. While revising, `step`
 * gives a step to the revision handler of its type instead of applying it. Deciding on one
 * suggestion is left to its handler as well; deciding on many sends those that need it to their
 * handlers and treats the others together: resolve, clear the tracking, then delete. Both halves
 * share the flag `#isRevising`, which is lowered for a callback or a rebasing, while real
 * deletions get past it by the option `revising: false`.
 */
import { mapValues, partition, pickBy } from 'es-toolkit'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { SuggestionComment } from '#office/model/comments/suggestion-comment.ts'
import type { Mapping } from '#office/model/maps/mapping.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { endTrackingIds, startTrackingIds } from '#office/model/tracking/tracked-items.ts'
import type { TrackingIds } from '#office/model/tracking/tracking-ids.ts'
import {
  iterateRanges,
  joinAllRanges,
  type TrackingRanges,
} from '#office/model/tracking/tracking-ranges.ts'
import { partsAroundCells } from '../steps/parts-around-cells.ts'
import { Step } from '../steps/step.ts'
import { findRevisionHandler, type RevisionHandlerClass } from '../suggestions/revision-handlers.ts'
import type { StepOptions } from './step-options.ts'
import { TrackingTransform } from './tracking-transform.ts'
import { TransformError } from './transform-error.ts'

/**
 * Any truthy answer selects the suggestion.
 */
type SuggestionFilter = (suggestion: SuggestionComment) => unknown

/** While it is revising, changes are only suggested: others decide on them. */
export class RevisionTransform extends TrackingTransform {
  #isRevising = false

  isRevising(): boolean {
    return this.#isRevising
  }

  setRevising(flag: unknown): void {
    this.#isRevising = Boolean(flag)
  }

  withoutRevising(callback: (transform: this) => void): this {
    this.#pauseRevising(() => callback(this))
    return this
  }

  /**
   * The former value comes back also when `run` throws. Nested pauses are fine: the inner one
   * finds false and leaves false. It covers synchronous work only, since the flag is back as soon
   * as `run` returns.
   */
  #pauseRevising<R>(run: () => R): R {
    const isRevising = this.#isRevising
    this.#isRevising = false
    try {
      return run()
    } finally {
      this.#isRevising = isRevising
    }
  }

  /** A plain flag stands for the option `revising`. */
  override step(step: Step, options?: StepOptions | boolean): this {
    const given = typeof options === 'boolean' ? { revising: options } : options
    // The option can only switch revising off: `step(step, true)` on a transform that isn't
    // revising still applies the step directly. A step that a handler passes to `step` without
    // `revising: false` comes by here again.
    if (!this.#isRevising || given?.revising === false) return super.step(step, given)
    this.getRevisionHandler(step.stepType).exec(this, step, given)
    return this
  }

  /**
   * Where the paragraph is suggested to be joined to those before it, the second half gets the look of the first of these: it
   * becomes part of that one.
   */
  override split(
    pos: number,
    depth?: number,
    typeAfter?: NodeType | null,
    attrsAfter?: AttrValues | null,
  ): this {
    const { parent } = this.doc.resolve(pos)
    // A type that the caller chose is left alone, and so is any split outside of revising.
    const joined = this.#isRevising && !typeAfter ? this.#findJoined(pos) : parent
    if (joined === parent) return super.split(pos, depth, typeAfter, attrsAfter)
    // Attributes of the split paragraph that the first one lacks become null instead of staying.
    // With `{ align: 'right', indent: 2 }` here and `{ align: 'left' }` there, the look is `{
    // align: 'left', indent: null }`. Names that start with `tracking` are left out, or the new
    // half would carry the tracking of the first paragraph. `attrsAfter` still wins over all of
    // it.
    const look = pickBy(
      { ...mapValues(parent.attrs, () => null), ...joined.attrs },
      (_, name) => !name.startsWith('tracking'),
    )
    return super.split(pos, depth, joined.type, { ...look, ...attrsAfter })
  }

  /** The paragraph that stays when all joins that are suggested are made. */
  #findJoined(pos: number): Node {
    const isGone = (ids: TrackingIds) =>
      ids.some(id => {
        // An id without a comment, or with one that is resolved already, doesn't count.
        const comment = this.commentStore.getCommentById(id)
        return comment?.isOpened && comment.isDeletion
      })
    const $pos = this.doc.resolve(pos)
    const level = $pos.depth - 1
    const siblings = $pos.node(level)
    let block = $pos.parent
    // Walks back as long as both sides of the border are marked as deleted. For paragraphs A, B
    // and C with `pos` in C, this ends at A if both borders are marked, and at B if only the one
    // between B and C is.
    for (let index = $pos.index(level) - 1; index >= 0; index--) {
      const before = siblings.child(index)
      const isJoined =
        before.isTextblock && isGone(startTrackingIds(block)) && isGone(endTrackingIds(before))
      if (!isJoined) break
      block = before
    }
    return block
  }

  /**
   * Revising is off during the whole rebasing and has its former value afterwards, even if a step
   * fails and throws.
   */
  override cherryPick(...args: Parameters<TrackingTransform['cherryPick']>): Mapping {
    return this.#pauseRevising(() => super.cherryPick(...args))
  }

  getRevisionHandler(stepId: string): RevisionHandlerClass {
    return findRevisionHandler(Step.normalizeStepId(stepId))
  }

  acceptSuggestion(id: string, options?: StepOptions): this {
    return this.handleSuggestion(id, true, options)
  }

  rejectSuggestion(id: string, options?: StepOptions): this {
    return this.handleSuggestion(id, false, options)
  }

  handleSuggestion(id: string, accept: boolean, options?: StepOptions): this {
    const comment = this.commentStore.getCommentById(id, true)
    if (!comment.isSuggestion) {
      throw new TransformError(`Comment with given id \`${id}\` is not a suggestion.`)
    }
    const handler = this.#handlerOf(comment)
    // A handler reports failure by a falsy result, which becomes an error here, so callers need
    // not check.
    const isDone = accept ? handler.accept(this, id, options) : handler.reject(this, id, options)
    if (isDone) return this
    throw new TransformError(`Failed to ${accept ? 'accept' : 'reject'} suggestion \`${id}\`.`)
  }

  #handlerOf(suggestion: SuggestionComment): RevisionHandlerClass {
    return this.getRevisionHandler(suggestion.getSuggestionStepId() ?? '')
  }

  acceptSuggestionsWith(filter?: SuggestionFilter | null, options?: StepOptions): this {
    return this.#decide(filter, true, options)
  }

  rejectSuggestionsWith(filter?: SuggestionFilter | null, options?: StepOptions): this {
    return this.#decide(filter, false, options)
  }

  /** What was decided before stays so, even if it kept its ranges. */
  #decide(
    filter: SuggestionFilter | null | undefined,
    accept: boolean,
    options: StepOptions | undefined,
  ): this {
    // Tells whose content disappears: that of deletions when accepting, that of insertions when
    // rejecting.
    const isGone = (comment: SuggestionComment) =>
      accept ? comment.isDeletion : comment.isInsertion
    const undecided = this.commentStore
      .getAllCommentValues()
      .filter(comment => comment.isSuggestion && comment.isOpened && (!filter || filter(comment)))
    // Texts are deleted all at once, below. But objects and cells go whole, and accepted cells get their new look: that is
    // left to the handler of each.
    const hasOwnWay = (comment: SuggestionComment) =>
      isGone(comment)
        ? comment.sticky || this.#handlerOf(comment).deletesMoreThanContent
        : accept && comment.getSuggestionInfo()?.cells !== undefined
    const [objects, texts] = partition(undecided, hasOwnWay)
    // The last first, as if they were undone.
    for (const { id } of objects.reverse()) this.handleSuggestion(id, accept, options)
    // Read anew, since handling the objects has applied steps: ranges from before would count in
    // an older document.
    const decided = texts.map(({ id }) => this.commentStore.getCommentById(id, true))
    const gone = decided.filter(isGone)
    // With `keepResolvedTracking`, only suggestions whose content is deleted lose their tracking;
    // the others are resolved but keep it.
    const untracked = options?.keepResolvedTracking ? gone : decided
    return this.handleSuggestionsWith(
      decided.map(({ id }) => id),
      untracked.map(({ id }) => id),
      joinAllRanges(gone.map(({ ranges }) => ranges)),
      options,
    )
  }

  acceptAllSuggestions(options?: StepOptions): this {
    return this.acceptSuggestionsWith(null, options)
  }

  acceptAllInsertions(options?: StepOptions): this {
    return this.acceptSuggestionsWith(({ isInsertion }) => isInsertion, options)
  }

  acceptAllDeletions(options?: StepOptions): this {
    return this.acceptSuggestionsWith(({ isDeletion }) => isDeletion, options)
  }

  rejectAllSuggestions(options?: StepOptions): this {
    return this.rejectSuggestionsWith(null, options)
  }

  rejectAllInsertions(options?: StepOptions): this {
    return this.rejectSuggestionsWith(({ isInsertion }) => isInsertion, options)
  }

  /**
   * The content stays, so nothing is deleted: the suggestions are resolved and, without
   * `keepResolvedTracking`, untracked.
   */
  rejectAllDeletions(options?: StepOptions): this {
    return this.rejectSuggestionsWith(({ isDeletion }) => isDeletion, options)
  }

  /**
   * `ranges` are used as given, without mapping, after the comments are resolved and untracked.
   * They must therefore count in the document as it is then.
   */
  handleSuggestionsWith(
    resolveIds: TrackingIds,
    untrackIds: TrackingIds,
    ranges: TrackingRanges,
    options?: StepOptions,
  ): this {
    for (const id of resolveIds) this.resolveComment(id, options)
    return this.clearCommentTracking(untrackIds, options).deleteTrackingContentInsideRanges(
      ranges,
      options,
    )
  }

  /** Deletes for real, also while revising. */
  deleteTrackingContent(from: number, to: number, options?: StepOptions): this {
    // The last part goes first, so that the positions of the earlier ones still hold. Of 2–5 and
    // 9–12, deleting 2–5 first would move the other to 6–9.
    for (const part of partsAroundCells(this.doc, from, to).toReversed()) {
      const step = this.getReplaceStep(part.from, part.to)
      if (!step) continue
      const copy = step.deepCopy(this.schema, { target: 'replace' })
      // `revising: false` comes after the spread, so that the caller's options can't turn the
      // deletion into a suggestion.
      this.step(copy, { ...options, revising: false })
    }
    return this
  }

  deleteTrackingContentInsideRanges(ranges: TrackingRanges, options?: StepOptions): this {
    // Backwards here too: deleting a range leaves those before it where they are.
    for (const { from, to } of iterateRanges(ranges, { reversed: true })) {
      this.deleteTrackingContent(from, to, options)
    }
    return this
  }
}
