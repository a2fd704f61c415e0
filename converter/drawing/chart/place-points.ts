import { partitionPoint } from '#common/partition-point.ts'
import { scaleAxis } from '#office/drawing/chart/auto-scale.ts'
import { extentOf } from '#office/drawing/chart/value-extent.ts'
import type { ChartAxisJson } from './chart-json.ts'
import type { ChartPlot } from './chart-plot.ts'
import { countCategories } from './chart-table.ts'
import { readAxis } from './read-axis.ts'
import { placeOfPoint, type ReadSeries } from './read-series.ts'

/** Finds the place of a number among categories: counted from the first one, it may lie between two. */
export type PlaceOf = (x: number) => number

/**
 * Where points stand in a chart whose other series go by categories, such as targets over bars. `names` is the axis of
 * these categories. Undefined for series that have categories themselves, and in charts in which no series has any.
 */
export function findPlaces(
  { group }: ReadSeries,
  plot: ChartPlot,
  names: ChartAxisJson | undefined,
): PlaceOf | undefined {
  if (plot.kind !== 'hybrid' || group.kind !== 'scatter') return undefined
  return group.axes[0]?.name === 'c:valAx' ? byOwnAxis(group, plot, names) : byCategory(plot)
}

export function placePoints(
  series: ReadSeries,
  toPlace: PlaceOf,
): (readonly [place: number, value: number])[] {
  return series.values.flatMap((value, at) => {
    const place = toPlace(placeOfPoint(series, at) ?? Number.NaN)
    return value !== null && Number.isFinite(place) ? [[place, value] as const] : []
  })
}

/** Finds x among the dates of the categories or, without dates, counts categories from 1. */
function byCategory({ series, spread }: ChartPlot): PlaceOf {
  const days = spread?.days ?? series.find(({ dates }) => dates?.length)?.dates
  if (!days) return x => x - 1
  // The latest date up to each place: unlike the dates themselves, these never go back.
  let latest = Number.NEGATIVE_INFINITY
  const latestUpTo = days.map(one => {
    latest = Math.max(latest, one ?? latest)
    return latest
  })
  return day => {
    const next = partitionPoint(latestUpTo, one => one <= day)
    const [from, to] = [days[next - 1], days[next]]
    if (next === days.length) return day === days.at(-1) ? days.length - 1 : Number.NaN
    return from == null || to == null ? Number.NaN : next - 1 + (day - from) / (to - from)
  }
}

/** Finds x on the points' own axis, which is drawn as long as that of the categories. */
function byOwnAxis(
  { axes }: ReadSeries['group'],
  { shown, source }: ChartPlot,
  names: ChartAxisJson | undefined,
): PlaceOf {
  const axis = readAxis(axes[0], axes[1], source)
  const members = shown.filter(({ group }) => group.axes[0] === axes[0])
  const places = members.map(one => one.categories.map(Number))
  scaleAxis(axis, extentOf(places, false))
  const { min = 0, max = 1, orientation } = axis.scaling
  const isTurned = (orientation === 'maxMin') !== (names?.scaling.orientation === 'maxMin')
  const count = countCategories(shown)
  // The outermost categories lie at the ends of the axis, or half a category away from these.
  const [start, length] = names?.reachesEnds ? [0, count - 1] : [-0.5, count]
  return x => {
    const share = (x - min) / (max - min)
    return start + length * (isTurned ? 1 - share : share)
  }
}
