import { childElement, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { childValue, readNumber } from './child-values.ts'
import { fitCurve } from './fit-curve.ts'
import { isBubbles, MOST_SERIES, type PlotGroup } from './plot-group.ts'
import type { ReadSeries } from './read-series.ts'
import { type ChartSource, readStroke } from './series-look.ts'

type Place = [x: number, y: number]

interface Trend {
  readonly name: string
  /** The curve through the points, by place; undefined where there are too few. */
  readonly fit: (points: readonly Place[], trend: XmlElement) => ((x: number) => number) | undefined
}

const log = (value: number) => Math.log(value)
const same = (value: number) => value

const trends: ReadonlyMap<string | undefined, Trend> = new Map([
  ['linear', { name: 'Linear', fit: points => fitCurve(points, 1) }],
  ['log', { name: 'Log.', fit: points => fitBent(points, log, same) }],
  ['exp', { name: 'Expon.', fit: points => fitBent(points, same, log) }],
  ['power', { name: 'Power', fit: points => fitBent(points, log, log) }],
  [
    'poly',
    {
      name: 'Poly.',
      fit: (points, trend) => fitCurve(points, readNumber(childValue(trend, 'c:order')) ?? 2),
    },
  ],
  [
    'movingAvg',
    {
      name: 'Mov. Avg.',
      fit: (points, trend) => average(points, readNumber(childValue(trend, 'c:period')) ?? 2),
    },
  ],
])

/** The trend lines of a chart's series, as further series. */
export function readTrendLines(series: readonly ReadSeries[], source: ChartSource): ReadSeries[] {
  return series
    .filter(({ group }) => !isBubbles(group))
    .flatMap(one => one.trends.map(trend => ({ trend, one })))
    .slice(0, MOST_SERIES - series.length)
    .flatMap(({ trend, one }) => readTrendLine(trend, one, source) ?? [])
}

function readTrendLine(
  trend: XmlElement,
  { name, group, categories, values }: ReadSeries,
  source: ChartSource,
): ReadSeries | undefined {
  const kind = trends.get(childValue(trend, 'c:trendlineType') ?? 'linear')
  const isPlotted = group.kind === 'scatter'
  const points = values.flatMap((value, at): Place[] =>
    value === null ? [] : [[isPlotted ? Number(categories[at]) : at + 1, value]],
  )
  const curve = kind?.fit(points, trend)
  if (!kind || !curve) return undefined

  const places = isPlotted ? placesAlong(points, trend) : values.map((_, at) => at + 1)
  const written = childElement(trend, 'c:name')
  const own: PlotGroup = { ...group, kind: isPlotted ? 'scatter' : 'line', stacking: undefined }
  return {
    group: own,
    name: written ? ownText(written) : `${kind.name} (${name})`,
    categories: isPlotted ? places : categories,
    values: places.map(place => {
      const value = curve(place)
      return Number.isFinite(value) ? value : null
    }),
    trends: [],
    errors: [],
    config: {
      type: own.kind,
      ...(group.axis2 && { axis2: true }),
      ...readStroke(childElement(trend, 'c:spPr'), source, { color: '#000000', width: 1 }),
      marker: { symbol: 'none' },
      label: { hidden: true },
    },
  }
}

const MOST_STEPS = 50

function placesAlong(points: readonly Place[], trend: XmlElement): number[] {
  const beyond = (name: string) => readNumber(childValue(trend, name)) ?? 0
  const places = points.map(([x]) => x)
  const from = places.reduce((a, b) => Math.min(a, b)) - beyond('c:backward')
  const to = places.reduce((a, b) => Math.max(a, b)) + beyond('c:forward')
  return Array.from({ length: MOST_STEPS + 1 }, (_, at) => from + ((to - from) * at) / MOST_STEPS)
}

/** A straight line where the places or the values are measured by their powers. */
function fitBent(
  points: readonly Place[],
  bendX: (x: number) => number,
  bendY: (y: number) => number,
): ((x: number) => number) | undefined {
  const bent = points.map(([x, y]): Place => [bendX(x), bendY(y)])
  const line = fitCurve(
    bent.filter(place => place.every(Number.isFinite)),
    1,
  )
  if (!line) return undefined
  return x => (bendY === same ? line(bendX(x)) : Math.exp(line(bendX(x))))
}

/** Of each point and the ones before it. The places have to be asked for from left to right. */
function average(points: readonly Place[], period: number): (x: number) => number {
  const count = Math.max(2, Math.min(255, Math.round(period)))
  const sorted = points.toSorted(([a], [b]) => a - b)
  let end = 0
  return x => {
    while (end < sorted.length && sorted[end]![0] <= x) end++
    if (end < count) return Number.NaN
    return sorted.slice(end - count, end).reduce((sum, [, y]) => sum + y, 0) / count
  }
}
