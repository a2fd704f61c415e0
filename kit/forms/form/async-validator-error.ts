export interface ValidationError {
  readonly message: string
}

/** The message of the validator's own errors, by which a failed validation is told from other errors */
export const validationFailed = 'Async Validation Error'

/** What a control throws when it finds its own value wrong. Only the first message is shown. */
export class AsyncValidatorError extends Error {
  constructor(readonly errors: readonly ValidationError[]) {
    super(validationFailed)
  }
}
