import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readInteger } from '../read-values.ts'
import type { ChartSeriesJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, isOn } from './child-values.ts'
import { isDateFormat } from './number-shape.ts'
import { type GroupedSeries, isBubbles, type PlotGroup } from './plot-group.ts'
import { readPointLabels } from './point-labels.ts'
import { readNumberFormat } from './read-axis.ts'
import {
  type CachedValue,
  lacksOnlyErrors,
  readFormat,
  readLabels,
  readNestedLabels,
  readNumbers,
  readOwnFormats,
  readPlaces,
} from './read-cache.ts'
import { readSeriesLook } from './series-look.ts'

export interface ReadSeries {
  readonly group: PlotGroup
  /** counted where the file gives it none */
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

/** Office programs allow more, but nobody could tell them apart. */
const mostTrends = 10

/** `place` is that of the series in the chart. */
export function readSeries(
  { element: series, group, position }: GroupedSeries,
  place: number,
  source: ChartSource,
): ReadSeries {
  const { kind } = group
  const isScatter = kind === 'scatter'
  const [xValues, yValues] = group.isTurned ? ['c:yVal', 'c:xVal'] : ['c:xVal', 'c:yVal']
  const cells = childElement(series, isScatter ? yValues! : 'c:val')
  const values = readNumbers(cells)
  const format = readFormat(cells)
  const across = childElement(series, isScatter ? xValues! : 'c:cat')
  const categoryFormat = readFormat(across)
  const numbers = isScatter ? readPlaces(across) : []
  const hasPlaces = numbers.some(value => value !== null)
  const sizes = isBubbles(group) ? readNumbers(childElement(series, 'c:bubbleSize')) : []
  const index = readInteger(childValue(series, 'c:idx') ?? String(position))
  const words = childElement(series, 'c:tx')
  const plainName = childElement(words, 'c:v')?.children.join('')
  const [names] = group.axes
  const ownName = plainName ?? readLabels(words).join(' ')
  const name = ownName || `Series${place + 1}`
  const categories = isScatter
    ? hasPlaces
      ? numbers
      : values.map((_, at) => at + 1)
    : (kind !== 'pie' && readNestedLabels(across, isLying(group) ? 'before' : 'below')) ||
      readLabels(across, readNumberFormat(childElement(names, 'c:numFmt')))
  return {
    group,
    name,
    hasOwnName: ownName !== '',
    categories,
    ...(!isScatter && showsDates(names, categoryFormat) && readDates(across)),
    ...(categoryFormat && { categoryFormat }),
    values,
    ...(format && { format }),
    ...(isBubbles(group) && { sizes }),
    trends: childrenNamed(series, 'c:trendline').slice(0, mostTrends),
    errors: childrenNamed(series, 'c:errBars').slice(0, 2),
    config: {
      type: kind,
      axis2: group.axis2 || undefined,
      ...readSeriesLook(series, group, index, values, source),
      joinsGaps: (source.skipsErrors && lacksOnlyErrors(cells)) || undefined,
      smooth: ((kind === 'line' || isScatter) && isOn(series, 'c:smooth')) || undefined,
      label: readPointLabels(
        series,
        group,
        group.isTurned
          ? { name, categories: values, values: numbers, format: categoryFormat, sizes }
          : { name, categories, values, format, ownFormats: readOwnFormats(cells), sizes },
        source,
      ),
    },
  }
}

/** Whether the categories stand below each other. */
const isLying = ({ element }: PlotGroup) => childValue(element, 'c:barDir') === 'bar'

/** None where some are still to be computed: programs that don't do so store 0 for every formula. */
function readDates(categories: XmlElement | undefined): Pick<ReadSeries, 'dates'> {
  const dates = readNumbers(categories)
  return dates.includes(0) ? {} : { dates }
}

/** Axes may become ones of time by themselves. */
const showsDates = (axis: XmlElement | undefined, format: string | undefined): boolean =>
  axis?.name === 'c:dateAx' || (isOn(axis, 'c:auto') && isDateFormat(format))
