import { clamp } from 'es-toolkit'
import type { AxisConfig } from '../config/axis.ts'
import { isNumber } from '../values.ts'
import type { AxisOptions, ChartOptions } from './library-options.ts'

/** The axis that another one crosses. */
export interface AcrossAxis {
  readonly isReversed: boolean
  /** the ends of an axis of values, where the chart sets them; of one of categories, counted from 0 */
  readonly min?: number | null
  readonly max?: number | null
}

export function getValueEnds(axis: AxisConfig): AcrossAxis {
  const scaling = axis.ensureScaling()
  return { isReversed: scaling.getRevert(), min: scaling.getMin(), max: scaling.getMax() }
}

export type Side = 'left' | 'right' | 'top' | 'bottom'

type PlacedAxis = Pick<AxisOptions, 'position' | 'crossing'>

/**
 * The side of the plot area at which the library is to draw an axis with its labels, and the value of the other axis to
 * which it then has to move (`crossing`), if it doesn't belong at that side. `sides` are those at the start and at the
 * end of the other axis.
 */
export function placeAxis(
  axis: AxisConfig,
  { min, max, isReversed }: AcrossAxis,
  sides: readonly [start: Side, end: Side],
): PlacedAxis {
  const crosses = axis.getCrosses()
  if (crosses === null) return {}
  const hasValues = isNumber(min) && isNumber(max) && min < max
  const value = hasValues && isNumber(crosses) ? clamp(crosses, min, max) : crosses
  const isAtEnd = value === 'max' || value === max
  const labels = axis.getLabelPlace()
  const standsAtEnd = labels ? labels === 'high' : isAtEnd
  const [start, end] = isReversed ? [sides[1], sides[0]] : sides
  const position = standsAtEnd ? end : start
  if (!hasValues) return { position }
  const edge = standsAtEnd ? max : min
  const at = resolveCrossing(value, { min, max })
  if (at === edge) return { position }
  return { position, crossing: { value: at, edge, keepsLabels: labels !== null } }
}

/** The value at which one axis crosses another. */
export function resolveCrossing<End>(
  crosses: 'min' | 'max' | number,
  { min, max }: { readonly min: End; readonly max: End },
): End | number {
  if (crosses === 'min') return min
  return crosses === 'max' ? max : crosses
}

type AxisFinder = { readonly xAxisIndex: number } | { readonly yAxisIndex: number }

const listAxes = ({ xAxis, yAxis }: ChartOptions): readonly AxisOptions[] =>
  [xAxis ?? [], yAxis ?? []].flat()

export const hasCrossingAxes = (options: ChartOptions): boolean =>
  listAxes(options).some(({ crossing }) => crossing)

/** Whether the axes stand the same without any series. */
export const hasFixedAxes = (options: ChartOptions): boolean =>
  listAxes(options).every(
    ({ type, show, min, max }) =>
      type === 'category' || show === false || (isNumber(min) && isNumber(max)),
  )

/** The first axis that has series. One without any is a stand-in, of which the chart says not even the type. */
const firstInUse = (axes: ChartOptions['xAxis']): number =>
  Math.max(
    0,
    [axes ?? []].flat().findIndex(({ type }) => type !== undefined),
  )

/**
 * What moves axes from their edges to where they cross the others. How far that is in px is known only
 * of axes that are drawn.
 */
export function moveCrossingAxes(
  { xAxis, yAxis, grid }: ChartOptions,
  toPixel: (axis: AxisFinder, value: number) => number,
): Omit<ChartOptions, 'series'> {
  const bound: Partial<Record<Side, number>> = {}
  const [plot] = [grid ?? []].flat()
  const move = (axes: ChartOptions['xAxis'], across: AxisFinder): AxisOptions[] =>
    [axes ?? []].flat().map(({ crossing, position, axisLabel, nameGap }) => {
      if (!crossing) return {}
      const { value, edge, keepsLabels } = crossing
      const distance = Math.abs(toPixel(across, value) - toPixel(across, edge))
      // Labels so far from their axis would push a plot area that makes room for them away from its edge.
      if (keepsLabels && position && plot?.containLabel)
        bound[position] = Number(plot[position]) - distance
      const margin = Number(axisLabel?.margin ?? 0) + (keepsLabels ? distance : 0)
      return {
        offset: -distance,
        axisLabel: { margin },
        ...(nameGap && { nameGap: nameGap + distance }),
      }
    })
  return {
    xAxis: move(xAxis, { yAxisIndex: firstInUse(yAxis) }),
    yAxis: move(yAxis, { xAxisIndex: firstInUse(xAxis) }),
    grid: bound,
  }
}
