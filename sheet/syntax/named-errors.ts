/** The errors that a formula can name. */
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
