import { expect, it } from 'vitest'
import { childElement, elements, wholeText } from '../../xml/xml-element.ts'
import { readTheme } from '../read-theme.ts'
import { numbers, points, read, series } from '../testing/chart-fixtures.ts'
import { xml } from '../testing/drawing-fixtures.ts'
import { readLabels } from './category-labels.ts'
import { childValue } from './child-values.ts'
import { countFrom1900 } from './count-from-1900.ts'
import { readNumbers } from './read-cache.ts'
import { readChart } from './read-chart.ts'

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

it('gives points of a second pair of axes their own place, unless its horizontal one is deleted', () => {
  const axesOf = (isDeleted: 0 | 1) =>
    read(
      [1, 3]
        .map(
          (
            id,
            at,
          ) => `<c:scatterChart>${series('s', numbers('xVal', [1, 10 + 90 * at]) + numbers('yVal', [1, 2]))}
        <c:axId val="${id}"/><c:axId val="${id + 1}"/></c:scatterChart>
        <c:valAx><c:axId val="${id}"/><c:delete val="${at && isDeleted}"/></c:valAx><c:valAx><c:axId val="${id + 1}"/></c:valAx>`,
        )
        .join(''),
    )!.config.plotArea
  expect(axesOf(0)).toMatchObject({
    xAxis: { scaling: { max: 12 } },
    xAxis2: { scaling: { max: 120 } },
  })
  expect(axesOf(1).xAxis2).toBeUndefined()
})

it.each([
  ['max', 't', true],
  ['autoZero', 'b', false],
])(
  'shows the names of a second pair of axes at the other end alone: %s',
  (crosses, side, isShown) => {
    const plot = (id: number, more = '') => `<c:barChart>${series('s', numbers('val', [1, 2]))}
    <c:axId val="${id}"/><c:axId val="${id + 1}"/></c:barChart>
    <c:catAx><c:axId val="${id}"/>${more}</c:catAx><c:valAx><c:axId val="${id + 1}"/></c:valAx>`
    const chart = read(plot(1) + plot(3, `<c:axPos val="${side}"/><c:crosses val="${crosses}"/>`))!
    expect(chart.config.plotArea.xAxis2 !== undefined).toBe(isShown)
  },
)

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
  expect(xAxis?.tickMark).toBeUndefined()
  expect(yAxis?.crosses).toBe('max')
  expect(yAxis?.lineColor).toBeUndefined()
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

it('reads the ends and steps of stacked percentages, which files count in parts of one', () => {
  const axis = `<c:valAx><c:axId val="2"/><c:scaling><c:min val="0.2"/><c:max val="0.8"/></c:scaling><c:majorUnit val="0.15"/></c:valAx>`
  const bars = `<c:grouping val="percentStacked"/>${series('a', numbers('val', [1]))}<c:axId val="1"/><c:axId val="2"/>`
  const chart = read(`<c:barChart>${bars}</c:barChart><c:catAx><c:axId val="1"/></c:catAx>${axis}`)
  expect(chart?.config.plotArea.yAxis).toMatchObject({
    scaling: { min: 20, max: 80 },
    step: 15,
    tickNumber: 4,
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
  const slice = `<c:dPt><c:idx val="1"/><c:explosion val="20"/><c:spPr><a:solidFill><a:srgbClr val="123456"/></a:solidFill></c:spPr></c:dPt>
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
          explosion: 20,
          explodedSlices: [1],
          pieColors: ['#4f81bd', '#123456'],
          label: { showPercent: true, showVal: false },
        },
      ],
    },
  })
})

it('pulls a slice out of a pie whose others stand but a little off', () => {
  const moved = (share: number) => `<c:explosion val="${share}"/>`
  const slice = `<c:dPt><c:idx val="2"/>${moved(25)}</c:dPt>`
  const lookOf = (settings: string) =>
    read(`<c:pieChart>${series('a', settings + numbers('val', [1, 2, 3]))}</c:pieChart>`)?.config
      .plotArea.series[0]
  expect(lookOf(moved(5) + slice)).toMatchObject({ explosion: 25, explodedSlices: [2] })
  expect(lookOf(moved(5))).toMatchObject({ explosion: 5 })
})

it.each([
  ['slices', 'pieChart', '', 'bestFit'],
  ['slices that want it outside', 'pieChart', '<c:dLblPos val="outEnd"/>', undefined],
  ['slices that want it in their middle', 'pieChart', '<c:dLblPos val="ctr"/>', 'inCenter'],
  ['a ring', 'doughnutChart', '', 'inEnd'],
])('writes the label of %s where it has room', (_, kind, settings, position) => {
  const labels = `<c:dLbls><c:showPercent val="1"/>${settings}</c:dLbls>`
  const chart = read(`<c:${kind}>${series('a', labels + numbers('val', [1, 20]))}</c:${kind}>`)
  expect(chart?.config.plotArea.series[0]?.label?.position).toBe(position)
})

it('follows the labels of single slices where each has its own', () => {
  const own = [0, 1].map(at => `<c:dLbl><c:idx val="${at}"/><c:showPercent val="1"/></c:dLbl>`)
  const labels = `<c:dLbls>${own.join('')}<c:showCatName val="1"/></c:dLbls>`
  const labelOf = (values: number[]) => {
    const chart = read(`<c:pieChart>${series('a', labels + numbers('val', values))}</c:pieChart>`)
    return chart?.config.plotArea.series[0]?.label
  }
  expect(labelOf([1, 2])).toMatchObject({ showCat: false, showPercent: true, separator: '\n' })
  expect(labelOf([1, 2, 3])).toMatchObject({ showCat: true, separator: ', ' })
})

it('bounds the points that a damaged file promises', () => {
  const far =
    '<c:val><c:numLit><c:ptCount val="2000000000"/><c:pt idx="1"><c:v>1</c:v></c:pt></c:numLit></c:val>'
  expect(read(`<c:barChart><c:ser>${far}</c:ser></c:barChart>`)?.data[1]).toEqual([
    'Series1',
    null,
    1,
  ])
})

it('shows a line of 150,000 points to its end', () => {
  const points = Array.from({ length: 150_000 }, (_, at) => {
    const format = at === 3 ? ' formatCode="0.00"' : ''
    return `<c:pt idx="${at}"${format}><c:v>${at}</c:v></c:pt>`
  })
  const values = `<c:val><c:numLit>${points.join('')}</c:numLit></c:val>`
  const line = read(`<c:lineChart><c:ser>${values}</c:ser></c:lineChart>`)?.data[1]
  expect(line?.at(-1)).toBe(149_999)
})

it('opens charts whose axes promise more than can be drawn', () => {
  const days = numbers('yVal', [1, 1e200], 'd/m/yy')
  const axes = `<c:valAx><c:axId val="1"/></c:valAx>
    <c:valAx><c:axId val="2"/><c:scaling><c:logBase val="1.0000001"/></c:scaling></c:valAx>`
  const powers = read(
    `<c:scatterChart>${series('a', days)}<c:axId val="1"/><c:axId val="2"/></c:scatterChart>${axes}`,
  )
  expect(powers?.config.plotArea.yAxis?.tickNumber).toBe(100)
  const weeks =
    read(`<c:lineChart>${series('a', numbers('cat', [0, 2958465]) + numbers('val', [1, 2]))}
    <c:axId val="1"/></c:lineChart><c:dateAx><c:axId val="1"/><c:baseTimeUnit val="weeks"/></c:dateAx>`)
  expect(weeks?.data[0]).toHaveLength(3)
})

it('leaves out a format that is as long as no real one', () => {
  const dates = numbers('cat', new Array(5000).fill(43831), `yyyy${'['.repeat(50_000)}`)
  const chart = read(`<c:lineChart><c:ser>${dates}${numbers('val', [1])}</c:ser></c:lineChart>`)
  expect(chart?.data[0]?.[1]).toBe('43831')
})

it('draws no more points than a chart has pixels, and keeps the peaks', () => {
  const values = Array.from({ length: 10_000 }, (_, at) => (at === 5555 ? 99 : at % 2))
  const row = read(`<c:lineChart><c:ser>${numbers('val', values)}</c:ser></c:lineChart>`)?.data[1]
  expect(row).toHaveLength(2001)
  expect(row?.filter(value => value === 99)).toHaveLength(1)
})

it('has the look of a single point go with it where points are thinned out', () => {
  const peak = 1500
  const values = Array.from({ length: 4000 }, (_, at) => (at === peak ? 9 : 1))
  const own = `<c:dPt><c:idx val="${peak}"/><c:spPr><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></c:spPr></c:dPt>`
  const { data, config } = read(
    `<c:barChart>${series('a', own + numbers('val', values))}</c:barChart>`,
  )!
  const { pointColors } = config.plotArea.series[0]!
  const column = data[1]!.indexOf(9) - 1
  expect(pointColors!.flatMap((color, at) => (color ? [[at, color]] : []))).toEqual([
    [column, '#ff0000'],
  ])
})

it('keeps the formula of a trend line where points are thinned out', () => {
  const trend =
    '<c:trendline><c:trendlineType val="linear"/><c:dispRSqr val="0"/><c:dispEq/></c:trendline>'
  const values = Array.from({ length: 4999 }, (_, at) => at + 1)
  const { data, config } = read(
    `<c:lineChart>${series('a', trend + numbers('val', values))}</c:lineChart>`,
  )!
  const { texts } = config.plotArea.series[1]!.label
  expect(texts!.filter(Boolean)).toHaveLength(1)
  expect(texts!.findIndex(Boolean) / data[1]!.length).toBeCloseTo(0.7, 2)
})

it('fills and joins series by the style of the chart, from the theme', () => {
  const stop = (at: number, shade: number) =>
    `<a:gs pos="${at}"><a:schemeClr val="phClr"><a:shade val="${shade}"/></a:schemeClr></a:gs>`
  const plain = '<a:solidFill><a:schemeClr val="phClr"/></a:solidFill>'
  const intense = `<a:gradFill><a:gsLst>${stop(0, 0)}${stop(100000, 100000)}</a:gsLst><a:lin ang="16200000"/></a:gradFill>`
  const theme = readTheme(
    xml(`<a:theme><a:themeElements><a:fmtScheme>
      <a:fillStyleLst>${plain}${plain}${intense}</a:fillStyleLst>
      <a:lnStyleLst><a:ln w="9525">${plain}</a:ln></a:lnStyleLst></a:fmtScheme></a:themeElements></a:theme>`),
  )
  const lookOf = (style: number) => {
    const plot = `<c:barChart>${series('a', '')}</c:barChart><c:lineChart>${series('b', '<c:idx val="1"/>')}</c:lineChart>`
    const [bars, line] = read(plot, '', `<c:style val="${style}"/>`, theme)!.config.plotArea.series
    return [bars?.gradient, bars?.borderColor, line?.color, line?.lineStyle?.width]
  }
  expect(lookOf(2)).toEqual([undefined, undefined, '#c0504d', 3])
  expect(lookOf(10)).toEqual([undefined, '#ffffff', '#c0504d', 5])
  const stops = [
    { at: 0, color: '#000000' },
    { at: 1, color: '#4f81bd' },
  ]
  expect(lookOf(18)).toEqual([{ deg: 270, stops }, undefined, '#c0504d', 5])
})

it('stacks the bars below a line, and leaves those without a fill empty', () => {
  const steps = `<c:spPr><a:noFill/></c:spPr>${numbers('val', [1])}`
  const chart = read(`<c:barChart><c:grouping val="stacked"/>${series('a', steps)}</c:barChart>
    <c:lineChart>${series('b', numbers('val', [1]))}</c:lineChart>`)
  const [bars, line] = chart!.config.plotArea.series
  expect(bars).toMatchObject({ type: 'bar', stacked: true, color: '#ffffff00' })
  expect(line?.stacked).toBeUndefined()
})

it.each([
  ['_(* #,##0.0_);_(@_)', { format: '_(* #,##0.0_);_(@_)' }],
  ['General', { format: 'General' }],
  ['"never ends', { format: 'General' }],
])('writes the numbers of an axis as %s', (code, shape) => {
  const cells = numbers('val', [1], code.replace(/"/g, '&quot;'))
  const chart =
    read(`<c:barChart>${series('a', cells)}<c:axId val="1"/><c:axId val="2"/></c:barChart>
    <c:catAx><c:axId val="1"/></c:catAx><c:valAx><c:axId val="2"/></c:valAx>`)
  expect(chart?.config.plotArea.yAxis?.label.numbers).toEqual(shape)
})

it('sets points as far apart as their dates', () => {
  const over = (unit: string, kind: string, dates: number[]) =>
    read(`<c:${kind}>${series('a', numbers('cat', dates, 'd/m/yy') + numbers('val', [1, 4]))}
      <c:axId val="1"/></c:${kind}><c:dateAx><c:axId val="1"/><c:baseTimeUnit val="${unit}"/></c:dateAx>`)
  const line = over('days', 'lineChart', [43831, 43834])
  expect(line?.data).toEqual([
    ['', '1/1/20', '2/1/20', '3/1/20', '4/1/20'],
    ['a', 1, null, null, 4],
  ])
  expect(line?.config.plotArea.blankAs).toBe('span')
  // An area is filled between them.
  expect(over('days', 'areaChart', [43834, 43831])?.data[1]).toEqual(['a', 4, 3, 2, 1])
  expect(over('months', 'barChart', [43831, 43905])?.data).toEqual([
    ['', '1/1/20', '1/2/20', '15/3/20'],
    ['a', 1, null, 4],
  ])
  // So do weeks above a table, which has a column for each.
  const weeks = series('a', numbers('cat', [43831, 43838], 'd/m/yy') + numbers('val', [1, 4]))
  const tabled = `<c:lineChart>${weeks}<c:axId val="1"/></c:lineChart><c:dateAx><c:axId val="1"/></c:dateAx><c:dTable/>`
  expect(read(tabled)?.data[0]).toEqual(['', '1/1/20', '8/1/20'])
  // An axis that crosses that of dates at a day has a place among them.
  const crossed = `<c:lineChart>${weeks}<c:axId val="1"/><c:axId val="2"/></c:lineChart><c:dateAx><c:axId val="1"/></c:dateAx>
    <c:valAx><c:axId val="2"/><c:crossAx val="1"/><c:crossesAt val="43833"/></c:valAx>`
  expect(read(crossed)?.config.plotArea.yAxis?.crosses).toBe(2)
  // Centuries of days have no room.
  expect(over('days', 'lineChart', [1, 43831])?.data[0]).toHaveLength(3)
})

it('has points in the order of their dates, also where two share one or some are missing', () => {
  const dates =
    '<c:cat><c:numLit><c:formatCode>d/m/yy</c:formatCode><c:ptCount val="6"/>' +
    [43833, 43831, 43833].map((day, at) => `<c:pt idx="${at}"><c:v>${day}</c:v></c:pt>`).join('') +
    '</c:numLit></c:cat>'
  const line = `<c:lineChart>${series('a', dates + numbers('val', [3, 1, 4]))}<c:axId val="1"/></c:lineChart>`
  const chart = read(`${line}<c:dateAx><c:axId val="1"/></c:dateAx>`)
  expect(chart?.data).toEqual([
    ['', '1/1/20', '2/1/20', '3/1/20', '3/1/20'],
    ['a', 1, null, 3, 4],
  ])
  expect(chart?.config.plotArea.blankAs).toBe('span')
})

it('counts points that stand over words', () => {
  const words = '<c:xVal><c:strLit><c:pt idx="0"><c:v>1st</c:v></c:pt></c:strLit></c:xVal>'
  const chart = read(
    `<c:scatterChart>${series('a', words + numbers('yVal', [5, 6]))}</c:scatterChart>`,
  )
  expect(chart?.data[0]).toEqual(['', 1, 2])
})

it('keeps share prices on their days', () => {
  const dates = numbers('cat', [43833, 43836], 'd/m/yy')
  const prices = [
    [1, 2],
    [3, 5],
  ].map(values => `<c:ser>${dates}${numbers('val', values)}</c:ser>`)
  const chart = read(
    `<c:stockChart>${prices.join('')}<c:hiLowLines/><c:axId val="1"/></c:stockChart><c:dateAx><c:axId val="1"/></c:dateAx>`,
  )
  expect(chart?.data[0]).toHaveLength(5)
  expect(chart?.config.plotArea.spans?.[0]?.ranges).toEqual([
    [0, 1, 3],
    [3, 2, 5],
  ])
})

it('leads lines from stack to stack, where the file asks for them', () => {
  const stacks = [
    [1, 2, 3],
    [4, -1, 5],
  ].map(values => `<c:ser>${numbers('val', values)}</c:ser>`)
  const bars = (grouping: string) =>
    read(
      `<c:barChart><c:grouping val="${grouping}"/>${stacks.join('')}<c:gapWidth val="100"/><c:serLines/></c:barChart>`,
    )?.config.plotArea.spans
  expect(bars('stacked')?.[0]).toMatchObject({
    isBridge: true,
    boxWidth: 0.5,
    ranges: [
      [0, 1, 2],
      [1, 2, 3],
      [0, 5, -1],
      [1, -1, 8],
    ],
  })
  expect(bars('clustered')).toBeUndefined()
})

it('moves the lines between values with the categories that are joined', () => {
  const values = Array.from({ length: 4000 }, (_, at) => at)
  const chart = read(
    `<c:lineChart><c:ser>${numbers('val', values)}</c:ser><c:dropLines/></c:lineChart>`,
  )
  const last = chart?.config.plotArea.spans?.[0]?.ranges.at(-1)
  expect(last).toEqual([1999, 0, 3999])
})

it('draws lines down to the axis that their series go by', () => {
  const group = (id: number, more: string) =>
    `<c:lineChart>${series('s', numbers('val', [7, 9]))}${more}<c:axId val="${id}"/><c:axId val="${id + 1}"/></c:lineChart>
    <c:catAx><c:axId val="${id}"/></c:catAx>
    <c:valAx><c:axId val="${id + 1}"/><c:scaling><c:min val="${id}"/></c:scaling></c:valAx>`
  const chart = read(group(1, '') + group(3, '<c:dropLines/>'))
  expect(chart?.config.plotArea.spans?.[0]?.ranges[0]).toEqual([0, 3, 7])
})

it('writes at single points what the file says there', () => {
  const label = (at: number, content: string) => `<c:dLbl><c:idx val="${at}"/>${content}</c:dLbl>`
  const words = '<c:tx><c:rich><a:p><a:r><a:t>Best</a:t></a:r></a:p></c:rich></c:tx>'
  const labels = `<c:dLbls>${label(0, words)}${label(1, '<c:delete/>')}<c:showVal/></c:dLbls>`
  const labelOf = (grouping: string, own: string) =>
    read(
      `<c:barChart><c:grouping val="${grouping}"/>${series('a', own + numbers('val', [1, 2, 3]))}</c:barChart>`,
    )?.config.plotArea.series[0]?.label
  expect(labelOf('clustered', labels)).toMatchObject({ texts: ['Best', '', null] })
  const name = `<c:dLbls>${label(2, '<c:showSerName/>')}</c:dLbls>`
  expect(labelOf('clustered', name)).toMatchObject({ texts: ['', '', 'a'] })
  expect(labelOf('stacked', '<c:dLbls><c:showVal/></c:dLbls>')).toMatchObject({
    position: 'inCenter',
  })
})

it('labels shares with the values of the file, and values with the names that belong to them', () => {
  const bars = (grouping: string, label: string) =>
    read(`<c:barChart><c:grouping val="${grouping}"/>
      ${series('a', `<c:dLbls><c:showVal/>${label}</c:dLbls>${numbers('cat', [7, 8])}${numbers('val', [1300, null])}`)}
      ${series('b', numbers('val', [3900, 1]))}</c:barChart>`)
  const shares = bars('percentStacked', '')
  expect(shares?.data[1]).toEqual(['a', 25, null])
  expect(shares?.config.plotArea.series[0]?.label).toMatchObject({
    texts: [1300, null],
    numbers: { format: 'General' },
  })
  const named = bars('clustered', '<c:showCatName/><c:separator>: </c:separator>')
  expect(named?.config.plotArea.series[0]?.label.texts).toEqual([
    ['7: ', null],
    ['8: ', null],
  ])
})

it('writes the formula of a trend beside it, and how well it fits', () => {
  const trend = `<c:trendline><c:trendlineType val="poly"/><c:dispRSqr/><c:dispEq/></c:trendline>`
  const values = numbers('xVal', [0, 1, 2, 3]) + numbers('yVal', [1, 0, 3, 10])
  const chart = read(`<c:scatterChart>${series('a', trend + values)}</c:scatterChart>`)
  const texts = chart?.config.plotArea.series[1]?.label.texts
  expect(texts?.filter(Boolean)).toEqual(['y = 2x² - 3x + 1\nR² = 1'])
})

it('lets a trend start where the file says', () => {
  const trend =
    '<c:trendline><c:trendlineType val="linear"/><c:intercept val="0.8"/><c:dispRSqr/><c:dispEq/></c:trendline>'
  const chart = read(
    `<c:lineChart>${series('', trend + numbers('val', [2, 4, 6, 8, 10]))}</c:lineChart>`,
  )
  expect(chart?.data[2]?.[0]).toBe('Linear (Series1)')
  const texts = chart?.config.plotArea.series[1]?.label.texts
  expect(texts?.filter(Boolean)).toEqual(['y = 1.7818x + 0.8\nR² = 0.9967'])
})

it('leaves points without a place out of a trend', () => {
  const trend =
    '<c:trendline><c:trendlineType val="linear"/><c:dispRSqr val="0"/><c:dispEq/></c:trendline>'
  const values = numbers('xVal', [1, null, 3]) + numbers('yVal', [1, 50, 3])
  const chart = read(`<c:scatterChart>${series('a', trend + values)}</c:scatterChart>`)
  const texts = chart?.config.plotArea.series[1]?.label.texts
  expect(texts?.filter(Boolean)).toEqual(['y = 1x'])
})

it('bends a moving average at the points alone', () => {
  const trend = '<c:trendline><c:trendlineType val="movingAvg"/></c:trendline>'
  const values = numbers('xVal', [5, 1, 2]) + numbers('yVal', [9, 1, 3])
  const chart = read(`<c:scatterChart>${series('a', trend + values)}</c:scatterChart>`)
  expect(chart?.data).toEqual([
    ['', 5, 1, 2, 2, 5],
    ['a', 9, 1, 3, null, null],
    ['Mov. Avg. (a)', null, null, null, 2, 6],
  ])
})

it('tells the colours of marks that differ from their line', () => {
  const fill = (color: string) => `<a:solidFill><a:srgbClr val="${color}"/></a:solidFill>`
  const markerOf = (look: string) =>
    read(
      `<c:lineChart>${series(
        'a',
        `<c:spPr><a:ln>${fill('112233')}</a:ln></c:spPr>
      <c:marker><c:symbol val="square"/><c:spPr>${look}</c:spPr></c:marker>`,
      )}</c:lineChart>`,
    )?.config.plotArea.series[0]?.marker
  expect(markerOf(fill('ff0000'))).toEqual({ symbol: 'square', size: 9, color: '#ff0000' })
  expect(markerOf(fill('112233'))).toEqual({ symbol: 'square', size: 9 })
})

it('lists a stack from its top, and leaves out what the file deletes', () => {
  const stack = `<c:barChart><c:grouping val="stacked"/>${series('a', '')}${series('b', '<c:order val="1"/>')}</c:barChart>`
  const entry = '<c:legendEntry><c:idx val="1"/><c:delete/></c:legendEntry>'
  const legendAt = (place: string) =>
    read(stack, `<c:legend><c:legendPos val="${place}"/>${entry}</c:legend>`)?.config.legend
  expect(legendAt('r')).toEqual({ position: 'r', isCentered: true, order: [1, 0], leftOut: [1] })
  expect(legendAt('b')).toEqual({ position: 'b', leftOut: [1] })
})

it.each([
  ['linear', [1, 2, 6], [0.5, 3, 5.5]],
  ['exp', [1, 10, 100], [1, 10, 100]],
  ['poly', [1, 4, 9], [1, 4, 9]],
  ['movingAvg', [1, 2, 6], [null, 1.5, 4]],
])('draws a %s trend as a line', (type, values, expected) => {
  const trend = `<c:trendline><c:trendlineType val="${type}"/></c:trendline>`
  const chart = read(`<c:barChart>${series('a', trend + numbers('val', values))}</c:barChart>`)
  const [name, ...line] = chart!.data[2]!
  expect(name).toMatch(/\(a\)$/)
  expect(line.map(value => value && Math.round(Number(value) * 1e6) / 1e6)).toEqual(expected)
  expect(chart?.config.plotArea.series.map(one => one.type)).toEqual(['bar', 'line'])
})

it('sets outer names in the middle below their own', () => {
  const level = (names: (string | null)[]) => `<c:lvl>${points(names)}</c:lvl>`
  const names = `<c:cat><c:multiLvlStrRef><c:multiLvlStrCache>${level(['Q1', 'Q2', 'Q3', 'Q1'])}${level(['2024', null, null, '2025'])}</c:multiLvlStrCache></c:multiLvlStrRef></c:cat>`
  const headerOf = (kind: string) =>
    read(`<c:${kind}><c:ser>${names}${numbers('val', [1, 2, 3, 4])}</c:ser></c:${kind}>`)?.data[0]
  expect(headerOf('barChart')).toEqual(['', 'Q1', 'Q2\n2024', 'Q3', 'Q1\n2025'])
  expect(headerOf('pieChart')?.[1]).toBe('2024 Q1')
})

it.each([
  ['fixedVal', '<c:val val="1"/>', [0, 4, 6], [1, 0, 2]],
  ['percentage', '<c:val val="50"/>', [0, 2.5, 7.5], [1, 0.5, 1.5]],
  ['stdDev', '<c:val val="0"/>', [0, 3, 3], [1, 3, 3]],
  ['cust', numbers('plus', [1, 2]) + numbers('minus', [3]), [0, 2, 6], [1, 1, 3]],
])('reads how exact values are by %s', (type, size, ...ranges) => {
  const errors = `<c:errBars><c:errValType val="${type}"/>${size}</c:errBars>`
  const chart = read(`<c:barChart>${series('a', errors + numbers('val', [5, 1]))}</c:barChart>`)
  expect(chart?.config.plotArea.spans).toMatchObject([{ ranges, hasEnds: true, series: 0 }])
})

it('leaves out error bars and trends of points without a place', () => {
  const trend = '<c:trendline><c:trendlineType val="linear"/><c:dispEq/></c:trendline>'
  const errors = '<c:errBars><c:errDir val="y"/><c:val val="1"/></c:errBars>'
  const points = numbers('xVal', [1, 2]) + numbers('yVal', [3, 5, 9])
  const { plotArea } = read(
    `<c:scatterChart>${series('a', trend + errors + points)}</c:scatterChart>`,
  )!.config
  expect(plotArea.spans?.[0]?.ranges).toEqual([
    [1, 2, 4],
    [2, 4, 6],
  ])
  expect(JSON.stringify(plotArea.series[1]!.label.texts)).toContain('y = 2x + 1')
})

it('turns the error bars round with their series', () => {
  const errors = `<c:errBars><c:val val="1"/></c:errBars>${numbers('val', [1])}`
  const chart =
    read(`<c:barChart>${series('a', errors)}${series('b', '<c:order val="1"/>')}<c:axId val="1"/></c:barChart>
    <c:catAx><c:axId val="1"/><c:scaling><c:orientation val="maxMin"/></c:scaling></c:catAx>`)
  expect(chart?.data.map(([name]) => name)).toEqual(['', 'b', 'a'])
  expect(chart?.config.plotArea.spans?.[0]?.series).toBe(1)
})

it('draws share prices from the lowest to the highest, and boxes for their rise and fall', () => {
  const prices = [
    [4, 6, null],
    [8, 9, 7],
    [3, 2, 3],
    [5, 5, 4],
  ]
  const days = prices.map(values => `<c:ser>${numbers('val', values)}</c:ser>`).join('')
  const chart = read(`<c:stockChart>${days}<c:hiLowLines/><c:upDownBars/></c:stockChart>`)
  expect(chart?.config.plotArea.spans?.map(({ ranges }) => ranges)).toEqual([
    [
      [0, 3, 8],
      [1, 2, 9],
      [2, 3, 7],
    ],
    // Without its first price, nobody knows of the third day whether they rose.
    [[0, 4, 5]],
    [[1, 6, 5]],
  ])
})

it('writes dates along the values of an axis', () => {
  const days = numbers('xVal', [43831, 43841], 'd/m/yy') + numbers('yVal', [1, 2])
  const chart =
    read(`<c:scatterChart>${series('a', days)}<c:axId val="1"/><c:axId val="2"/></c:scatterChart>
    <c:valAx><c:axId val="1"/><c:crossAx val="2"/></c:valAx><c:valAx><c:axId val="2"/><c:crossAx val="1"/></c:valAx>`)
  const { scaling, label } = chart!.config.plotArea.xAxis!
  expect([scaling.min, scaling.max]).toEqual([43826, 43842])
  expect(label.numbers).toEqual({ format: 'd/m/yy' })
})

it('shows the slide behind a chart without a ground, and writes in the colour of its texts', () => {
  const plot = `<c:barChart>${series('a', '')}<c:axId val="1"/></c:barChart><c:catAx><c:axId val="1"/></c:catAx>`
  const space = xml(
    `<c:chartSpace><c:chart><c:plotArea>${plot}</c:plotArea></c:chart></c:chartSpace>`,
  )
  const aliases = new Map([['tx1', 'lt1']])
  const chart = readChart(space, { theme: readTheme(undefined), aliases })!
  expect(chart.frame).toEqual({ backgroundColor: '#ffffff00' })
  expect(chart.config.backgroundColor).toBeUndefined()
  expect(chart.config.textStyle?.color).toBe('#ffffff')
  expect(chart.config.plotArea.xAxis?.lineColor).toBe('#ffffff')
})

const plain = `<c:barChart>${series('a', numbers('val', [1]))}${series('b', '')}</c:barChart>`

it.each([
  ['<c:title/>', 'Chart Title'],
  ['<c:title><c:tx><c:rich><a:p><a:endParaRPr/></a:p></c:rich></c:tx></c:title>', undefined],
  ['<c:autoTitleDeleted val="1"/><c:title/>', undefined],
  [
    '<c:title><c:tx><c:rich><a:p><a:r><a:t>Sales</a:t></a:r></a:p></c:rich></c:tx></c:title><c:autoTitleDeleted/>',
    'Sales',
  ],
  [
    '<c:title><c:tx><c:rich><a:p><a:pPr rtl="1"/><a:r><a:t>نسبة (%)</a:t></a:r></a:p></c:rich></c:tx></c:title>',
    '\u202bنسبة (%)\u202c',
  ],
])('titles a chart of several series with %s as %s', (title, text) => {
  expect(read(plain, title)?.config.title?.text).toBe(text)
})

it('tells what stands behind a title and around it', () => {
  const look = `<c:spPr><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill>
    <a:ln w="9525"><a:solidFill><a:srgbClr val="0000FF"/></a:solidFill></a:ln></c:spPr>`
  expect(read(plain, `<c:title>${look}</c:title>`)?.config.title).toMatchObject({
    backgroundColor: '#ff0000',
    borderColor: '#0000ff',
    borderWidth: 1,
  })
})

it('titles a pie like the first of its series, which alone is drawn', () => {
  const pie = plain.replaceAll('barChart', 'pieChart')
  expect(read(pie, '<c:title/>')?.config.title?.text).toBe('a')
})

it('puts the legend where the file has it', () => {
  const place = (mode: string) =>
    `<c:legend><c:layout><c:manualLayout><c:xMode val="${mode}"/><c:yMode val="${mode}"/><c:x val="0.5"/>
      <c:y val="0.1"/><c:w val="0.4"/><c:h val="0.2"/></c:manualLayout></c:layout></c:legend>`
  const placeOf = (mode: string) => read(plain, place(mode))?.config.legend.place
  expect(placeOf('edge')).toEqual({ left: 0.5, top: 0.1, width: 0.4, height: 0.2 })
  expect(placeOf('factor')).toBeUndefined()
})

it('tells titles of axes that are level or moved, and lines that are seen through', () => {
  const { xAxis, yAxis } = read(
    `<c:lineChart>${series('s', numbers('val', [1, 2]))}<c:axId val="1"/><c:axId val="2"/></c:lineChart>
     <c:catAx><c:axId val="1"/><c:axPos val="b"/>
       <c:title><c:layout><c:manualLayout><c:xMode val="edge"/><c:x val="0.6"/></c:manualLayout></c:layout>
         <c:tx><c:rich><a:bodyPr rot="0" vert="vert270"/><a:p><a:r><a:t>Hours</a:t></a:r></a:p></c:rich></c:tx></c:title></c:catAx>
     <c:valAx><c:axId val="2"/>
       <c:majorGridlines><c:spPr><a:ln><a:solidFill><a:srgbClr val="FFFFFF"><a:alpha val="20000"/></a:srgbClr></a:solidFill></a:ln></c:spPr></c:majorGridlines>
       <c:title><c:tx><c:rich><a:bodyPr rot="0"/><a:p><a:r><a:t>Oxygen</a:t></a:r></a:p></c:rich></c:tx></c:title></c:valAx>`,
  )!.config.plotArea
  expect(yAxis).toMatchObject({
    title: { text: 'Oxygen', isLevel: true },
    majorGridLines: { color: '#ffffff33' },
  })
  expect(xAxis!.title).toEqual({ text: 'Hours', left: 0.6 })
})

it('sets the letters of East Asian titles below each other where the file does', () => {
  const titleOf = (text: string) =>
    read(
      `<c:lineChart>${series('s', numbers('val', [1, 2]))}<c:axId val="1"/><c:axId val="2"/></c:lineChart>
       <c:catAx><c:axId val="1"/><c:axPos val="b"/></c:catAx>
       <c:valAx><c:axId val="2"/><c:axPos val="l"/><c:title><c:tx><c:rich><a:bodyPr rot="0" vert="eaVert"/>
         <a:p><a:r><a:t>${text}</a:t></a:r></a:p></c:rich></c:tx></c:title></c:valAx>`,
    )!.config.plotArea.yAxis?.title
  expect(titleOf('売上（kg）')).toEqual({ text: '売\n上\n︵\nkg\n︶', isLevel: true })
  expect(titleOf('各社の売上 in thousands')).toEqual({ text: '各社の売上 in thousands' })
})

it('writes labels without a format as cells do, whatever the format of the axis', () => {
  const labels = '<c:dLbls><c:showVal val="1"/></c:dLbls>'
  const shapeOf = (code: string) => {
    const bars = series('a', numbers('val', [3], code) + labels)
    return read(`<c:barChart>${bars}</c:barChart>`)?.config.plotArea.series[0]?.label.numbers
  }
  expect(shapeOf('General')).toEqual({ format: 'General' })
  expect(shapeOf('0%')).toEqual({ format: '0%' })
})

it('leads a trend beyond its data, over categories that it adds', () => {
  const trendOf = (ends: string, group = 'lineChart', direction = '') =>
    read(
      `<c:${group}>${direction}${series('North', `<c:trendline><c:trendlineType val="linear"/>${ends}</c:trendline>${numbers('val', [1, 2, 3])}`)}</c:${group}>`,
    )!
  const ends = '<c:forward val="1.5"/><c:backward val="0.5"/>'
  const { data, config } = trendOf(ends)
  expect(data.map(row => row.length)).toEqual([5, 5, 5])
  const { curve } = config.plotArea.series[1]!
  expect([curve?.at(0), curve?.at(-1)].flat().map(value => Math.round(value! * 100) / 100)).toEqual(
    [-0.5, 0.5, 3.5, 4.5],
  )
  // Lying bars are drawn from below, and listed before their trends.
  const lying = trendOf('', 'barChart', '<c:barDir val="bar"/>')
  expect(lying.data.map(([name]) => name)).toEqual(['', 'Linear (North)', 'North'])
  expect(lying.config).toMatchObject({ barDir: 'bar', legend: { order: [1, 0] } })
})

it('names the dates that an axis of time asks for', () => {
  const namedBy = (unit: string, count = 2, days = [45_300, 45_310, 45_323, 45_352, 45_383]) => {
    const dates = numbers('cat', days, 'dd/mm/yyyy') + numbers('val', [1, 2, 3, 4, 5])
    const axis = `<c:dateAx><c:axId val="1"/><c:baseTimeUnit val="days"/><c:majorUnit val="${count}"/><c:majorTimeUnit val="${unit}"/></c:dateAx>`
    return read(`<c:lineChart>${series('A', dates)}<c:axId val="1"/></c:lineChart>${axis}`)!.config
      .plotArea.xAxis?.named
  }
  // From 9 January 2024 to 1 April
  expect(namedBy('months')).toEqual([0, 60])
  expect(namedBy('years')).toEqual([0])
  expect(namedBy('days')).toBeUndefined()
  // The last days of January to April 2024
  expect(namedBy('months', 1, [45_322, 45_351, 45_382, 45_412])).toEqual([0, 29, 60, 90])
  // Too far apart for places of their own
  expect(namedBy('years', 1, [40_000, 45_000, 45_001, 45_002])).toEqual([0, 1])
})

it('fills bars below zero with the other colour that the file has for them', () => {
  const readBars = (more: string, values: number[]) => {
    const bars = `<c:spPr><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></c:spPr>${more}${numbers('val', values)}`
    return read(`<c:barChart>${series('A', bars)}</c:barChart>`)!.config.plotArea.series[0]
  }
  const colorsWith = (more: string) => {
    const own = readBars(more, [1, -2])
    return [own?.pointColors, own?.borderColor]
  }
  const inverted = '<c:invertIfNegative val="1"/>'
  const yellow = `<c:extLst><c:ext><c14:invertSolidFillFmt><c14:spPr><a:solidFill><a:srgbClr val="FFFF00"/></a:solidFill></c14:spPr></c14:invertSolidFillFmt></c:ext></c:extLst>`
  expect(colorsWith(inverted + yellow)).toEqual([[null, '#ffff00'], undefined])
  // White bars need an edge to be seen.
  expect(colorsWith(inverted)).toEqual([[null, '#ffffff'], '#ff0000'])
  expect(colorsWith('<c:invertIfNegative val="0"/>')).toEqual([undefined, undefined])
  // Scripts store 0 for every formula.
  expect(readBars(inverted + yellow, [0, 0])).toMatchObject({ negativeColor: '#ffff00' })
})

it('hands on the place of the plot area and the table of values', () => {
  const place = `<c:layout><c:manualLayout><c:layoutTarget val="inner"/><c:x val="0.25"/><c:y val="0.05"/><c:w val="0.5"/><c:h val="0.75"/></c:manualLayout></c:layout>`
  const table =
    '<c:dTable><c:showHorzBorder val="1"/><c:showOutline val="0"/><c:showKeys val="1"/></c:dTable>'
  const bars = `<c:barChart><c:grouping val="percentStacked"/>${series('A', numbers('val', [10, 40], '#,##0'))}${series('B', numbers('val', [30, 10]))}</c:barChart>`
  const { plotArea } = read(place + bars + table)!.config
  expect(plotArea.place).toEqual({ left: 0.25, top: 0.05, width: 0.5, height: 0.75, isInner: true })
  expect(plotArea.valueTable).toMatchObject({ hasKeys: true, hasRowLines: true })
  expect(plotArea.valueTable?.hasOutline).toBeUndefined()
  // The chart draws shares of them.
  expect(plotArea.series[0]).toMatchObject({
    tableValues: [10, 40],
    tableNumbers: { format: '#,##0' },
  })
  expect(read(bars)!.config.plotArea.series[0]).not.toHaveProperty('tableValues')
})

it('reads the lines that tell how exact points are, also those that lie across', () => {
  const errors = `<c:errBars><c:errDir val="x"/><c:errBarType val="plus"/><c:errValType val="fixedVal"/><c:val val="2"/><c:spPr><a:ln><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill><a:prstDash val="sysDot"/></a:ln></c:spPr></c:errBars>`
  const points = series('A', errors + numbers('xVal', [10, 20]) + numbers('yVal', [1, 5]))
  expect(read(`<c:scatterChart>${points}</c:scatterChart>`)!.config.plotArea.spans).toMatchObject([
    {
      ranges: [
        [1, 10, 12],
        [5, 20, 22],
      ],
      isAcross: true,
      type: 'dot',
    },
  ])
})

it('draws lines on over #N/A, unless the chart shows it as blank', () => {
  const values = numbers('val', [1, null, 3]).replace(
    '</c:numCache>',
    '<c:pt idx="1"><c:v>#N/A</c:v></c:pt></c:numCache>',
  )
  const asBlank =
    '<c:extLst><c:ext><x:options xmlns:x="urn:x"><x:dispNaAsBlank val="1"/></x:options></c:ext></c:extLst>'
  const joins = (cells: string, more = '') =>
    read(`<c:lineChart>${series('a', cells)}</c:lineChart>`, more)!.config.plotArea.series[0]!
      .joinsGaps
  expect([joins(values), joins(values, asBlank)]).toEqual([true, undefined])
  expect(joins(numbers('val', [1, null, 3]))).toBeUndefined()
})

it('takes dates that are written out for names', () => {
  const dates = `<c:cat><c:numRef><c:numCache>${points(['01.03.2024', '07.03.2024'])}</c:numCache></c:numRef></c:cat>`
  const plot = `<c:lineChart>${series('a', dates + numbers('val', [1, 2]))}<c:axId val="1"/></c:lineChart><c:dateAx><c:axId val="1"/></c:dateAx>`
  expect(read(plot)!.data[0]).toEqual(['', '01.03.2024', '07.03.2024'])
})

it('tells what a line looks like on its way to a point', () => {
  const ahead =
    '<c:dPt><c:idx val="1"/><c:spPr><a:ln w="28575"><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill><a:prstDash val="sysDash"/></a:ln></c:spPr></c:dPt>'
  const piecesOf = (cells: string) =>
    read(`<c:lineChart>${series('a', ahead + cells)}</c:lineChart>`)!.config.plotArea.series[0]!
      .linePieces
  const piece = expect.objectContaining({ type: 'dash', width: 3, color: '#ff0000' })
  expect(piecesOf(numbers('val', [1, 2, 3]))).toEqual([null, piece, null])
})

it('breaks lines where a date lacks a value, not between dates', () => {
  const cells =
    numbers('cat', [45_292, 45_294, 45_296, 45_298], 'd/m/yy') + numbers('val', [1, 3, null, 5])
  const line = `<c:lineChart>${series('a', `<c:marker><c:symbol val="circle"/></c:marker>${cells}`)}<c:axId val="1"/></c:lineChart>`
  const { data, config } = read(`${line}<c:dateAx><c:axId val="1"/></c:dateAx>`)!
  expect(data[1]).toEqual(['a', 1, 2, 3, null, null, null, 5])
  expect(config.plotArea.blankAs).toBe('gap')
  const hidden = '#ffffff00'
  expect(config.plotArea.series[0]?.pointColors?.slice(0, 3)).toEqual([null, hidden, null])
})

it('counts days from 1900 where the file does from 1904', () => {
  const axis = (name: string, inside: string) =>
    `<c:${name}><c:scaling><c:min val="1"/></c:scaling>${inside}</c:${name}>`
  const space = countFrom1900(
    xml(
      `<c:chartSpace><c:date1904/>${numbers('cat', [43_830], 'd mmm yyyy')}${numbers('val', [43_830])}
        ${axis('dateAx', '<c:axId val="1"/><c:title><c:v>2024</c:v></c:title>')}
        ${axis('valAx', '<c:crossAx val="1"/><c:crossesAt val="2"/>')}
        ${axis('valAx', '<c:numFmt formatCode="d/m/yy"/>')}</c:chartSpace>`,
    ),
  )
  const [, categories, values, ...axes] = elements(space)
  expect(readLabels(categories)).toEqual(['1 Jan 2024'])
  expect(readNumbers(values)).toEqual([43_830])
  const starts = axes.map(one => childValue(childElement(one, 'c:scaling'), 'c:min'))
  expect(starts).toEqual(['1463', '1', '1463'])
  expect(childValue(axes[1], 'c:crossesAt')).toBe('1464')
  expect(wholeText(childElement(axes[0], 'c:title')!)).toBe('2024')
})

it('tells which slices and points look otherwise than the rest', () => {
  const point = (at: number, look: string) => `<c:dPt><c:idx val="${at}"/>${look}</c:dPt>`
  const line = (color: string) =>
    `<c:spPr><a:ln w="9525"><a:solidFill><a:srgbClr val="${color}"/></a:solidFill></a:ln></c:spPr>`
  const lookOf = (kind: string, look: string) =>
    read(
      `<c:${kind}>${series('a', look + numbers('val', [1, 2, 3]) + numbers('yVal', [1, 2, 3]))}</c:${kind}>`,
    )!.config.plotArea.series[0]!
  const slices = point(0, line('ff0000')) + point(1, line('0000ff')) + point(2, line('ff0000'))
  expect(lookOf('pieChart', slices)).toMatchObject({
    pieBorderColor: '#ff0000',
    sliceBorders: [null, { borderColor: '#0000ff', borderWidth: 1 }, null],
  })
  const mark = '<c:marker><c:symbol val="circle"/><c:size val="9"/></c:marker>'
  for (const kind of ['lineChart', 'scatterChart']) {
    const marked = [null, { symbol: 'circle', size: 12 }, null]
    expect(lookOf(kind, point(1, mark)).pointMarkers).toEqual(marked)
  }
  const red = '<c:spPr><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></c:spPr>'
  expect(lookOf('bubbleChart', point(1, red)).pointColors).toEqual([null, '#ff0000', null])
})

it('marks a point far behind the others', () => {
  const point = '<c:dPt><c:idx val="700"/><c:marker><c:symbol val="star"/></c:marker></c:dPt>'
  const values = numbers('val', new Array(800).fill(1))
  const chart = read(`<c:lineChart>${series('a', point + values)}</c:lineChart>`)
  expect(chart!.config.plotArea.series[0]!.pointMarkers?.[700]).toMatchObject({ symbol: 'star' })
})

it('keeps the looks of single points where these stand among the points of others or the days between dates', () => {
  const look = `<c:dPt><c:idx val="1"/><c:marker><c:symbol val="star"/><c:spPr><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></c:spPr></c:marker></c:dPt>
    <c:dLbls><c:dLbl><c:idx val="1"/><c:txPr><a:p><a:pPr><a:defRPr b="1"/></a:pPr></a:p></c:txPr></c:dLbl><c:showVal val="1"/></c:dLbls>`
  const dots = [1, 3].map(x =>
    series('a', look + numbers('xVal', [x, x + 1]) + numbers('yVal', [5, 6])),
  )
  const days = look + numbers('cat', [43831, 43834], 'd/m/yy') + numbers('val', [1, 4])
  const expected = {
    pointColors: [null, null, null, '#ff0000'],
    pointMarkers: [null, null, null, { symbol: 'star' }],
    label: { ownStyles: [null, null, null, { bold: true }] },
  }
  for (const plot of [
    `<c:scatterChart>${dots.join('')}</c:scatterChart>`,
    `<c:lineChart>${series('a', days)}<c:axId val="1"/></c:lineChart><c:dateAx><c:axId val="1"/></c:dateAx>`,
  ]) {
    expect(read(plot)!.config.plotArea.series.at(-1)).toMatchObject(expected)
  }
})

it.each([
  ['dash', '<a:ds d="400000" sp="300000"/>'],
  ['dash', '<a:ds d="400%" sp="300%"/>'],
  ['dot', '<a:ds d="100000" sp="100000"/>'],
  ['dashDot', '<a:ds d="400000" sp="100000"/><a:ds d="100000" sp="100000"/>'],
])('draws the own pattern of a line as %s', (type, strokes) => {
  const look = `<c:spPr><a:ln><a:custDash>${strokes}</a:custDash></a:ln></c:spPr>`
  const chart = read(`<c:lineChart>${series('a', look + numbers('val', [1]))}</c:lineChart>`)
  expect(chart?.config.plotArea.series[0]?.lineStyle?.type).toBe(type)
})

it('lists the bars of a lone series in the legend, where their colours vary', () => {
  const legendOf = (varies: number, ...names: string[]) => {
    const all = names.map(name => series(name, numbers('val', [1, 2]))).join('')
    const bars = `<c:barChart><c:varyColors val="${varies}"/>${all}</c:barChart>`
    return read(bars, '<c:legend/>')?.config.legend.listsBars
  }
  expect([legendOf(1, 'a'), legendOf(0, 'a'), legendOf(1, 'a', 'b')]).toEqual([
    true,
    undefined,
    undefined,
  ])
})
