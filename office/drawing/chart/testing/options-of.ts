import type { DataTable } from '../chart-data.ts'
import { ChartNodeModel } from '../node-model.ts'

/** The chart library's options, read deep inside. */
// biome-ignore lint/suspicious/noExplicitAny: their types name every part as one that may be missing
export type Deep = any

/** Of a chart that somebody made here. */
export function ownOptionsOf(config?: unknown, data?: DataTable): Deep {
  return ChartNodeModel.fromAttrs({ config, data }).getChartOptions(560, 410)
}

/** Two series with a value for each of two categories. */
export const smallTable: DataTable = [
  ['', 'a', 'b'],
  ['s', 1, 3],
  ['t', 2, 2],
]

/** Of a chart from an office file, whose plot area has 400 px each way. */
export function officeOptionsOf(chart: object, plotArea: object, data = smallTable): Deep {
  const layout = { enabled: true }
  const config = {
    isImported: true,
    legend: { position: 'r' },
    ...chart,
    plotArea: { layout, ...plotArea },
  }
  return ChartNodeModel.fromAttrs({ config, data }).getChartOptions(400, 400)
}

/** Of a chart from an office file whose plot area finds its place by itself. */
export function placedOptionsOf(chart: object, plotArea: object = {}, data = smallTable): Deep {
  const config = {
    isImported: true,
    legend: { hidden: true },
    textStyle: { fontSize: 10 },
    ...chart,
    plotArea,
  }
  return ChartNodeModel.fromAttrs({ config, data }).getChartOptions(600, 400)
}

/** A category and a series without any values, and texts in the place of some. */
export const gappyTable: DataTable = [
  ['', 'A', '', 'C'],
  ['first', 1, 'x', 3],
  ['empty', '', null, ''],
  ['third', -5, null, 'text'],
]
