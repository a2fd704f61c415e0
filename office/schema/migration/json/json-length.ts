import { parseCssLength } from '#common/css-units.ts'

/** Whole px of a length as old documents store it; not-a-number when it is missing or relative. */
export function parseJsonLength(value: unknown): number {
  if (typeof value !== 'string' || !value) return Number.NaN
  const hasUnit = !/[\d\s]$/.test(value)
  return Math.floor(parseCssLength(hasUnit ? value : `${value}px`, 'px'))
}
