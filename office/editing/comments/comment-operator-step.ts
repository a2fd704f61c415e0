import { Step } from '../steps/step.ts'

/** A change that a user makes to the comments. */
export abstract class CommentOperatorStep extends Step {
  /** the user's number */
  readonly operator: number

  constructor(operator: number) {
    super()
    this.operator = operator
  }
}
