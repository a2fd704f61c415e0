import { sum } from '../statistics/numeric-values.ts'

/** One series for each thing that the values may depend on, as long as theirs. */
export type Series = readonly (readonly number[])[]

/** The line that comes nearest to points. With several series it is a plane. */
export interface FittedLine {
  readonly slopes: readonly number[]
  /** its value where all series are 0 */
  readonly start: number
  /** Sum of the squared distances of the points from the line, and by how much the series make it smaller */
  readonly missed: number
  readonly explained: number
  /** Degrees of freedom: how many points there are beyond those that such a line can always meet */
  readonly freedom: number
  /** Standard deviation of the points from it */
  readonly deviation: number
  /** Standard errors, which are 0 for what has no influence of its own */
  readonly slopeErrors: readonly number[]
  readonly startError: number
}

/** By rounding alone, a series that follows from others keeps up to this share of its size. */
const tolerance = 1e-10

export function fitLine(values: readonly number[], series: Series, hasStart: boolean): FittedLine {
  const { length } = values
  const getMiddle = (list: readonly number[]) => (hasStart ? sum(list) / length : 0)
  const middles = series.map(getMiddle)
  const middle = getMiddle(values)
  const centred = values.map(one => one - middle)
  const { parts, shares, rest } = splitIntoUnits(
    centred,
    series.map((one, at) => one.map(x => x - middles[at]!)),
  )

  const isFree = parts.map((one, at) => one[at] !== 0)
  const slopes = solveUpper(parts, shares)
  const freedom = length - isFree.filter(Boolean).length - Number(hasStart)
  const missed = dot(rest, rest)
  const deviation = Math.sqrt(freedom > 0 ? missed / freedom : 0)
  // The inverse of `parts` by columns: how much each unit's share counts in every slope.
  const inverse = parts.map((_, at) =>
    solveUpper(
      parts,
      parts.map((_, row) => Number(row === at)),
    ),
  )
  const slopeErrors = parts.map((_, at) =>
    isFree[at] ? deviation * Math.hypot(...inverse.map(column => column[at]!)) : 0,
  )
  // How much each unit's share counts in the start
  const reach = inverse.map(column => dot(column, middles))
  return {
    slopes,
    start: middle - dot(slopes, middles),
    missed,
    explained: dot(centred, centred) - missed,
    freedom,
    deviation,
    slopeErrors,
    startError: hasStart ? deviation * Math.sqrt(1 / length + dot(reach, reach)) : 0,
  }
}

/** Values and series as sums of units: lists of length 1 that are perpendicular to each other, one for each series */
interface UnitSums {
  /** How much of each unit a series has: of those before its own, then of that, 0 where the series follows from others */
  readonly parts: readonly (readonly number[])[]
  /** How much of each unit the values have, and what remains of them */
  readonly shares: readonly number[]
  readonly rest: readonly number[]
}

/** By the modified Gram-Schmidt process: one series after the other, which keeps the digits of x, x² and x³. */
function splitIntoUnits(values: readonly number[], series: Series): UnitSums {
  const units: number[][] = []
  const parts: number[][] = []
  const shares: number[] = []
  let rest = values
  for (const one of series) {
    let left = one
    const own = units.map(unit => {
      const part = dot(unit, left)
      left = subtract(left, unit, part)
      return part
    })
    const height = Math.sqrt(dot(left, left))
    const isFree = height > tolerance * Math.sqrt(dot(one, one))
    const unit = left.map(x => (isFree ? x / height : 0))
    const share = dot(unit, rest)
    rest = subtract(rest, unit, share)
    units.push(unit)
    shares.push(share)
    parts.push([...own, isFree ? height : 0])
  }
  return { parts, shares, rest }
}

/**
 * How much of each series gives the units' shares, by back substitution. Series that follow from others count for
 * nothing.
 */
function solveUpper(parts: readonly (readonly number[])[], shares: readonly number[]): number[] {
  const solved: number[] = new Array(parts.length).fill(0)
  for (let row = parts.length - 1; row >= 0; row--) {
    const height = parts[row]![row]!
    if (height === 0) continue
    let share = shares[row]!
    for (let col = row + 1; col < parts.length; col++) share -= parts[col]![row]! * solved[col]!
    solved[row] = share / height
  }
  return solved
}

function dot(a: readonly number[], b: readonly number[]): number {
  let total = 0
  for (let at = 0; at < a.length; at++) total += a[at]! * b[at]!
  return total
}

function subtract(list: readonly number[], unit: readonly number[], share: number): number[] {
  return list.map((one, at) => one - share * unit[at]!)
}
