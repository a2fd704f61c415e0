import { partitionPoint } from '#common/partition-point.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { childValue, readNumber } from './child-values.ts'
import { fitCurve } from './fit-curve.ts'
import {
  type WriteNumber,
  writeExponential,
  writeLogarithm,
  writePolynomial,
  writePower,
} from './trend-formulas.ts'

export type Place = [x: number, y: number]

/** A curve that follows points, with what charts write of it. */
export interface TrendCurve {
  /** NaN where the curve has no point */
  readonly valueAt: (x: number) => number
  readonly formula?: (write: WriteNumber) => string
  /** R²: how much of the values' spread the curve explains, up to 1 */
  readonly fitness?: number
  /** The curve is made of straight lines between the points. */
  readonly isJoined?: boolean
}

interface TrendKind {
  /** what the legend writes before the name of the series: "Linear (Sales)" */
  readonly name: string
  /** Undefined where there are too few points. */
  readonly fit: (points: readonly Place[], trend: XmlElement) => TrendCurve | undefined
}

/** By `c:trendlineType`. */
export const trendKinds: ReadonlyMap<string | undefined, TrendKind> = new Map([
  ['linear', { name: 'Linear', fit: (points, trend) => fitPolynomial(points, 1, trend) }],
  ['log', { name: 'Log.', fit: points => fitBent(points, 'x', writeLogarithm) }],
  [
    'exp',
    {
      name: 'Expon.',
      fit: (points, trend) => {
        const start = readStart(trend)
        const logStart = start && start > 0 ? Math.log(start) : undefined
        return fitBent(points, 'y', writeExponential, logStart)
      },
    },
  ],
  ['power', { name: 'Power', fit: points => fitBent(points, 'both', writePower) }],
  [
    'poly',
    {
      name: 'Poly.',
      fit: (points, trend) =>
        fitPolynomial(points, readNumber(childValue(trend, 'c:order')) ?? 2, trend),
    },
  ],
  [
    'movingAvg',
    {
      name: 'Mov. Avg.',
      fit: (points, trend) => average(points, readNumber(childValue(trend, 'c:period')) ?? 2),
    },
  ],
])

/** The value at which the file has the curve cross the axis (x = 0). */
const readStart = (trend: XmlElement) => readNumber(childValue(trend, 'c:intercept'))

function fitPolynomial(
  points: readonly Place[],
  order: number,
  trend: XmlElement,
): TrendCurve | undefined {
  const start = readStart(trend)
  const curve = fitCurve(points, order, start)
  return (
    curve && {
      valueAt: curve.valueAt,
      formula: write => `y = ${writePolynomial(curve.factors, write)}`,
      fitness: measureFitness(points, curve.valueAt, start),
    }
  )
}

/** A curve that becomes a straight line once x, y or both are replaced by their logarithms. */
function fitBent(
  points: readonly Place[],
  logarithmic: 'x' | 'y' | 'both',
  formulaOf: (slope: number, start: number, write: WriteNumber) => string,
  ownStart?: number,
): TrendCurve | undefined {
  const bendX = (x: number) => (logarithmic === 'y' ? x : Math.log(x))
  const bendY = (y: number) => (logarithmic === 'x' ? y : Math.log(y))
  const unbendY = (y: number) => (logarithmic === 'x' ? y : Math.exp(y))
  const bent = points
    .map(([x, y]): Place => [bendX(x), bendY(y)])
    .filter(place => place.every(Number.isFinite))
  const line = fitCurve(bent, 1, ownStart)
  if (!line) return undefined
  const [start = 0, slope = 0] = line.factors
  return {
    valueAt: x => unbendY(line.valueAt(bendX(x))),
    formula: write => `y = ${formulaOf(slope, start, write)}`,
    fitness: measureFitness(bent, line.valueAt, ownStart),
  }
}

/** how many points office programs take the average of, at most */
const longestPeriod = 255

/** The average of each point and those before it, `period` in all. */
function average(points: readonly Place[], period: number): TrendCurve {
  const count = Math.max(2, Math.min(longestPeriod, Math.round(period)))
  const sorted = points.toSorted(([a], [b]) => a - b)
  const valueAt = (x: number) => {
    const end = partitionPoint(sorted, ([place]) => place <= x)
    if (end < count) return Number.NaN
    return sorted.slice(end - count, end).reduce((sum, [, y]) => sum + y, 0) / count
  }
  return { valueAt, isJoined: true }
}

/** R², compared with a level line at the mean of the values, or at the value where the curve has to start. */
function measureFitness(
  points: readonly Place[],
  valueAt: (x: number) => number,
  start?: number,
): number {
  const mean = start ?? points.reduce((sum, [, y]) => sum + y, 0) / points.length
  const spread = points.reduce((sum, [, y]) => sum + (y - mean) ** 2, 0)
  const rest = points.reduce((sum, [x, y]) => sum + (y - valueAt(x)) ** 2, 0)
  return spread ? 1 - rest / spread : 1
}
