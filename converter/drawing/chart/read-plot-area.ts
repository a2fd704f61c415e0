import { childElement } from '../../xml/xml-element.ts'
import type { ChartAxisJson, ChartJson, ChartPlotAreaJson, ChartSeriesJson } from './chart-json.ts'
import type { ChartPlot } from './chart-plot.ts'
import { alignToRow, countCategories, findColumns } from './chart-table.ts'
import { formatAxes } from './format-axes.ts'
import { movePoints } from './move-points.ts'
import { nameDates } from './name-dates.ts'
import { findPlaces, placePoints } from './place-points.ts'
import { type ReadAxes, readAxes } from './plot-axes.ts'
import { readGround } from './read-ground.ts'
import { readPlotPlace } from './read-plot-place.ts'
import type { ReadSeries } from './read-series.ts'
import { readTableValues, readValueTable, type TableValues } from './read-value-table.ts'
import { scaleAxes } from './scale-axes.ts'
import { findShownPlaces } from './thin-out.ts'
import { readSpans } from './value-spans.ts'

/** `blanks` says how lines go over missing values, `data` is what the series are drawn of. */
export function readPlotArea(
  plot: ChartPlot,
  data: ChartJson['data'],
  blanks: string | undefined,
): ChartPlotAreaJson {
  const { element, source, own, series, spread } = plot
  const axes = readPlotAxes(plot)
  const count = countCategories(plot.shown)
  const columnOf = findColumns(plot.shown, spread?.placeOf ?? (at => at))
  const placesOf = (one: ReadSeries) => findPlaces(one, plot, axes.xAxis)
  const spans = readSpans(series, axes, { columnOf, placesOf }, source)
  const valueTable = readValueTable(element, own, source)
  // In the order of `own`, which `plot.shown` begins with: the trend lines after these have no row in the table.
  const tableValues = valueTable ? own.map(one => readTableValues(one, spread !== undefined)) : []
  return {
    ...readGround(element, source),
    place: readPlotPlace(element),
    valueTable,
    ...axes,
    series: plot.shown.map((one, at) => {
      const toPlace = placesOf(one)
      return {
        ...configureSeries(one, plot, data[at + 1]!, count, tableValues[at]),
        ...(toPlace && { curve: placePoints(one, toPlace) }),
      }
    }),
    blankAs: readBlanks(blanks, plot),
    spans: spans.length > 0 ? spans : undefined,
  }
}

function readBlanks(
  blanks: string | undefined,
  { kind, spread }: ChartPlot,
): ChartPlotAreaJson['blankAs'] {
  // Lines go on over the days without a point.
  if (blanks === 'span' || (spread && !spread.hasGaps)) return 'span'
  // Neither those days nor the places of other series' points are gaps.
  return blanks === 'zero' && !spread && kind !== 'scatter' ? 'zero' : 'gap'
}

function readPlotAxes(plot: ChartPlot): ReadAxes {
  const { groups, source, series, spread } = plot
  const axes = readAxes(groups, plot.axes, source)
  // A value table has columns of one width, so the outermost categories need half a column on either side.
  if (axes.xAxis && childElement(plot.element, 'c:dTable')) axes.xAxis.reachesEnds = undefined
  const dates = spread?.days ?? series.find(one => one.dates?.length)?.dates
  const [names] = groups[0].axes
  if (dates && axes.xAxis) axes.xAxis.named = nameDates(names, dates)
  if (names?.name === 'c:dateAx') {
    for (const axis of [axes.yAxis, axes.yAxis2]) if (axis) crossAtDay(axis, dates)
  }
  scaleAxes(axes, plot)
  formatAxes(axes, plot)
  return axes
}

/**
 * Replaces the day at which an axis crosses one of dates by that day's place. Without dates, days are counted from
 * one.
 */
function crossAtDay(axis: ChartAxisJson, dates: readonly (number | null)[] | undefined): void {
  const day = axis.crosses
  if (typeof day !== 'number') return
  const place = dates ? dates.findIndex(date => date !== null && date >= day) : day - 1
  axis.crosses = place < 0 ? 'max' : place
}

/** `row` is the series' row in the table of the chart, which has `count` categories in the file. */
function configureSeries(
  series: ReadSeries,
  { kind, isUniform }: ChartPlot,
  row: ChartJson['data'][number],
  count: number,
  tableValues: TableValues | undefined,
): ChartSeriesJson {
  const { type, ...config } =
    kind === 'scatter'
      ? movePoints(series.config, list => alignToRow(list, series.values, row))
      : thinOutPoints(series, count)
  return {
    type: kind === 'hybrid' ? type : undefined,
    stacked: (!isUniform && series.group.stacking !== undefined) || undefined,
    ...config,
    ...tableValues,
  }
}

/** The settings of a series. Those of single points are where the table has the values of these. */
function thinOutPoints({ values, config }: ReadSeries, count: number): ChartSeriesJson {
  const shown = findShownPlaces(values, count)
  return shown ? movePoints(config, list => shown.map(place => list[place] ?? null)) : config
}
