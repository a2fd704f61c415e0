import type { ErrorValue } from '../../syntax/error-values.ts'

/** Why a formula has no value. */
export class FormulaErrorValue {
  readonly err: ErrorValue

  constructor(err: ErrorValue) {
    this.err = err
  }

  /** What readers of the formula get instead of a value. */
  getValue(): ErrorValue {
    return this.err
  }
}
