import { clamp } from 'es-toolkit'
import { withoutDrift } from '#common/without-drift.ts'
import { isWholeNumber, mostOwnSteps } from '../auto-scale.ts'
import { colorOr, parseHexColor } from '../colors.ts'
import type { AxisConfig } from '../config/axis.ts'
import { DEFAULT } from '../config/vocabulary.ts'
import { isNumber } from '../values.ts'
import type { AxisOptions } from './library-options.ts'

/** As many marks between two steps still stand apart. */
const mostMinorSteps = 20

interface JoinedSteps {
  readonly interval: number
  readonly count: number
  readonly max: number
}

/**
 * About how many steps the chart gives an axis. A file may hold anything here: with a text the library draws nothing at
 * all, and with thousands of steps no numbers.
 */
export function readStepCount(axis: AxisConfig): number | undefined {
  const steps = Number(axis.getTickNumber())
  return steps > 0 ? Math.min(steps, mostOwnSteps) : undefined
}

/**
 * Fewer steps, for an axis whose numbers have room for `rows` of them only. The chart library draws a line at
 * the very end of an axis too, so the last step has to end there.
 */
export function joinSteps(axis: AxisConfig, rows: number): JoinedSteps | undefined {
  const scaling = axis.ensureScaling()
  const steps = readStepCount(axis) ?? 0
  const [min, max] = [scaling.getMin(), scaling.getMax()]
  if (!(steps > rows) || axis.getStep() || scaling.getLog()) return undefined
  if (!isNumber(min) || !isNumber(max) || !(max > min)) return undefined
  if (min === 0 && scaling.getOpenEnds().includes('max')) return widenSteps(max, rows)
  // A single step goes from end to end, whatever their distance. Otherwise round numbers come before others: steps
  // of 10 become 20 or 50 rather than 40 or 30.
  const even =
    rows === 1 ? steps : [2, 5, 4, 3].find(count => steps % count === 0 && steps / count <= rows)
  // Where the steps can't be joined evenly, the axis goes on to the end of its last, longer step.
  const joined = even ?? [2, 4, 5, 10, 20, 50, 100].find(count => steps / count <= rows)
  if (!joined) return undefined
  const interval = withoutDrift(((max - min) / steps) * joined)
  const count = Math.ceil(steps / joined)
  return { interval, count, max: withoutDrift(min + count * interval) }
}

/** Steps of 1, 2 or 5 times a power of ten, for an axis from zero whose end follows its values. */
function widenSteps(end: number, rows: number): JoinedSteps {
  const power = 10 ** Math.floor(Math.log10(end / rows))
  const steps = [1, 2, 5, 10].map(size => {
    const interval = withoutDrift(size * power)
    const count = Math.ceil(withoutDrift(end / interval))
    return { interval, count, max: withoutDrift(count * interval) }
  })
  return steps.find(({ count }) => count <= rows) ?? steps.at(-1)!
}

/**
 * Which steps have a label where there isn't room for all: each second or fifth, counted from zero. `room` is
 * the length of the axis and `size` that of a label along it, in px. Undefined where all have one.
 */
export function thinSteps(
  axis: AxisConfig,
  room: number,
  size: number,
): ((value: unknown) => boolean) | undefined {
  const scaling = axis.ensureScaling()
  const [min, max] = [scaling.getMin(), scaling.getMax()]
  if (!isNumber(min) || !isNumber(max) || !(max > min) || scaling.getLog()) return undefined
  const step = axis.getStep() || (max - min) / (readStepCount(axis) ?? 1)
  const every = Math.ceil((size * (max - min)) / (Math.max(room, 1) * step))
  if (!(every > 1)) return undefined
  const start = min <= 0 && max >= 0 ? 0 : min
  return value => Math.round((Number(value) - start) / step) % every === 0
}

/** Whether the axis goes on beyond its last step, which leaves its end without a number and a line. */
export function endsBetweenSteps(axis: AxisConfig): boolean {
  const scaling = axis.ensureScaling()
  const steps = (Number(scaling.getMax()) - Number(scaling.getMin())) / Number(axis.getStep())
  return Number.isFinite(steps) && !isWholeNumber(steps)
}

/** The steps that the chart gives an axis of values, and the marks and lines between them. */
export function getOwnSteps(axis: AxisConfig): AxisOptions {
  const scaling = axis.ensureScaling()
  const step = axis.getStep()
  const length = Number(scaling.getMax()) - Number(scaling.getMin())
  const hasStep = isNumber(step) && step > 0 && length > 0 && length / step <= mostOwnSteps
  const color = axis.getMinorLineColor()
  const marks = axis.getMinorMarks()
  const splitNumber = clamp(Math.round(axis.getMinorSteps()) || 1, 1, mostMinorSteps)
  return {
    ...(hasStep && { interval: step }),
    ...((color || marks) && { minorTick: { show: marks, splitNumber } }),
    ...(color && {
      minorSplitLine: {
        show: true,
        lineStyle: { color: parseHexColor(colorOr(DEFAULT.GRID_COLOR, color)) },
      },
    }),
  }
}
