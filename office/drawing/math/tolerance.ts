const TOLERANCE = 1e-6

/** Lengths and angles that differ by no more than this come from rounding alone. */
export function isNear(a = NaN, b = NaN): boolean {
  return Math.abs(a - b) <= TOLERANCE
}

/** 1, 0 or −1, as a is greater than, near or less than b. */
export function compareNear(a: number, b: number): -1 | 0 | 1 {
  if (a - b > TOLERANCE) return 1
  return a - b < -TOLERANCE ? -1 : 0
}
