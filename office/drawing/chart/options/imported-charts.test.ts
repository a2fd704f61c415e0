import { expect, it } from 'vitest'
import type { DataTable } from '../data-table.ts'
import { ChartNodeModel } from '../node-model.ts'

// biome-ignore lint/suspicious/noExplicitAny: the chart library's options, read deep inside
type Deep = any

const table: DataTable = [
  ['', 'a', 'b'],
  ['s', 1, 3],
  ['t', 2, 2],
]

/** Of a chart from an office file, whose plot area has 400 px each way. */
function optionsOf(chart: object, plotArea: object): Deep {
  const layout = { enabled: true }
  const config = {
    isImported: true,
    legend: { position: 'r' },
    ...chart,
    plotArea: { layout, ...plotArea },
  }
  return ChartNodeModel.fromAttrs({ config, data: table }).getChartOptions(400, 400)
}

it('sets rings around each other, and a pie in their middle or, as a needle, over them', () => {
  const radiiOf = (...series: object[]) =>
    optionsOf({ chartType: 'pie' }, { series }).series.map(({ radius }: Deep) => radius)
  const ring = { holeSize: 50 }
  expect(radiiOf(ring, ring)).toEqual([
    [100, 150],
    [150, 200],
  ])
  expect(radiiOf(ring, {})).toEqual([
    [100, 200],
    [0, 100],
  ])
  expect(radiiOf(ring, { pieColors: ['#ffffff00', '#000000'] })[1]).toEqual([0, 200])
  expect(radiiOf({}, {})).toEqual([[0, 200]])
})

it('shows lines in the legend as they are: with their marks, plain, or not at all', () => {
  const iconOf = (chartType: string, symbol: string, width: number) =>
    optionsOf({ chartType }, { series: [{ marker: { symbol }, lineStyle: { width } }] }).legend
      .data[0].icon
  expect(iconOf('line', 'square', 2)).toBe('inherit')
  expect(iconOf('scatter', 'square', 2)).toBe('inherit')
  expect(iconOf('line', 'none', 2)).toBe('line')
  expect(iconOf('line', 'none', 0)).toBe('none')
  expect(iconOf('area', 'square', 0)).toBe('rect')
})

it('gives the title of names beside lying bars room, and lays what tells how exact they are beside them', () => {
  const spans = [{ ranges: [[0, 1, 2]], series: 0 }]
  const series = [{ type: 'bar' }, { type: 'bar' }]
  const { grid, yAxis, ...options } = optionsOf(
    { chartType: 'bar', barDir: 'bar' },
    { series, spans, xAxis: { title: { text: 'Towns', textStyle: { fontSize: 10 } } } },
  )
  expect(grid).toMatchObject({ left: 26, bottom: 0 })
  expect(yAxis.nameGap).toBeLessThan(40)
  expect(options.series[2]).toMatchObject({ type: 'custom', encode: { x: [1, 2], y: 0 } })
})

it('colours single marks on a line, which keeps its own colour', () => {
  const series = [{ color: '#0000ff', pointColors: [null, '#ff0000'] }]
  const [{ itemStyle, lineStyle }] = optionsOf({ chartType: 'line' }, { series }).series
  expect([0, 1].map(dataIndex => itemStyle.color({ dataIndex }))).toEqual(['#0000ff', '#ff0000'])
  expect(lineStyle.color).toBe('#0000ff')
})
