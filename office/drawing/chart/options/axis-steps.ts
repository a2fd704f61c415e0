import { clamp } from 'es-toolkit'
import { colorOr } from '../colors.ts'
import type { AxisConfig } from '../config/axis.ts'
import { isNumber, isString } from '../values.ts'
import type { Options } from './converter.ts'

/** More steps between two ends have no room, and would take seconds to draw. */
const MOST_STEPS = 100

/** What the chart has written at a step itself, such as a date. */
export function getStepText(axis: AxisConfig, value: unknown): string | undefined {
  const texts = axis.ensureLabel().getTexts()
  const [start, step] = [axis.ensureScaling().getMin(), axis.getStep()]
  if (!Array.isArray(texts) || !isNumber(value) || !isNumber(start) || !step) return undefined
  const text: unknown = texts[Math.round((value - start) / step)]
  return isString(text) ? text : undefined
}

/** The steps that the chart gives an axis of values, and the marks and lines between them. */
export function getOwnSteps(axis: AxisConfig): Options {
  const scaling = axis.ensureScaling()
  const step = axis.getStep()
  const length = Number(scaling.getMax()) - Number(scaling.getMin())
  const hasStep = isNumber(step) && step > 0 && length > 0 && length / step <= MOST_STEPS
  const color = axis.getMinorLineColor()
  const marks = axis.getMinorMarks()
  const splitNumber = clamp(Math.round(axis.getMinorSteps()) || 1, 1, 20)
  return {
    ...(hasStep && { interval: step }),
    ...((color || marks) && { minorTick: { show: marks, splitNumber } }),
    ...(color && {
      minorSplitLine: { show: true, lineStyle: { color: colorOr('#CCCCCC', color) } },
    }),
  }
}
