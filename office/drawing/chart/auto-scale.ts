import { withoutDrift } from '#common/without-drift.ts'
import type { ChartAxisJson } from './chart-json.ts'
import type { Extent } from './value-extent.ts'

/** Office programs rarely draw more lines across a chart. */
const mostSteps = 10
/** More have no room, even where the file asks for them, and would take seconds to draw. */
export const mostOwnSteps = 100

/**
 * An axis begins near its lowest value rather than at zero where all values, or powers, lie closer together than
 * this share of the highest.
 */
const closeShare = 1 / 6

/** How far an axis goes on beyond its values, as a share of the distance from the lowest to the highest. */
const spareShare = 1 / 20

export type ScaledAxis = Pick<ChartAxisJson, 'scaling' | 'step' | 'tickNumber'>

/**
 * Gives an axis the ends and steps that office programs choose when the file leaves them open: a step of 1,
 * 2 or 5, and some room beyond the values.
 */
export function scaleAxis(axis: ScaledAxis | undefined, extent: Extent | undefined): void {
  if (!axis) return
  const { scaling } = axis
  const openEnds = (['min', 'max'] as const).filter(end => scaling[end] === undefined)
  if (openEnds.length > 0) scaling.openEnds = openEnds
  if (!extent) return
  if (scaling.logBase) {
    scalePowers(axis, extent, scaling.logBase)
    return
  }
  const start = scaling.min ?? findStart(extent)
  // Mirrored at zero, as the highest of negative values is nearest to it.
  const end = scaling.max ?? -findStart({ low: -extent.high, high: -extent.low })
  const top = scaling.max ?? (end > 0 ? end + (end - start) * spareShare : end)
  const bottom = scaling.min ?? (start < 0 ? start - (top - start) * spareShare : start)
  if (!(top > bottom)) {
    // All values are zero.
    if (!top && !bottom) Object.assign(scaling, { min: 0, max: 1 })
    return
  }
  if (axis.step && (top - bottom) / axis.step > mostOwnSteps) delete axis.step
  const unit = axis.step ?? findUnit(bottom, top)
  // Steps count from the end that the file gives, such as the first day of a plan. Without a stored step, the chart
  // library would have them at round numbers.
  if (scaling.min && !isWholeNumber(scaling.min / unit)) axis.step = unit
  scaling.min ??= withoutDrift(Math.floor(bottom / unit + tolerance) * unit)
  scaling.max ??= withoutDrift(Math.ceil(top / unit - tolerance) * unit)
  axis.tickNumber = Math.max(1, Math.round((scaling.max - scaling.min) / unit))
}

/** Zero, or near the lowest value when all are so close together that they are seen better from there. */
function findStart({ low, high }: Extent): number {
  if (low <= 0) return low
  const spread = high - low
  const isClose = spread > 0 && spread < high * closeShare
  return isClose ? low - spread / 2 : 0
}

/** An axis of powers ends at full ones, and begins at 1 unless the values are far from there. */
function scalePowers(axis: ScaledAxis, { low, high }: Extent, base: number): void {
  if (!(low > 0 && base > 1)) return
  const { scaling } = axis
  const powerOf = (value: number) => Math.log(value) / Math.log(base)
  const first = Math.floor(powerOf(low) + tolerance)
  const last = Math.ceil(powerOf(high) - tolerance)
  const start = findFirstPower(first, last)
  const end = -findFirstPower(-last, -first)
  scaling.min ??= withoutDrift(base ** start)
  scaling.max ??= withoutDrift(base ** (end > start ? end : start + 1))
  const steps = Math.round(powerOf(scaling.max) - powerOf(scaling.min)) || 1
  axis.tickNumber = Math.max(1, Math.min(mostOwnSteps, steps))
}

/** Like `findStart`, for powers: one before the lowest when all are far from zero and close together. */
function findFirstPower(first: number, last: number): number {
  if (first <= 0) return first
  return last - first <= last * closeShare ? first - 1 : 0
}

function findUnit(bottom: number, top: number): number {
  let unit = 10 ** Math.floor(Math.log10((top - bottom) / mostSteps))
  // Through 2, 5, 10, 20 and 50 times the first.
  for (const factor of [2, 2.5, 2, 2, 2.5]) {
    if (stepsOf(bottom, top, unit) <= mostSteps) break
    unit *= factor
  }
  return unit
}

/** Numbers of steps that differ by less come from rounding alone. */
const tolerance = 1e-9

/** Also where the last digits have drifted: so many steps end where their axis does. */
export const isWholeNumber = (steps: number): boolean =>
  Math.abs(steps - Math.round(steps)) < tolerance

const stepsOf = (bottom: number, top: number, unit: number) =>
  Math.ceil(top / unit - tolerance) - Math.floor(bottom / unit + tolerance)
