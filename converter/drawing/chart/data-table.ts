/*
 * Turns the values of a chart into a grid of shapes below its plot area. `readDataTable` decides
 * whether the chart can have such a table and writes its numbers as texts; `placeDataTable` then
 * measures names and heads, sets the margins of the layout and builds a box for each cell. Margins
 * and shapes come from the same numbers, so columns stand under their categories only if both
 * results are used together. Sizes are in px until `emuFromPx` converts them, while the margins of
 * a layout are in centimetres.
 */
import { writeNumber } from '#office/drawing/chart/number-shape.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { Box } from '../figure.ts'
import { emuFromPx } from '../units.ts'
import type { ChartJson } from './chart-json.ts'
import { isOn } from './child-values.ts'
import { readNumberShape } from './number-shape.ts'
import {
  engineEdge,
  engineGap,
  estimateWidth,
  type Margins,
  plotEdge,
  pxOfCentimetre,
  toLayout,
} from './plot-margins.ts'
import { readTextStyle } from './read-chart-text.ts'
import type { ReadSeries } from './read-series.ts'

/** The values of a chart, written below it in columns under their categories (`c:dTable`). */
export interface DataTable {
  /**
   * Nested categories have a line break between their levels, which `countLines` relies on.
   */
  readonly categories: readonly string[]
  readonly rows: readonly DataRow[]
}

interface DataRow {
  readonly name: string
  readonly values: readonly string[]
  /** of what stands for the series beside its name */
  readonly color: string | undefined
  readonly isLine: boolean
}

/** More can't be read. */
const mostCells = 400

/** Undefined for charts whose categories don't stand side by side in the order of the file. */
export function readDataTable(
  plot: XmlElement,
  series: readonly ReadSeries[],
  { chartType, barDir, isRound, plotArea }: ChartJson['config'],
): DataTable | undefined {
  const isUpright = barDir !== 'bar' && !isRound && !['pie', 'scatter'].includes(chartType)
  const isBackwards = plotArea.xAxis?.scaling.orientation === 'maxMin'
  if (!childElement(plot, 'c:dTable') || !isUpright || isBackwards) return undefined
  // The first series gives the columns for all rows: longer rows are cut to its length, and
  // shorter ones end in empty cells.
  const categories = series[0]!.categories.map(name => String(name ?? ''))
  // 100 categories of 4 series make 400 cells and still fit, while 101 give no table. Without
  // categories, the width of a column would be a division by zero.
  if (categories.length * series.length > mostCells || categories.length === 0) return undefined
  const rows = series.map(({ name, values, format, group, config }) => {
    const shape = readNumberShape(format)
    const write = (value: number | null | undefined) =>
      value === null || value === undefined ? '' : (writeNumber(value, shape) ?? String(value))
    return {
      name,
      values: categories.map((_, at) => write(values[at])),
      color: config.color,
      isLine: group.kind === 'line',
    }
  })
  return { categories, rows }
}

/** In sizes of the text. */
const lineHeight = 1.2
const rowGap = 0.3
const keyWidth = 1.6
const nameGap = 1
const axisWidth = 3
const mostLines = 3
/** Of the chart's width. */
const mostNamesShare = 0.3

/** A chart that leaves its table room, and the shapes of that, which stand where the chart does. */
export function placeDataTable(
  chart: ChartJson,
  table: DataTable,
  space: XmlElement,
  box: Box,
  source: ColorSource,
): { readonly chart: ChartJson; readonly shapes: XmlElement } {
  const { config } = chart
  const element = descendant(space, 'c:chart', 'c:plotArea', 'c:dTable')!
  const look = childElement(element, 'c:txPr')
  const size = readTextStyle(look, source)?.fontSize ?? config.textStyle?.fontSize ?? 13
  const hasKeys = isOn(element, 'c:showKeys')
  const longest = Math.max(...table.rows.map(({ name }) => estimateWidth(name, size)))
  // In text of 10 px, a longest name of 40 px with keys takes 40 + (1 + 1.6) * 10 = 66 px, but
  // never more than 120 px in a chart 400 px wide.
  const names = Math.min(
    longest + (nameGap + (hasKeys ? keyWidth : 0)) * size,
    mostNamesShare * box.width,
  )
  const around = findMargins(chart, size)
  const isInner = config.plotArea.layout?.isInner === true
  // An inner layout already measures to the plot area itself, so its margins stay and the table
  // has to do with the room they leave. Otherwise the names and the labels of the value axis share
  // one strip, as wide as the wider of both.
  const left = isInner ? around.left : around.left + Math.max(names, axisWidth * size)
  const right = isInner || !config.plotArea.yAxis2 ? around.right : around.right + axisWidth * size
  // At least one text size wide, as `countLines` divides by it and wide margins could leave
  // nothing.
  const column = Math.max(size, (box.width - left - right) / table.categories.length)
  const lines = table.categories.map(name => countLines(name, size, column))
  const row = (lineHeight + rowGap) * size
  // In text of 10 px a row is 15 px high. Heads of two lines take 15 + 12 = 27 px, so a table of
  // three series is 27 + 45 = 72 px high.
  const head = row + (Math.min(mostLines, Math.max(...lines)) - 1) * lineHeight * size
  const height = head + row * table.rows.length
  const bottom = isInner ? around.bottom : around.bottom + height
  const top = box.top + box.height - bottom
  const write = cellWriter(element, look, size)
  const cells = table.rows.flatMap(({ name, values, color, isLine }, at) => {
    const place = { top: top + head + at * row, height: row }
    const start = box.left + left - names
    const key = { left: start + 0.4 * size, width: (keyWidth - 0.6) * size }
    // In text of 10 px, the key of a line is 2 px thick and that of another series 6 px, both in
    // the middle of the row.
    const thick = isLine ? 2 : 0.6 * size
    return [
      write(name, { ...place, left: start, width: names }, hasKeys ? keyWidth * size : 0),
      ...(hasKeys && color
        ? [fillBox(color, { ...key, top: place.top + (row - thick) / 2, height: thick })]
        : []),
      ...values.map((value, index) =>
        write(value, { ...place, left: box.left + left + index * column, width: column }),
      ),
    ]
  })
  const heads = table.categories.map((name, index) =>
    write(name, { top, height: head, left: box.left + left + index * column, width: column }),
  )
  const { xAxis } = config.plotArea
  // The heads take over from the axis labels, and the axis title goes, too. The layout becomes an
  // inner one in either case, as the margins now include the room for labels and names.
  const plotArea = {
    ...config.plotArea,
    ...(xAxis && { xAxis: { ...xAxis, label: { hidden: true }, title: undefined } }),
    layout: toLayout({ top: around.top, right, bottom, left }, true),
  }
  return {
    chart: { ...chart, config: { ...config, plotArea } },
    shapes: makeElement('p:spTree', {}, [...heads, ...cells]),
  }
}

/** The names of outer levels stand in lines of their own. */
const countLines = (name: string, size: number, width: number): number =>
  name
    .split('\n')
    .reduce((sum, line) => sum + Math.max(1, Math.ceil(estimateWidth(line, size) / width)), 0)

/** px beside the plot area with its labels. Where the chart leaves them open, there is a legend above it. */
function findMargins({ config }: ChartJson, size: number): Margins {
  const { layout } = config.plotArea
  const px = (centimetres = 0) => centimetres * pxOfCentimetre
  if (layout?.enabled) {
    const { top, right, bottom, left } = layout
    return { top: px(top), right: px(right), bottom: px(bottom), left: px(left) }
  }
  // A title in text of 20 px takes 28 px and a gap. The legend below it gets a line of 1.4 text
  // sizes.
  const title = config.title ? 1.4 * (config.title.textStyle?.fontSize ?? size) + engineGap : 0
  const top = engineEdge + title + 1.4 * size + engineGap
  return { top, right: plotEdge, bottom: plotEdge, left: plotEdge }
}

type Place = Pick<Box, 'left' | 'top' | 'width' | 'height'>

const makeProperties = ({ left, top, width, height }: Place, paint: readonly XmlElement[]) =>
  makeElement('p:spPr', {}, [
    makeElement('a:xfrm', {}, [
      makeElement('a:off', { x: emuFromPx(left), y: emuFromPx(top) }),
      makeElement('a:ext', { cx: emuFromPx(width), cy: emuFromPx(height) }),
    ]),
    makeElement('a:prstGeom', { prst: 'rect' }),
    ...paint,
  ])

function fillBox(color: string, place: Place): XmlElement {
  // Only the six digits of the colour are kept: `#4472c480` becomes `4472c4`.
  const fill = makeElement('a:solidFill', {}, [
    makeElement('a:srgbClr', { val: color.slice(1, 7) }),
  ])
  return makeElement('p:sp', {}, [makeProperties(place, [fill])])
}

/** Writes a text in the middle of its cell, or beside what stands at its left: `inset` px. */
function cellWriter(table: XmlElement, text: XmlElement | undefined, size: number) {
  const own = descendant(text, 'a:p', 'a:pPr', 'a:defRPr')
  // A px is 0.75 pt and `sz` counts hundredths of a point, so 13 px become 975. Attributes from
  // the file are spread later and win.
  const look = makeElement(
    'a:rPr',
    { sz: Math.round(size * 75), ...own?.attributes },
    own?.children,
  )
  // Any one of the three borders puts the table's line around each cell.
  const hasLines = ['c:showHorzBorder', 'c:showVertBorder', 'c:showOutline'].some(name =>
    isOn(table, name),
  )
  const line = childElement(childElement(table, 'c:spPr'), 'a:ln')
  const paint = [makeElement('a:noFill'), ...(hasLines && line ? [line] : [])]
  return (words: string, place: Place, inset = 0): XmlElement => {
    const room = { lIns: emuFromPx(inset), rIns: 0, tIns: 0, bIns: 0, anchor: 'ctr' }
    const run = makeElement('a:r', {}, [look, makeElement('a:t', {}, [words])])
    const align = makeElement('a:pPr', { algn: inset ? 'l' : 'ctr' })
    return makeElement('p:sp', {}, [
      makeProperties(place, paint),
      makeElement('p:txBody', {}, [
        makeElement('a:bodyPr', room),
        makeElement('a:p', {}, [align, run]),
      ]),
    ])
  }
}
