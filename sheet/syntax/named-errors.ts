/**
 * The errors that can be written in a formula, as texts, which is all that the converter needs. The engine's own, with
 * those that only it gives, are in `error-values.ts`.
 */
export const namedErrors: readonly string[] = [
  '#DIV/0!',
  '#N/A',
  '#NAME?',
  '#NULL!',
  '#NUM!',
  '#REF!',
  '#VALUE!',
  '#CALC!',
  '#SPILL!',
  '#GETTING_DATA',
]
