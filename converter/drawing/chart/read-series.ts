import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { readInteger } from '../read-values.ts'
import { readLabels, readNestedLabels } from './category-labels.ts'
import type { ChartSeriesJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, isOn } from './child-values.ts'
import { isDateFormat } from './number-shape.ts'
import { type GroupedSeries, isBubbles, isSideways, type PlotGroup } from './plot-group.ts'
import { readPointLabels } from './point-labels.ts'
import { readNumberFormat } from './read-axis.ts'
import {
  type CachedValue,
  lacksOnlyErrors,
  readFormat,
  readNumbers,
  readOwnFormats,
  readPlaces,
} from './read-cache.ts'
import { readSeriesLook } from './series-look.ts'

export interface ReadSeries {
  readonly group: PlotGroup
  /** "Series2" where the file gives the second series no name */
  readonly name: string
  readonly hasOwnName: boolean
  readonly categories: CachedValue[]
  /** the days, where the categories are dates */
  readonly dates?: (number | null)[]
  /** how the cells of the categories show them */
  readonly categoryFormat?: string
  readonly values: (number | null)[]
  /** how the cells of the values show them */
  readonly format?: string
  /** of bubbles, for each value */
  readonly sizes?: (number | null)[]
  /** `c:trendline` */
  readonly trends: readonly XmlElement[]
  /** `c:errBars` */
  readonly errors: readonly XmlElement[]
  readonly config: ChartSeriesJson
}

/** Where a point of a scatter chart stands; undefined for one without a place, which isn't drawn. */
export function placeOfPoint(
  { categories }: Pick<ReadSeries, 'categories'>,
  at: number,
): number | undefined {
  const place = categories[at]
  return typeof place === 'number' ? place : undefined
}

/** Office programs allow more, but nobody could tell them apart. */
const mostTrends = 10

/** `place` is that of the series in the chart. */
export function readSeries(
  { element: series, group, position }: GroupedSeries,
  place: number,
  source: ChartSource,
): ReadSeries {
  const isScatter = group.kind === 'scatter'
  const [across, cells] = cellNames(group).map(name => childElement(series, name))
  const values = readNumbers(cells)
  const format = readFormat(cells)
  const categoryFormat = readFormat(across)
  const places = isScatter ? readPlaces(across) : []
  const categories = isScatter ? countIfEmpty(places, values) : readCategories(across, group)
  const ownName = readName(series)
  const name = ownName || `Series${place + 1}`
  const sizes = isBubbles(group) ? readNumbers(childElement(series, 'c:bubbleSize')) : []
  const index = readInteger(childValue(series, 'c:idx') ?? String(position))
  // Labels tell the y of a point. Among horizontal bars that is its place along the categories, not its value.
  const told = group.isTurned
    ? {
        categories: values,
        values: places,
        format: categoryFormat,
        ownFormats: readOwnFormats(across),
      }
    : { categories, values, format, ownFormats: readOwnFormats(cells) }
  const labelled = { name, ...told, sizes }
  return {
    group,
    name,
    hasOwnName: ownName !== '',
    categories,
    ...(!isScatter && showsDates(group.axes[0], categoryFormat) && readDates(across)),
    ...(categoryFormat && { categoryFormat }),
    values,
    ...(format && { format }),
    ...(isBubbles(group) && { sizes }),
    trends: childrenNamed(series, 'c:trendline').slice(0, mostTrends),
    // One for each direction
    errors: childrenNamed(series, 'c:errBars').slice(0, 2),
    config: {
      type: group.kind,
      axis2: group.axis2 || undefined,
      ...readSeriesLook({ element: series, group, index, values }, source),
      joinsGaps: (source.skipsErrors && lacksOnlyErrors(cells)) || undefined,
      smooth: ((group.kind === 'line' || isScatter) && isOn(series, 'c:smooth')) || undefined,
      label: readPointLabels(series, group, labelled, source),
    },
  }
}

/** The elements that hold the categories or places of the points, and their values. */
function cellNames({ kind, isTurned }: PlotGroup): readonly [across: string, values: string] {
  if (kind !== 'scatter') return ['c:cat', 'c:val']
  return isTurned ? ['c:yVal', 'c:xVal'] : ['c:xVal', 'c:yVal']
}

/** What the file calls the series, or "". */
function readName(series: XmlElement): string {
  const words = childElement(series, 'c:tx')
  const written = childElement(words, 'c:v')
  return written ? ownText(written) : readLabels(words).join(' ')
}

/** The places of points, which are counted from 1 where the file has none. */
const countIfEmpty = (places: (number | null)[], values: readonly unknown[]): (number | null)[] =>
  places.some(place => place !== null) ? places : values.map((_, at) => at + 1)

function readCategories(cells: XmlElement | undefined, group: PlotGroup): (string | null)[] {
  const nested =
    group.kind !== 'pie' && readNestedLabels(cells, isSideways(group) ? 'before' : 'below')
  return nested || readLabels(cells, readNumberFormat(childElement(group.axes[0], 'c:numFmt')))
}

/** No dates where formulas are still to be computed: programs that don't compute them store 0 for each. */
function readDates(categories: XmlElement | undefined): Pick<ReadSeries, 'dates'> {
  const dates = readNumbers(categories)
  return dates.includes(0) ? {} : { dates }
}

/** Whether the axis is one of dates. With `c:auto`, it becomes one by itself where its cells have dates. */
const showsDates = (axis: XmlElement | undefined, format: string | undefined): boolean =>
  axis?.name === 'c:dateAx' || (isOn(axis, 'c:auto') && isDateFormat(format))
