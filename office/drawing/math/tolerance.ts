const tolerance = 1e-6

/** Whether two lengths or angles differ by no more than what rounding does. A missing one is near to nothing. */
export function isNear(a = NaN, b = NaN): boolean {
  return Math.abs(a - b) <= tolerance
}
