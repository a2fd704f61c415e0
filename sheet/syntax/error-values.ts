/** What a formula shows instead of a value. There are only those below: compare by identity. */
class ErrorValue {
  // Keeps the compiler from taking any other object with a message for one.
  declare private readonly isErrorValue: true

  constructor(readonly message: string) {}
}

export type { ErrorValue }

// Import them together, as `errors`: `errors.value` says what `value` alone wouldn't.
export const div0 = new ErrorValue('#DIV/0!')
export const value = new ErrorValue('#VALUE!')
export const ref = new ErrorValue('#REF!')
export const name = new ErrorValue('#NAME?')
export const num = new ErrorValue('#NUM!')
export const na = new ErrorValue('#N/A')
export const spill = new ErrorValue('#SPILL!')
export const error = new ErrorValue('#ERROR!')
export const calc = new ErrorValue('#CALC!')
export const loading = new ErrorValue('#LOADING!')

export const errorsByText: ReadonlyMap<string, ErrorValue> = new Map(
  [
    new ErrorValue('#NULL!'),
    new ErrorValue('#GETTING_DATA'),
    ...[div0, value, ref, name, num, na, spill, error, calc, loading],
  ].map(one => [one.message, one]),
)

export function isError(candidate: unknown): candidate is ErrorValue {
  return candidate instanceof ErrorValue
}
