import { omit } from 'es-toolkit'
import type { AxisConfig } from '../config/axis.ts'
import { writeNumber } from '../number-shape.ts'
import { type AxisGaps, convertAxis } from './axis-look.ts'
import { getOwnSteps } from './axis-steps.ts'
import type { AxisOptions, ChartOptions } from './library-options.ts'

/**
 * Adds the axis that faces the first of these from the opposite side of the plot area. It shows the same names, or the
 * same numbers unless it has a scale of its own. It comes second, where series look for it: any others hold the outer
 * levels of names.
 */
export function addFacingAxis(
  axes: ChartOptions['xAxis'],
  axis: AxisConfig,
  gaps: AxisGaps,
): readonly AxisOptions[] {
  const [first, ...others] = [axes ?? []].flat()
  if (!first) return []
  const shared = omit(first, ['crossing', 'name'])
  const { axisLabel, ...look } = convertAxis(axis, gaps)
  const scaling = axis.ensureScaling()
  // No series goes by these names, so the library wouldn't know how many there are. It would go through every place up to
  // an end that a file gives, however far that is.
  const ends = first.data
    ? { min: 0, max: first.data.length - 1 }
    : { min: scaling.getMin() ?? first.min, max: scaling.getMax() ?? first.max }
  const [start, end] = gaps.sides
  const position = first.position === end ? start : end
  if (axis.getFacesNames()) {
    // Names that aren't shown leave it the side where it crosses the other axis.
    const ownSide = axis.getCrosses() === 'max' ? end : start
    const numbers = axis.ensureLabel().getNumbers()
    const formatter = (value: unknown) => writeNumber(value, numbers) ?? String(value)
    const own: AxisOptions = {
      ...look,
      type: 'value',
      axisLabel: axisLabel.show ? { ...axisLabel, formatter } : axisLabel,
      min: scaling.getMin(),
      max: scaling.getMax(),
      splitNumber: axis.getTickNumber(),
      ...getOwnSteps(axis),
      inverse: scaling.getRevert(),
      position: first.axisLabel?.show ? position : ownSide,
      splitLine: { show: false },
    }
    return [first, own, ...others]
  }
  const facing = {
    ...shared,
    ...look,
    axisLabel: axisLabel.show ? { ...shared.axisLabel, ...axisLabel } : axisLabel,
    ...ends,
    position,
    splitLine: { show: false },
  }
  return [first, facing as AxisOptions, ...others]
}
