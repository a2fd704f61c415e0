/**
 * The errors that a formula can name, as texts: who reads files needs no more of them. The engine has others that only
 * it gives (`error-values.ts`).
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
