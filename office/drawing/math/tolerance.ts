const tolerance = 1e-6

/** Lengths and angles that differ by no more than this come from rounding alone. */
export function isNear(a = NaN, b = NaN): boolean {
  return Math.abs(a - b) <= tolerance
}
