/*
 * Lists charts to be drawn one after another, each a stored configuration with an optional table
 * and size. Several entries share the tables at the top and read them by rows or, with
 * `switchRowColumn`, by columns. Mapped arrays are spread into the list where charts differ in one
 * setting, such as the place of the legend.
 */
import type { DataTable } from '../chart-data.ts'
import type { JsonRecord } from '../values.ts'

export interface SampleChart {
  readonly name: string
  readonly config: JsonRecord | null
  /**
   * Left out, the chart shows the model's default table: three series over four categories.
   */
  readonly data?: DataTable
  /**
   * In pixels; the demo page takes 560 by 410 where they are left out.
   */
  readonly width?: number
  readonly height?: number
}

/**
 * Read by rows, this would be four series of one value each. The entries that use it switch rows
 * and columns, which gives one series over four quarters.
 */
const sales: DataTable = [
  ['', 'Sales'],
  ['1st Qtr', 8.2],
  ['2nd Qtr', 3.2],
  ['3rd Qtr', 1.4],
  ['4th Qtr', 1.2],
]

const seriesOverCategories: DataTable = [
  ['', 'Category 1', 'Category 2', 'Category 3', 'Category 4'],
  ['Series 1', 4.3, 2.5, 3.5, 4.5],
  ['Series 2', 2.4, 4.4, 1.8, 2.8],
  ['Series 3', 2, 2, 3, 5],
]

/**
 * Read by rows it gives five series with long names, and switched it gives one series with five
 * slices.
 */
const equipment: DataTable = [
  ['', 'Revenue'],
  ['Camping Equipment', 1589036664],
  ['Golf Equipment', 726411367],
  ['Mountaineering Equipment', 409660134],
  ['Outdoor Protection', 75994506],
  ['Personal Accessories', 1885673308],
]

/**
 * Row 0 is the header, and the others are 30 series over three categories: row 2 is "Region number
 * 2", 2, 3, 6.
 */
const manyLines: DataTable = Array.from({ length: 31 }, (_, at) =>
  at ? [`Region number ${at}`, at, at * 1.5, at + 4] : ['', 'A', 'B', 'C'],
)

/**
 * Settings go to series by their place. Five are enough for each chart that uses this, as
 * `equipment` read by rows has the most series.
 */
const noLabels = [0, 1, 2, 3, 4].map(() => ({ label: { hidden: true } }))

/**
 * The entries with `manyLines` map over its header row too, so they hold 31 label settings for 30
 * series. In the small charts, spreading null adds nothing, which leaves the first of them with
 * the default kind of chart.
 */
export const sampleCharts: readonly SampleChart[] = [
  { name: 'Default', config: null },
  { name: 'Lines', config: { chartType: 'line' } },
  { name: 'Areas, stacked', config: { chartType: 'area', grouping: 'stacked' } },
  {
    name: 'Pie',
    config: {
      chartType: 'pie',
      plotArea: { series: [{ label: { showCat: true, showPercent: true } }] },
    },
  },
  { name: 'Scatter', config: { chartType: 'scatter' } },
  {
    name: 'Bars and lines on two axes',
    config: {
      chartType: 'hybrid',
      plotArea: { series: [{ type: 'bar' }, { type: 'bar' }, { type: 'line', axis2: true }] },
    },
  },
  ...(['t', 'l', 'b'] as const).map(position => ({
    name: `Legend at "${position}", with titles`,
    config: {
      title: 'Sales by quarter',
      subtitle: 'in millions',
      legend: { position },
      plotArea: { series: noLabels, xAxis: { title: 'Quarter' }, yAxis: { title: 'Sales' } },
    },
  })),
  {
    name: 'Sideways bars',
    config: { barDir: 'bar', plotArea: { series: noLabels } },
    data: seriesOverCategories,
  },
  {
    name: 'One series of sideways bars',
    config: {
      barDir: 'bar',
      title: 'Sales',
      plotArea: { switchRowColumn: true, series: noLabels },
    },
    data: sales,
  },
  {
    name: 'One line without markers',
    config: {
      chartType: 'line',
      title: 'Sales',
      plotArea: { switchRowColumn: true, series: [{ marker: false, label: { hidden: true } }] },
    },
    data: sales,
  },
  {
    name: 'Long names and large numbers',
    config: { plotArea: { series: noLabels, yAxis: { title: 'Revenue' } } },
    data: equipment,
  },
  {
    name: 'Doughnut with a legend below',
    config: {
      chartType: 'pie',
      legend: { position: 'b' },
      plotArea: { switchRowColumn: true, series: [{ holeSize: 50 }] },
    },
    data: equipment,
  },
  ...(['t', 'r', 'b', 'l'] as const).map(position => ({
    name: `More names than have room at "${position}"`,
    config: {
      chartType: 'line',
      title: 'A title that says so much about the chart that it needs a second line for it',
      legend: { position },
      plotArea: { series: manyLines.map(() => ({ label: { hidden: true } })) },
    },
    data: manyLines,
  })),
  {
    name: 'Values far from zero and below it',
    config: { plotArea: { series: noLabels } },
    data: [
      ['', 'A', 'B', 'C'],
      ['Series 1', -4, 2, 3],
      ['Series 2', 2, -3, 5],
    ],
  },
  ...[null, { chartType: 'pie' }, { barDir: 'bar', legend: { position: 'b' } }].map(config => ({
    name: 'Small chart',
    config: { ...config, title: 'Sales', plotArea: { series: noLabels } },
    width: 240,
    height: 160,
  })),
]
