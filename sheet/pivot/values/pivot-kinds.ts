/** What the values of a column are, all of them. */
export const PivotFieldType = { number: 0, datetime: 1, text: 2 } as const
/**
 * The union of 0, 1 and 2, named as the object so that one import serves as both.
 */
export type PivotFieldType = (typeof PivotFieldType)[keyof typeof PivotFieldType]

/** Finest first */
export const datetimeGroupLevels = [
  'seconds',
  'minutes',
  'hours',
  'days',
  'months',
  'quarters',
  'years',
] as const
export type DatetimeGroupLevel = (typeof datetimeGroupLevels)[number]

/**
 * Narrows a name of unknown origin. The list is widened because `includes` on a tuple of literals
 * takes only those literals.
 */
export function isDatetimeGroupLevel(name: unknown): name is DatetimeGroupLevel {
  return (datetimeGroupLevels as readonly unknown[]).includes(name)
}

export type PivotAggregation =
  | 'sum'
  | 'avg'
  /** of numbers */
  | 'count'
  /** of all that isn't empty */
  | 'countA'
  | 'max'
  | 'min'
  | 'product'
  | 'stdDev'
  | 'stdDevP'
  | 'var'
  | 'varP'

/**
 * Both the type and the check below derive from this list, so a name added here is known to both.
 */
const showAs = [
  'normal',
  'percentOfTotal',
  'percentOfRow',
  'percentOfCol',
  'percentOfParentRow',
  'percentOfParentCol',
  'index',
] as const
export type PivotShowAs = (typeof showAs)[number]

export function isPivotShowAs(name: unknown): name is PivotShowAs {
  return (showAs as readonly unknown[]).includes(name)
}
