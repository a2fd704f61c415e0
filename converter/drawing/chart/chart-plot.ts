import { localName } from '../../xml/local-name.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readFlag } from '../read-values.ts'
import { AutomaticLook } from './automatic-look.ts'
import type { ChartKind } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, extensionsOf } from './child-values.ts'
import { labelFormat } from './plot-axes.ts'
import {
  findAxes,
  findGroups,
  findSeries,
  hasSeries,
  type PlotAxes,
  type PlotGroup,
} from './plot-group.ts'
import { type ReadSeries, readSeries } from './read-series.ts'
import { haveEvenDates, type SpreadSeries, spreadDates } from './spread-dates.ts'
import { toShares } from './to-shares.ts'
import { readTrendLines } from './trend-lines.ts'

/** The series of a chart, with all that is drawn of them. */
export interface ChartPlot {
  /** `c:plotArea` */
  readonly element: XmlElement
  readonly axes: PlotAxes
  readonly groups: readonly [PlotGroup, ...PlotGroup[]]
  readonly source: ChartSource
  readonly kind: ChartKind | 'hybrid'
  /** Whether its groups are all of one kind, and stacked alike. */
  readonly isUniform: boolean
  /** the series with the values of the file */
  readonly own: readonly ReadSeries[]
  /** the same series with the values that are drawn: shares, where those are stacked */
  readonly series: readonly ReadSeries[]
  /** only for categories that are dates: `series` with places for the days, months or years between these */
  readonly spread: SpreadSeries | undefined
  /** `series`, spread by their dates where they are, and then all trend lines */
  readonly shown: readonly ReadSeries[]
}

/** Newer programs let authors choose whether #N/A counts as a blank cell. */
const showsErrorsAsBlank = (chart: XmlElement | undefined) =>
  extensionsOf(chart)
    .flatMap(extension => elements(extension).flatMap(elements))
    .some(one => localName(one) === 'dispNaAsBlank' && readFlag(one.attributes.val ?? '1'))

/** Undefined for a chart without series. */
export function readChartPlot(
  space: XmlElement,
  element: XmlElement,
  colors: ColorSource,
): ChartPlot | undefined {
  const axes = findAxes(element)
  const [first, ...others] = findGroups(element, axes).filter(hasSeries)
  if (!first) return undefined
  const groups = [first, ...others] as const
  const found = findSeries(groups)
  const source = {
    ...colors,
    look: new AutomaticLook(space, colors, found.length),
    skipsErrors: !showsErrorsAsBlank(childElement(space, 'c:chart')),
  }
  const own = found.map((one, at) => readSeries(one, at, source))
  const series = toShares(own)
  const [names] = first.axes
  const breaksLines = childValue(childElement(space, 'c:chart'), 'c:dispBlanksAs') !== 'span'
  // A table of values has a column for each date, and a radar chart a spoke: neither has room for the days between.
  const isTabled = childElement(element, 'c:dTable') !== undefined && haveEvenDates(series)
  const isRound = groups.some(group => group.element.name === 'c:radarChart')
  const spread =
    isTabled || isRound
      ? undefined
      : spreadDates(series, names, labelFormat(names, series), breaksLines)
  const placed = spread?.series ?? series
  const shown = [...placed, ...readTrendLines(placed, source)]
  const kind = shown.some(({ group }) => group.kind !== first.kind) ? 'hybrid' : first.kind
  const isUniform = kind !== 'hybrid' && groups.every(({ stacking }) => stacking === first.stacking)
  return { element, axes, groups, source, kind, isUniform, own, series, spread, shown }
}
