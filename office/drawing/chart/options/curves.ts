import { isNumber } from '../values.ts'
import { unseen } from './axis-look.ts'
import type {
  AxisOptions,
  ChartOptions,
  LabelOptions,
  SeriesOptions,
  ShownValue,
} from './library-options.ts'
import { noSymbol } from './marker.ts'

/** More than a line has room for. */
const mostPoints = 1000

interface CurvePlaces {
  /** of all that the chart has */
  readonly categories: number
  /** The first and the last of them stand at the very ends. */
  readonly reachesEnds: boolean
  /** The categories stand above each other. */
  readonly isLying: boolean
  /** Whether the series at that position has marks and labels at each of its points. */
  readonly hasPoints: (at: number) => boolean
}

type Point = readonly [place: number, value: number]

/**
 * Lines that don't go from category to category, such as trend lines. For these the chart has an axis that isn't seen,
 * on which the categories are numbers. `curves` has the stored curve of each series, by its position.
 */
export function drawCurves(
  plot: ChartOptions,
  curves: readonly unknown[],
  { categories, reachesEnds, isLying, hasPoints }: CurvePlaces,
): ChartOptions {
  if (!curves.some(Array.isArray)) return plot
  const key = isLying ? 'yAxis' : 'xAxis'
  const axes = [plot[key] ?? []].flat() as AxisOptions[]
  const beyond = reachesEnds ? 0 : 0.5
  const numbers: AxisOptions = {
    type: 'value',
    ...unseen,
    min: -beyond,
    max: categories - 1 + beyond,
    ...(axes[0]?.inverse && { inverse: true }),
  }
  const drawCurve = (series: SeriesOptions, at: number): SeriesOptions => {
    if (series.isFree) return { ...series, [`${key}Index`]: axes.length }
    const points = readPoints(curves[at])
    if (!points) return series
    const { label } = series
    const placed = {
      ...series,
      data: isLying ? points.map(([place, value]) => [value, place]) : points,
      // The library fails at stacks whose series go by different axes.
      stack: undefined,
      [`${key}Index`]: axes.length,
    }
    if (hasPoints(at)) return { ...placed, ...(label && { label: writeValues(label, isLying) }) }
    return {
      ...placed,
      ...(label ? { symbol: noSymbol, label: moveLabels(label, points) } : { symbol: 'none' }),
    }
  }
  return { ...plot, series: plot.series.map(drawCurve), [key]: [...axes, numbers] }
}

function readPoints(curve: unknown): readonly Point[] | undefined {
  if (!Array.isArray(curve)) return undefined
  return curve.slice(0, mostPoints).flatMap((point: unknown): Point[] => {
    const [place, value]: unknown[] = Array.isArray(point) ? point : []
    return isNumber(place) && isNumber(value) ? [[place, value]] : []
  })
}

/** For curves with a label at each of their points: of a point's place and value, the label writes the value. */
function writeValues(label: LabelOptions, isLying: boolean): LabelOptions {
  const { formatter: write } = label
  if (!write) return label
  const formatter = (shown: ShownValue) =>
    write({ ...shown, value: [shown.value].flat()[isLying ? 0 : 1] })
  return { ...label, formatter }
}

/** A curve has more points than categories: the label of each category stands at the first point from its place on. */
function moveLabels(label: LabelOptions, points: readonly Point[]): LabelOptions {
  const { formatter: write } = label
  const formatter = (shown: ShownValue) => {
    const category = Math.floor(points[shown.dataIndex]?.[0] ?? -1)
    const isFirst = Math.floor(points[shown.dataIndex - 1]?.[0] ?? -1) < category
    return isFirst && write ? write({ ...shown, dataIndex: category }) : ''
  }
  return { ...label, formatter }
}
