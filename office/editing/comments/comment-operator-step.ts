import { Step } from '../steps/step.ts'

/**
 * A change that a user, the operator, makes to the comments: to what they say (`CommentOperationStep`) or to what they are about
 * (`CommentTrackingStep`).
 */
export abstract class CommentOperatorStep extends Step {
  /** the user's number */
  readonly operator: number

  constructor(operator: number) {
    super()
    this.operator = operator
  }
}
