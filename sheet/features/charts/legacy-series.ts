import { isRecord } from '#common/is-record.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { RangeAddress } from '../../syntax/range-address.ts'
import { groupRanges } from './cell-lines.ts'
import { joinSeriesRanges, type SeriesRanges } from './join-series-ranges.ts'
import { findRangeGrid } from './range-grid.ts'
import { joinLabels, listSeriesReferences } from './series-references.ts'
import { listStoredSeries, readSeriesRanges } from './stored-series.ts'

/** A chart whose series name their own ranges gets one range for all, and the layout of a table. */
export function migrateLegacySeries(chart: FeatureJson, sheet: Sheet): FeatureJson {
  const { plotArea } = chart
  const listed = listStoredSeries(chart)
  const isLegacy = listed.some(one => one.cat || one.tx || one.val)
  if (!isRecord(plotArea) || !isLegacy) return chart

  const read = (text: unknown) => readSeriesRanges(text, sheet)
  const series = listed.map(
    ({ cat, tx, val, axis2 }): SeriesRanges => ({
      cat: read(cat),
      tx: read(tx),
      val: read(val),
      isSecond: axis2 === true,
    }),
  )
  const filled = series.filter(({ val }) => val.length > 0)
  /** Each series is a column. */
  const isSwitched =
    typeof plotArea.switchRowColumn === 'boolean' ? plotArea.switchRowColumn : areColumns(filled)
  const hasCat = filled.some(({ cat }) => cat.length > 0)
  const hasTx = filled.some(({ tx }) => tx.length > 0)
  const { ownData, ...rest } = chart
  const ranges = chart.displayRange ? [] : joinSeriesRanges(filled, isSwitched ? 'row' : 'col')
  if (ownData && !saysTheSame(ranges, series, isSwitched)) {
    // No list of ranges says what this chart shows, so it goes on showing its own table.
    // A turned chart has its series in reverse. Still, the first one in the file gives each axis its format.
    const ofFile = chart.isTurned ? series.toReversed() : series
    const axes = formatValueAxes(plotArea, ofFile, sheet)
    return { ...rest, ownData, plotArea: { ...plotArea, ...axes, ...ownLayout } }
  }
  const isLayoutKnown =
    plotArea.useRowHeader !== undefined && plotArea.useColumnHeader !== undefined
  return {
    ...rest,
    displayRange: chart.displayRange || joinLabels(ranges),
    plotArea: {
      ...plotArea,
      switchRowColumn: isSwitched,
      ...(!isLayoutKnown && {
        useRowHeader: isSwitched ? hasTx : hasCat,
        useColumnHeader: isSwitched ? hasCat : hasTx,
      }),
    },
  }
}

/** A table of a chart's own has labels on both sides, and a row for each series. */
const ownLayout = { switchRowColumn: false, useRowHeader: true, useColumnHeader: true } as const

/** Each axis writes numbers as the cells of its first series do. */
function formatValueAxes(
  { yAxis, yAxis2 }: Readonly<Record<string, unknown>>,
  series: readonly SeriesRanges[],
  sheet: Sheet,
) {
  const firstOn = (second: boolean) =>
    series.find(({ isSecond, val }) => isSecond === second && val.length > 0)?.val[0]
  return {
    yAxis: withCellFormat(yAxis, firstOn(false), sheet),
    yAxis2: withCellFormat(yAxis2, firstOn(true), sheet),
  }
}

/** A chart's own values have no format: its axis takes that of the cells, unless it has one itself. */
function withCellFormat(axis: unknown, values: RangeAddress | undefined, sheet: Sheet): unknown {
  if (!values || (isRecord(axis) && axis.numberFormat)) return axis
  const { sheetInfo, from } = values
  const source = sheet.getWorkbook().getSheetById(sheetInfo!.sheetId)
  const numberFormat = source?.getComputedCellStyle(from.row, from.col).getNumberFormat().fc
  return numberFormat ? { ...(isRecord(axis) && axis), numberFormat } : axis
}

/** Whether the cells of the ranges, read as a table, are those that every series names for itself. */
function saysTheSame(
  ranges: readonly RangeAddress[],
  series: readonly SeriesRanges[],
  isSwitched: boolean,
): boolean {
  const grid = findRangeGrid(ranges)
  const axis = isSwitched ? 'col' : 'row'
  const lineCount = groupRanges(grid, ranges, isSwitched).reduce(
    (sum, [first]) => sum + first!.to[axis] - first!.from[axis] + 1,
    0,
  )
  if (lineCount !== series.length + 1) return false
  const layout = { isSwitched, hasCategories: true, hasNames: true }
  const read = listSeriesReferences(grid, ranges, layout)
  return series.every(({ cat, tx, val }, at) => {
    const { tx: name, val: values } = read.series[at]!
    return joinLabels(cat) === read.cat && joinLabels(tx) === name && joinLabels(val) === values
  })
}

/** Whether each series is a column of the sheet and not a row. Where nothing tells, it is taken to be a column. */
function areColumns(series: readonly SeriesRanges[]): boolean {
  for (const { val } of series) {
    const [first, second] = val
    if (first!.getWidth() > 1) return false
    if (first!.getHeight() > 1) return true
    if (!second) continue
    if (second.to.row > first!.to.row) return true
    if (second.to.col > first!.to.col) return false
  }
  // With one cell for each series, it shows in how the first two lie to each other.
  const [first, second] = series.flatMap(({ val }) => val)
  return !first || !second || second.to.row <= first.to.row
}
