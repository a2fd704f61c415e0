/** Nothing for what isn't a finite number; unlike `Number`, also for null and the empty text. */
export function toFiniteNumber(value: unknown): number | undefined {
  if (typeof value !== 'number' && !value) return undefined
  const number = Number(value)
  return Number.isFinite(number) ? number : undefined
}

/**
 * −1, 1 or, where zero is allowed, 0. Any other value takes the fallback's sign, or else 0 where that is allowed,
 * and 1 where not.
 */
export function signOf(value: unknown, allowZero?: false, fallback?: unknown): -1 | 1
export function signOf(value: unknown, allowZero?: boolean, fallback?: unknown): -1 | 0 | 1
export function signOf(value: unknown, allowZero = false, fallback?: unknown): -1 | 0 | 1 {
  if (typeof value === 'number') {
    if (value < 0) return -1
    if (value > 0) return 1
    if (value === 0 && allowZero) return 0
  }
  if (typeof fallback === 'number') return signOf(fallback, allowZero)
  return allowZero ? 0 : 1
}

/** of px or degrees: nobody sees it, and rounding makes no more */
const unseen = 1e-6

/** Whether two lengths or angles look the same. A missing one is near to nothing. */
export function isNear(a = NaN, b = NaN): boolean {
  return Math.abs(a - b) <= unseen
}

/** The sign of a − b, or 0 within the tolerance. */
export function compareFloat(a: number, b: number, tolerance = unseen): -1 | 0 | 1 {
  const difference = a - b
  if (difference > tolerance) return 1
  return difference < -tolerance ? -1 : 0
}

/** True of "3" as well as of 3. */
export function isIntegerLike(value: unknown): boolean {
  return Number.isInteger(Number(value))
}
