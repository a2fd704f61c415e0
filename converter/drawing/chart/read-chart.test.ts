import { expect, it } from 'vitest'
import { readTheme } from '../read-theme.ts'
import { xml } from '../testing/drawing-fixtures.ts'
import { readChart } from './read-chart.ts'

const points = (values: readonly (string | number | null)[]) =>
  `<c:ptCount val="${values.length}"/>${values
    .map((value, at) => (value === null ? '' : `<c:pt idx="${at}"><c:v>${value}</c:v></c:pt>`))
    .join('')}`

const numbers = (name: string, values: readonly (number | null)[], format = 'General') =>
  `<c:${name}><c:numRef><c:numCache><c:formatCode>${format}</c:formatCode>${points(values)}</c:numCache></c:numRef></c:${name}>`

const series = (name: string, content: string) =>
  `<c:ser><c:tx><c:strRef><c:strCache>${points([name])}</c:strCache></c:strRef></c:tx>${content}</c:ser>`

const read = (plot: string, more = '') =>
  readChart(
    xml(`<c:chartSpace><c:chart><c:plotArea>${plot}</c:plotArea>${more}</c:chart></c:chartSpace>`),
    { theme: readTheme(undefined) },
  )

it('reads bars and a line on an axis of its own, with gaps and dates', () => {
  const chart = read(
    `<c:barChart><c:grouping val="clustered"/>
      ${series('North', numbers('cat', [43831, 43862], 'mmm\\ yy') + numbers('val', [5, null]))}
      <c:axId val="1"/><c:axId val="2"/></c:barChart>
    <c:lineChart>
      ${series('Share', `<c:order val="1"/><c:spPr><a:ln w="19050"><a:solidFill><a:srgbClr val="00FF00"/></a:solidFill></a:ln></c:spPr>${numbers('val', [3, 4])}`)}
      <c:axId val="3"/><c:axId val="4"/></c:lineChart>
    <c:catAx><c:axId val="1"/></c:catAx>
    <c:valAx><c:axId val="2"/><c:scaling><c:min val="0"/></c:scaling><c:majorGridlines/></c:valAx>
    <c:catAx><c:axId val="3"/></c:catAx><c:valAx><c:axId val="4"/><c:delete/></c:valAx>`,
    '<c:legend><c:legendPos val="b"/></c:legend>',
  )
  expect(chart?.data).toEqual([
    ['', 'Jan 20', 'Feb 20'],
    ['North', 5, null],
    ['Share', 3, 4],
  ])
  expect(chart?.config).toMatchObject({
    chartType: 'hybrid',
    legend: { position: 'b' },
    plotArea: {
      yAxis: { scaling: { min: 0 }, majorGridLines: {} },
      yAxis2: { label: { hidden: true }, majorGridLines: { hidden: true } },
      series: [
        { type: 'bar', color: '#4f81bd', label: { hidden: true } },
        { type: 'line', color: '#00ff00', axis2: true, lineStyle: { width: 2 } },
      ],
    },
  })
})

it('reads how wide bars are, and where the axes cross', () => {
  const chart = read(
    `<c:barChart><c:barDir val="bar"/>${series('a', numbers('val', [-5, 5]))}${series('b', '')}
      <c:gapWidth val="50"/><c:overlap val="-20"/><c:axId val="1"/><c:axId val="2"/></c:barChart>
    <c:catAx><c:axId val="1"/><c:scaling><c:orientation val="maxMin"/></c:scaling>
      <c:majorTickMark val="none"/><c:tickLblPos val="low"/><c:crossAx val="2"/><c:crosses val="autoZero"/></c:catAx>
    <c:valAx><c:axId val="2"/><c:delete val="1"/><c:crossAx val="1"/><c:crosses val="max"/></c:valAx>`,
  )
  expect(chart?.config).toMatchObject({ gapWidth: 50, overlap: -20 })
  const { xAxis, yAxis } = chart!.config.plotArea
  expect(xAxis).toMatchObject({ crosses: 0, labelPlace: 'low', lineColor: '#868686' })
  expect(xAxis).not.toHaveProperty('tickMark')
  expect(yAxis?.crosses).toBe('max')
  expect(yAxis).not.toHaveProperty('lineColor')
  // Read downwards, bars and their names have the file's order.
  expect(chart?.data.map(([name]) => name)).toEqual(['', 'a', 'b'])
})

it('turns stacked percentages into numbers, and titles a single series', () => {
  const stacked = (content: string) =>
    read(`<c:areaChart><c:grouping val="percentStacked"/>${content}</c:areaChart>`)
  const two = stacked(series('a', numbers('val', [1, 0])) + series('b', numbers('val', [3, 0])))
  expect(two?.data.slice(1)).toEqual([
    ['a', 25, 0],
    ['b', 75, 0],
  ])
  expect(two?.config).toMatchObject({ grouping: 'stacked', legend: { hidden: true } })
  expect(two?.config.title).toBeUndefined()
  expect(stacked(series('a', numbers('val', [1])))?.config.title).toEqual({
    text: 'a',
    textStyle: { fontSize: 24 },
  })
})

it('gives points at different places columns of their own', () => {
  const chart = read(`<c:scatterChart>
    ${series('a', numbers('xVal', [1, 2]) + numbers('yVal', [10, 20]))}
    ${series('b', numbers('xVal', [1.5]) + numbers('yVal', [30]))}</c:scatterChart>`)
  expect(chart?.data).toEqual([
    ['', 1, 2, 1.5],
    ['a', 10, 20, null],
    ['b', null, null, 30],
  ])
})

it('sizes bubbles by their area, where the table has their values', () => {
  const bubbles = (name: string, places: number[], sizes: number[]) =>
    series(name, numbers('xVal', places) + numbers('yVal', places) + numbers('bubbleSize', sizes))
  const chart = read(`<c:bubbleChart>${bubbles('a', [1, 2], [4, -1])}${bubbles('b', [3], [16])}
    <c:bubbleScale val="50"/></c:bubbleChart>`)
  expect(chart?.config.plotArea.series.map(({ pointSizes }) => pointSizes)).toEqual([
    [0.25, 0, null],
    [null, null, 0.5],
  ])
})

it('colours the slices of a ring', () => {
  const slice = `<c:dPt><c:idx val="1"/><c:spPr><a:solidFill><a:srgbClr val="123456"/></a:solidFill></c:spPr></c:dPt>
    <c:dLbls><c:showPercent val="1"/></c:dLbls>`
  const chart = read(
    `<c:doughnutChart>${series('a', slice + numbers('val', [1, 2]))}<c:holeSize val="60"/></c:doughnutChart>`,
  )
  expect(chart?.config).toMatchObject({
    chartType: 'pie',
    plotArea: {
      series: [
        {
          holeSize: 60,
          pieColors: ['#4f81bd', '#123456'],
          label: { showPercent: true, showVal: false },
        },
      ],
    },
  })
})

it('bounds the points that a damaged file promises', () => {
  const far =
    '<c:val><c:numLit><c:ptCount val="2000000000"/><c:pt idx="1"><c:v>1</c:v></c:pt></c:numLit></c:val>'
  expect(read(`<c:barChart><c:ser>${far}</c:ser></c:barChart>`)?.data[1]?.length).toBe(2001)
})

it('reads the format of dates once it is as long as no real one', () => {
  const dates = numbers('cat', new Array(5000).fill(43831), `yyyy${'['.repeat(50_000)}`)
  const chart = read(`<c:lineChart><c:ser>${dates}${numbers('val', [1])}</c:ser></c:lineChart>`)
  expect(chart?.data[0]?.[1]).toMatch(/^2020/)
})

it('draws no more points than a chart has pixels, and keeps the peaks', () => {
  const values = Array.from({ length: 10_000 }, (_, at) => (at === 5555 ? 99 : at % 2))
  const row = read(`<c:lineChart><c:ser>${numbers('val', values)}</c:ser></c:lineChart>`)?.data[1]
  expect(row).toHaveLength(2001)
  expect(row?.filter(value => value === 99)).toHaveLength(1)
})
