/**
 * How a formula's result is to be shown when its cell has no format of its own. Positive hints are ids
 * of the workbook's number formats; 0 is none.
 */
export const FormatHint = {
  DATETIME: -1,
  DATE: -2,
  TIME: -3,
  CURRENCY: -4,
  PERCENTAGE: -5,
} as const
export type FormatHint = (typeof FormatHint)[keyof typeof FormatHint]

export function isDateHint(hint: number | undefined): boolean {
  return hint === FormatHint.DATE
}
