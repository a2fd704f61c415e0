export interface ValidationError {
  readonly message: string
}

/** What a control throws when it finds its own value wrong. Only the first message is shown. */
export class AsyncValidatorError extends Error {
  constructor(readonly errors: readonly ValidationError[]) {
    super('Async Validation Error')
  }
}
