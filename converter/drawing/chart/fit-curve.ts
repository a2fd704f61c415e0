/** Smaller factors are what rounding leaves of 0. */
const leastFactor = 1e-9

/** Office programs allow no more. */
const mostPowers = 6

/** A sum of powers of x. */
export interface Polynomial {
  readonly valueAt: (x: number) => number
  /** of each power, from x⁰ on */
  readonly factors: readonly number[]
}

/**
 * The polynomial that comes nearest to the points; undefined where they are too few for it. With `start` it
 * has that value at 0.
 */
export function fitCurve(
  points: readonly (readonly [x: number, y: number])[],
  order: number,
  start?: number,
): Polynomial | undefined {
  const isFree = start === undefined
  const least = isFree ? 0 : 1
  const size = Math.max(1, Math.min(mostPowers, Math.round(order))) + 1 - least
  if (points.length < size) return undefined
  // Powers of numbers near 1 keep their digits.
  const middle = isFree ? points.reduce((sum, [x]) => sum + x, 0) / points.length : 0
  const reach = points.reduce((most, [x]) => Math.max(most, Math.abs(x - middle)), 0) || 1
  const scaled = (x: number) => (x - middle) / reach
  const rows = Array.from({ length: size }, () => new Array<number>(size + 1).fill(0))
  for (const [x, y] of points) {
    const powers = Array.from({ length: size }, (_, power) => scaled(x) ** (power + least))
    rows.forEach((row, at) => {
      powers.forEach((power, column) => {
        row[column]! += powers[at]! * power
      })
      row[size]! += powers[at]! * (y - (start ?? 0))
    })
  }
  const solved = solve(rows)
  if (!solved) return undefined
  const all = isFree ? solved : [start, ...solved]
  return {
    valueAt: x => all.reduceRight((sum, factor) => sum * scaled(x) + factor, 0),
    factors: unscale(all, middle, reach),
  }
}

/** Turns the factors of a polynomial in (x - middle) / reach into those of the same one in x. */
function unscale(scaled: readonly number[], middle: number, reach: number): number[] {
  const factors = new Array<number>(scaled.length).fill(0)
  for (const factor of scaled.toReversed()) {
    for (let power = factors.length - 1; power >= 0; power--) {
      factors[power] = ((factors[power - 1] ?? 0) - factors[power]! * middle) / reach
    }
    factors[0]! += factor
  }
  return factors
}

/** Solves linear equations by elimination. Each row has the factors and, at its end, the sum. */
function solve(rows: number[][]): number[] | undefined {
  const size = rows.length
  for (let at = 0; at < size; at++) {
    const largest = rows
      .slice(at)
      .reduce((best, row) => (Math.abs(row[at]!) > Math.abs(best[at]!) ? row : best))
    if (Math.abs(largest[at]!) < leastFactor) return undefined
    const place = rows.indexOf(largest)
    rows[place] = rows[at]!
    rows[at] = largest
    for (const row of rows) {
      if (row === largest) continue
      const share = row[at]! / largest[at]!
      for (let column = at; column <= size; column++) row[column]! -= share * largest[column]!
    }
  }
  return rows.map((row, at) => row[size]! / row[at]!)
}
