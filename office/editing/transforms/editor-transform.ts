import type { CommentStore } from '#office/model/comments/comment-store.ts'
import { mixinValue } from '#office/model/mixins/mixin.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection } from '#office/model/selection/editor-state-base.ts'
import type { Step } from '../steps/step.ts'
import type { StepResult } from '../steps/step-result.ts'
import { AppliedSteps } from './applied-steps.ts'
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
  /** the view, by the name that apps know */
  readonly pm: V
  options: ApplyOptions = {}
  #isRefused = false
  /** how many methods have called each other */
  #depth = 0

  constructor(view: V, doc: RootNode, commentStore: CommentStore, selection?: AnySelection | null) {
    super(doc, commentStore, selection)
    EditorTransform.#watchRefusals()
    this.pm = view
    this.setUserInfo(view.getUserInfo())
  }

  /**
   * Any method may refuse a change, by its own checks or by the model's. Operations are installed as their modules load: each
   * new transform looks for those that aren't watched yet.
   */
  static #watchRefusals(): void {
    let members: object = RevisionTransform.prototype
    for (; members !== AppliedSteps.prototype; members = Object.getPrototypeOf(members)) {
      for (const name of Object.getOwnPropertyNames(members)) {
        if (Object.hasOwn(this.prototype, name)) continue
        const value: unknown = Object.getOwnPropertyDescriptor(members, name)?.value
        if (typeof value !== 'function') continue
        mixinValue(this, name, function (this: EditorTransform, ...args: unknown[]) {
          return this.#watch(() => Reflect.apply(value, this, args))
        })
      }
    }
  }

  #watch<R>(run: () => R): R {
    this.#depth++
    try {
      return run()
    } catch (error) {
      // Whoever called the inner ones may have another way.
      if (this.#depth === 1) this.#isRefused = true
      throw error
    } finally {
      this.#depth--
    }
  }

  /** Whether a change has thrown. What was done before it is only half of what somebody wanted. */
  get isRefused(): boolean {
    return this.#isRefused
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
