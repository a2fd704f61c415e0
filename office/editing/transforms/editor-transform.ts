import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection } from '#office/model/selection/editor-state-base.ts'
import type { Step } from '../steps/step.ts'
import type { StepResult } from '../steps/step-result.ts'
import type { UserInfo } from './comment-transform.ts'
import { RevisionTransform } from './revision-transform.ts'

interface Announcement<Args extends unknown[]> {
  dispatch(...args: Args): void
}

/** What a transform needs of the view that it changes. */
export interface TransformView {
  readonly on: {
    readonly beforeTransformStep: Announcement<[step: Step, transform: EditorTransform]>
    readonly transformStep: Announcement<
      [step: Step, transform: EditorTransform, result: StepResult]
    >
  }
  getUserInfo(): UserInfo
  apply(transform: EditorTransform, options: ApplyOptions): unknown
}

export type ApplyOptions = Readonly<Record<string, unknown>>

/** The change that a view is about to take on. */
export class EditorTransform<V extends TransformView = TransformView> extends RevisionTransform {
  /** the view */
  readonly pm: V
  options: ApplyOptions = {}

  constructor(view: V, doc: RootNode, commentStore: CommentStore, selection?: AnySelection | null) {
    super(doc, commentStore, selection)
    this.pm = view
    this.setUserInfo(view.getUserInfo())
  }

  apply(options?: ApplyOptions): unknown {
    return this.pm.apply(this, { ...this.options, ...options })
  }

  override addStep(step: Step): StepResult {
    this.pm.on.beforeTransformStep.dispatch(step, this)
    const result = super.addStep(step)
    this.pm.on.transformStep.dispatch(step, this, result)
    return result
  }
}
