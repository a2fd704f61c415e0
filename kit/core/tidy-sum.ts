import { clampValue } from './clamp-value.ts'

/**
 * Removes the rounding error of a sum, as 0.1 + 0.2 gives 0.30000000000000004: it gets as many decimals
 * as the one of its `parts` that has most. Null has none: steppers pass it while they have no value.
 */
export function tidySum(sum: number, ...parts: readonly (number | null)[]): number {
  const decimals = Math.max(0, ...parts.map(countDecimals))
  return Number.isFinite(sum) ? Number(sum.toFixed(decimals)) : sum
}

function countDecimals(value: number | null): number {
  // Floating-point numbers are exact to 15 digits; the others are rounding error.
  const [digits = '', exponent = '0'] = String(Number((value ?? 0).toPrecision(15))).split('e')
  const written = digits.split('.')[1]?.length ?? 0
  return clampValue(written - Number(exponent), 0, 100)
}
