/** What a formula shows instead of a value. There are only those below: compare by identity. */
class ErrorValue {
  // Keeps the compiler from taking any other object with a message for one.
  declare private readonly isErrorValue: true

  constructor(readonly message: string) {}
}

export type { ErrorValue }

const nullError = new ErrorValue('#NULL!')
export const div0 = new ErrorValue('#DIV/0!')
export const valueError = new ErrorValue('#VALUE!')
export const refError = new ErrorValue('#REF!')
export const nameError = new ErrorValue('#NAME?')
export const numError = new ErrorValue('#NUM!')
export const naError = new ErrorValue('#N/A')
export const spillError = new ErrorValue('#SPILL!')
export const formulaError = new ErrorValue('#ERROR!')
export const calcError = new ErrorValue('#CALC!')
const gettingData = new ErrorValue('#GETTING_DATA')
export const loadingError = new ErrorValue('#LOADING!')

export const errorsByText: ReadonlyMap<string, ErrorValue> = new Map(
  [
    nullError,
    div0,
    valueError,
    refError,
    nameError,
    numError,
    naError,
    spillError,
    formulaError,
    calcError,
    gettingData,
    loadingError,
  ].map(one => [one.message, one]),
)

export function isError(candidate: unknown): candidate is ErrorValue {
  return candidate instanceof ErrorValue
}
