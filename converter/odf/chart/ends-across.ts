import { withoutDrift } from '#common/without-drift.ts'

/** Where an axis begins and ends, and how far apart its numbers are. */
export interface AxisEnds {
  readonly min: number
  readonly max: number
  readonly step: number
}

/** More numbers would crowd an axis. */
const mostSteps = 8

/** Parts of a step by which quotients of decimals may be off */
const inexactness = 1e-9

/**
 * The axis below points that are placed by two numbers each, where nobody chose its ends: it doesn't go on to zero, and the
 * first and the last point stand clear of them. Undefined for less than two places.
 */
export function endsAcross(numbers: readonly number[]): AxisEnds | undefined {
  let [least, most] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const number of numbers) {
    least = Math.min(least, number)
    most = Math.max(most, number)
  }
  const size = 10 ** Math.floor(Math.log10((most - least) / mostSteps))
  const step = [1, 2, 5, 10].map(times => times * size).find(one => isFew((most - least) / one))
  if (!step) return undefined
  const start = isOnStep(least / step) ? Math.round(least / step) - 1 : Math.floor(least / step)
  const end = isOnStep(most / step) ? Math.round(most / step) + 1 : Math.ceil(most / step)
  // Multiples of 0.1 and the like aren't exact.
  const [min, max] = [start, end].map(count => withoutDrift(count * step))
  return { min: min!, max: max!, step: withoutDrift(step) }
}

const isFew = (steps: number) => steps <= mostSteps + inexactness
/** Only zero may stand at the very end of the axis. */
const isOnStep = (steps: number) => steps !== 0 && Math.abs(steps - Math.round(steps)) < inexactness
