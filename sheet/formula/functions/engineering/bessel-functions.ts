/*
 * Bessel functions of whole orders from 0 on, good to the last digits that formulas show. Their numbers
 * are found from those of the neighbouring orders, always in the direction in which errors shrink.
 */

const eulerGamma = 0.5772156649015329
/** Smaller addends don't reach a number's last digit. */
const precision = 1e-17
/** Beyond this, the next numbers of a series may be too large for any number. */
const almostTooLarge = 1e250

/** The Bessel function of the first kind */
export function getBesselJ(x: number, order: number): number {
  const height = listBesselJ(Math.abs(x), order)[order]!
  return x < 0 && order % 2 === 1 ? -height : height
}

/** The Bessel function of the second kind, for x above 0 */
export function getBesselY(x: number, order: number): number {
  if (x <= 0) return Number.NaN
  // Neumann's series over the functions of the first kind
  const js = listBesselJ(x, 1)
  const logarithm = Math.log(x / 2) + eulerGamma
  let first = logarithm * js[0]!
  let second = (logarithm - 1) * js[1]! - js[0]! / x
  for (let k = 1; 2 * k + 1 < js.length; k++) {
    const sign = k % 2 === 0 ? -1 : 1
    first += (2 * sign * js[2 * k]!) / k
    second += (sign * (2 * k + 1) * js[2 * k + 1]!) / (k * (k + 1))
  }
  return climb((2 / Math.PI) * first, (2 / Math.PI) * second, order, (low, high, k) => {
    return ((2 * k) / x) * high - low
  })
}

/** The modified Bessel function of the first kind */
export function getBesselI(x: number, order: number): number {
  const half = x / 2
  let term = 1
  for (let k = 1; k <= order; k++) term *= half / k
  let sum = term
  for (let k = 1; Math.abs(term) > Math.abs(sum) * precision; k++) {
    term *= (half * half) / (k * (k + order))
    sum += term
  }
  return sum
}

/** The modified Bessel function of the second kind, for x above 0 */
export function getBesselK(x: number, order: number): number {
  if (x <= 0) return Number.NaN
  // Both orders are integrals over t, of e^(-x cosh t) and of that times cosh t. These fall so fast that a sum over equal
  // steps is exact.
  const step = Math.min(0.1, 0.5 / Math.sqrt(x))
  let first = 0.5
  let second = 0.5
  for (let t = step, addend = 1; addend > second * precision; t += step) {
    const rise = Math.cosh(t)
    const height = Math.exp(-x * (rise - 1))
    addend = height * rise
    first += height
    second += addend
  }
  const scale = step * Math.exp(-x)
  return climb(scale * first, scale * second, order, (low, high, k) => {
    return ((2 * k) / x) * high + low
  })
}

/** Goes up to an order from the values of the orders 0 and 1. */
function climb(
  zeroth: number,
  first: number,
  order: number,
  getNext: (low: number, high: number, k: number) => number,
): number {
  if (order === 0) return zeroth
  let low = zeroth
  let high = first
  for (let k = 1; k < order && Number.isFinite(high); k++)
    [low, high] = [high, getNext(low, high, k)]
  return high
}

/** The values of the first kind by order, up to where they are too small to matter */
function listBesselJ(x: number, order: number): Float64Array {
  const largest = Math.max(x, order)
  // Beyond the order x the values fall to nothing within some multiples of ∛x. The last order is even.
  const end = 2 * Math.ceil((largest + 20 * Math.cbrt(largest) + 20) / 2)
  const heights = new Float64Array(end + 1)
  if (x * x < precision) {
    // So near to 0 only the first addend of each series counts, and the quotients below would be too large.
    heights[0] = 1
    for (let k = 1; k <= end; k++) heights[k] = (heights[k - 1]! * x) / (2 * k)
    return heights
  }
  // Miller's algorithm: down from any start value. J0 + 2 J2 + 2 J4 + … is 1, so that sum tells how much too large all are.
  heights[end - 1] = 1
  let sum = 0
  for (let k = end - 1; k > 0; k--) {
    heights[k - 1] = ((2 * k) / x) * heights[k]! - heights[k + 1]!
    if (Math.abs(heights[k - 1]!) > almostTooLarge) {
      // Those of a million orders would be scaled again and again, but most are 0 soon.
      for (let at = k - 1; heights[at] !== 0; at++) heights[at]! /= almostTooLarge
      sum /= almostTooLarge
    }
    if (k % 2 === 1) sum += (k === 1 ? 1 : 2) * heights[k - 1]!
  }
  return heights.map(height => height / sum)
}
