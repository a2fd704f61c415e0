/** How rules compare a cell with one value or two, in the order that files count them in. */
export const comparisons: readonly string[] = [
  'between',
  'notBetween',
  'equal',
  'notEqual',
  'greaterThan',
  'lessThan',
  'greaterThanOrEqual',
  'lessThanOrEqual',
]
