import { omit } from 'es-toolkit'
import type { AxisConfig } from '../config/axis.ts'
import { type AxisGaps, convertAxis } from './axis-look.ts'
import type { AxisOptions } from './library-options.ts'

/**
 * An axis, and the one that faces it from the opposite side of the plot area. The facing axis shows the same names or
 * numbers, unless it has a scale of its own.
 */
export function addFacingAxis(
  first: AxisOptions,
  axis: AxisConfig,
  gaps: AxisGaps,
): readonly AxisOptions[] {
  const shared = omit(first, ['crossing', 'name'])
  const { axisLabel, ...look } = convertAxis(axis, gaps)
  const scaling = axis.ensureScaling()
  // No series goes by these names, so the library wouldn't know how many there are.
  const ends = first.data ? { min: 0, max: first.data.length - 1 } : first
  const [start, end] = gaps.sides
  const facing = {
    ...shared,
    ...look,
    axisLabel: axisLabel.show ? { ...shared.axisLabel, ...axisLabel } : axisLabel,
    min: scaling.getMin() ?? ends.min,
    max: scaling.getMax() ?? ends.max,
    position: first.position === end ? start : end,
    splitLine: { show: false },
  }
  return [first, facing as AxisOptions]
}
