import type { SuggestionComment } from '#office/model/comments/suggestion-comment.ts'
import type { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Step } from '../steps/step.ts'
import type { RevisionTransform } from '../transforms/revision-transform.ts'
import type { StepOptions } from '../transforms/step-options.ts'

/**
 * Makes steps while changes are only suggested, and carries out what is decided on a suggestion. This one
 * is for steps that can't be suggested: it applies them.
 */
export class SuggestionExecutor {
  /**
   * Whether more than the content goes when a change is taken out, such as the width of a column. Where many suggestions are
   * decided at once, their texts are deleted together, but the suggestions of such a class are decided one by one.
   */
  static readonly deletesMoreThanContent: boolean = false

  readonly tr: RevisionTransform

  constructor(tr: RevisionTransform) {
    this.tr = tr
  }

  static exec(tr: RevisionTransform, step: Step, options?: StepOptions): boolean {
    return new this(tr).exec(step, options)
  }

  static accept(tr: RevisionTransform, id: string, options?: StepOptions): boolean {
    return new this(tr).accept(id, options)
  }

  static reject(tr: RevisionTransform, id: string, options?: StepOptions): boolean {
    return new this(tr).reject(id, options)
  }

  get doc(): RootNode {
    return this.tr.doc
  }

  get commentStore(): TrackingCommentStore {
    return this.tr.commentStore
  }

  get uid(): number {
    return this.tr.getUserId()
  }

  /** Applies the step as it is. */
  step(step: Step, options?: StepOptions): void {
    this.tr.step(step, { ...options, revising: false })
  }

  exec(step: Step, options?: StepOptions): boolean {
    this.step(step, options)
    return true
  }

  accept(id: string, options?: StepOptions): boolean {
    return this.handleSuggestionId(id, true, options)
  }

  reject(id: string, options?: StepOptions): boolean {
    return this.handleSuggestionId(id, false, options)
  }

  handleSuggestionId(id: string, accept: boolean, options?: StepOptions): boolean {
    const comment = this.commentStore.getCommentById(id)
    return comment !== undefined && this.handleSuggestion(comment, accept, options)
  }

  /** False when there is nothing to decide on. */
  handleSuggestion(comment: SuggestionComment, _accept: boolean, options?: StepOptions): boolean {
    if (!comment.isSuggestion) return false
    this.tr.resolveComment(comment.id, options)
    return true
  }
}
