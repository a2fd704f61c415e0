import { clamp } from 'es-toolkit'
import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import { childElement, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readLineStyle } from './border.ts'
import type { ChartSeriesJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, readNumber } from './child-values.ts'
import { isBubbles, type PlotGroup } from './plot-group.ts'
import { placeOfPoint, type ReadSeries } from './read-series.ts'
import { isThinnedOut } from './thin-out.ts'
import { type Place, type TrendCurve, trendKinds } from './trend-curves.ts'
import { readTrendLabel } from './trend-label.ts'

/**
 * The trend lines of a chart's series, as further series. `findSeries` sees to it that `series` are no more than `mostSeries`
 * themselves.
 */
export function readTrendLines(series: readonly ReadSeries[], source: ChartSource): ReadSeries[] {
  return series
    .filter(({ group }) => !isBubbles(group))
    .flatMap(one => one.trends.map(trend => ({ trend, one })))
    .slice(0, mostSeries - series.length)
    .flatMap(({ trend, one }, index) => {
      const labelPlace = labelPlaces[index % labelPlaces.length]!
      return readTrendLine(trend, one, labelPlace, source) ?? []
    })
}

function readTrendLine(
  trend: XmlElement,
  series: ReadSeries,
  labelPlace: number,
  source: ChartSource,
): ReadSeries | undefined {
  const kind = trendKinds.get(childValue(trend, 'c:trendlineType') ?? 'linear')
  const { name, group, categories, values } = series
  const isScatter = group.kind === 'scatter'
  const points = values.flatMap((value, at): Place[] => {
    const place = isScatter ? placeOfPoint(series, at) : at + 1
    return value === null || place === undefined ? [] : [[place, value]]
  })
  const curve = kind?.fit(points, trend)
  if (!kind || !curve) return undefined

  const places = isScatter
    ? placesAlong(points, trend, curve)
    : Array.from({ length: values.length + countFurther(trend, curve) }, (_, at) => at + 1)
  // Between the categories of a table that is thinned out, a curve would stand in the wrong places.
  const bendsFreely = !isScatter && !curve.isJoined && !isThinnedOut(places.length)
  const written = childElement(trend, 'c:name')
  const own: PlotGroup = { ...group, kind: isScatter ? 'scatter' : 'line', stacking: undefined }
  return {
    group: own,
    name: written ? ownText(written) : `${kind.name} (${name})`,
    hasOwnName: true,
    categories: isScatter ? places : categories,
    values: places.map(place => {
      const value = curve.valueAt(place)
      return Number.isFinite(value) ? value : null
    }),
    trends: [],
    errors: [],
    config: {
      type: own.kind,
      axis2: group.axis2 || undefined,
      ...readStroke(trend, source),
      marker: { symbol: 'none' },
      ...(bendsFreely && { curve: drawCurve(points, trend, curve) }),
      label: readTrendLabel(trend, curve, places.length, labelPlace, source),
    },
  }
}

/** Thin and black where the file says nothing of it. */
function readStroke(
  trend: XmlElement,
  source: ChartSource,
): Pick<ChartSeriesJson, 'color' | 'lineStyle'> {
  const line = childElement(childElement(trend, 'c:spPr'), 'a:ln')
  return {
    color: readPaint(findFill(line), source)?.color ?? '#000000',
    lineStyle: readLineStyle(line, 1),
  }
}

/** straight pieces that a curve is drawn in: enough to look round */
const curveSteps = 50
/** Categories that a line may add to its chart. More would leave little room for the others. */
const mostFurther = 200

/** How many categories a line adds to those of its chart: half a category beyond the last one, it needs none. */
const countFurther = (trend: XmlElement, { isJoined }: TrendCurve): number =>
  isJoined ? 0 : clamp(Math.ceil(readReach(trend, 'c:forward') - 0.5), 0, mostFurther)

/** How far the line goes on before the first point or after the last one. */
const readReach = (trend: XmlElement, name: 'c:forward' | 'c:backward'): number =>
  Math.max(0, readNumber(childValue(trend, name)) ?? 0)

/** The curve among categories, which charts count from 0, and points here from 1. */
const drawCurve = (points: readonly Place[], trend: XmlElement, curve: TrendCurve) =>
  placesAlong(points, trend, curve).flatMap((place): Place[] => {
    const value = curve.valueAt(place)
    return Number.isFinite(value) ? [[place - 1, value]] : []
  })

function placesAlong(points: readonly Place[], trend: XmlElement, curve: TrendCurve): number[] {
  const places = points.map(([x]) => x)
  if (curve.isJoined) return places.sort((a, b) => a - b)
  // There are points: without any, only a joined curve can be had.
  const from = places.reduce((a, b) => Math.min(a, b)) - readReach(trend, 'c:backward')
  const to = places.reduce((a, b) => Math.max(a, b)) + readReach(trend, 'c:forward')
  return Array.from({ length: curveSteps + 1 }, (_, at) => from + ((to - from) * at) / curveSteps)
}

/**
 * Where the labels of successive lines stand, as shares of the line's length, so that those of close lines don't cover
 * each other. Nearer to its end a label would be cut off.
 */
const labelPlaces = [0.7, 0.4, 0.1]
