import type { SuggestionComment } from '#office/model/comments/suggestion-comment.ts'
import type { TrackingRanges } from '#office/model/tracking/tracking-ranges.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import type { Step } from '../steps/step.ts'
import { SuggestionHandler } from './suggestion-handler.ts'

/** Typing, deleting and pasting: the new content goes behind the old, which stays. */
export class ReplaceSuggestionHandler extends SuggestionHandler {
  /** Inside one's own insertion there is nothing to suggest. */
  override convertInsertionStep(step: Step): Step | null {
    if (!(step instanceof ReplaceStep)) return step
    const { from, to, slice } = step
    const fitting = this.commentStore.getCommentsFitting(from, to)
    if (fitting.some(comment => comment.isSelfInsertion(this.uid))) return step
    return this.tr.getReplaceStep(to, to, slice)
  }

  override matchSelfSuggestion(
    [from, to]: TrackingRanges,
    bias: number,
    insertion: boolean,
  ): SuggestionComment | null {
    if (from === undefined || to === undefined) return null
    return this.doMatchSelfSuggestion(from, to, bias, insertion)
  }

  /** Looks on the side that the bias names first, then on the other, then in between. */
  doMatchSelfSuggestion(
    from: number,
    to: number,
    bias: number,
    insertion: boolean,
  ): SuggestionComment | null {
    const store = this.commentStore
    const before = store.getCommentsAt(from, -1)
    const after = store.getCommentsAt(to, 1)
    const sides = bias > 0 ? [...after, ...before] : [...before, ...after]
    const candidates = [...sides, ...store.getCommentsBetween(from, to)]
    const isOwn = (comment: SuggestionComment) =>
      insertion ? comment.isSelfInsertion(this.uid) : comment.isSelfDeletion(this.uid)
    return candidates.find(comment => !comment.sticky && isOwn(comment)) ?? null
  }
}
