import { describe, expect, it } from 'vitest'
import type { DataTable } from '../chart-data.ts'
import { ChartNodeModel } from '../node-model.ts'
import type { ShownValue } from './converter.ts'
import type { AxisOptions, SeriesOptions } from './library-options.ts'

// biome-ignore lint/suspicious/noExplicitAny: the chart library's options, read deep inside
type Deep = any

function optionsOf(config?: unknown, data?: DataTable): Deep {
  return ChartNodeModel.fromAttrs({ config, data }).getChartOptions(560, 410)
}

const table: DataTable = [
  ['', 'A', '', 'C'],
  ['first', 1, 'x', 3],
  ['empty', '', null, ''],
  ['third', -5, null, 'text'],
]

describe('chart options', () => {
  it('place the parts of the default chart', () => {
    const options = optionsOf()
    expect(options.title).toMatchObject({
      top: 32,
      left: 'center',
      itemGap: 8,
      text: '',
      subtext: '',
    })
    expect(options.legend).toMatchObject({ left: 472, top: 44, orient: 'vertical' })
    expect(options.grid).toEqual({ containLabel: true, top: 44, left: 28, right: 100, bottom: 32 })
    expect(options.color).toEqual(['#509BE6', '#FFC100', '#F26166'])
    expect(options.series.map(({ type, name }: SeriesOptions) => [type, name])).toEqual([
      ['bar', '000Category A'],
      ['bar', '001Category B'],
      ['bar', '002Category C'],
    ])
    expect(options.legend.formatter('002Category C')).toBe('Category C')
  })

  it('lay a ground behind a title that is shown', () => {
    const title = { text: 'T', backgroundColor: '#FF0000' }
    expect(optionsOf({ title }).title).toMatchObject({
      backgroundColor: '#FF0000',
      padding: [0, 6],
    })
    const hidden = optionsOf({ title: { ...title, hidden: true } }).title
    expect(hidden).not.toHaveProperty('backgroundColor')
  })

  it('begin the values of bars at zero, and those of points and lines where they do', () => {
    const data: DataTable = [
      ['', 'a', 'b'],
      ['s', 500, 580],
      ['t', 500, 580],
    ]
    const scalesOf = (config: unknown) =>
      optionsOf(config, data).yAxis.map(({ scale }: AxisOptions) => scale)
    expect(scalesOf({ chartType: 'bar' })[0]).toBe(false)
    expect(scalesOf({ chartType: 'line' })[0]).toBe(true)
    const series = [{ type: 'bar' }, { type: 'line', axis2: true }]
    expect(scalesOf({ chartType: 'hybrid', plotArea: { series } })).toEqual([false, true])
  })

  it('keep points that nobody sees for what hangs on them: labels, and tooltips where there are any', () => {
    const symbolOf = (model: ChartNodeModel) => (model.getChartOptions() as Deep).series[0].symbol
    const lineWith = (label: object, data?: DataTable) => {
      const line = { marker: { symbol: 'none' }, label }
      const series = new Array(data ? data.length - 1 : 1).fill(line)
      return ChartNodeModel.fromAttrs({ config: { chartType: 'line', plotArea: { series } }, data })
    }
    expect(symbolOf(lineWith({ hidden: true }))).toBe('none')
    expect(symbolOf(lineWith({ hidden: false }))).toMatch(/^image:/)
    const onSheet = lineWith({ hidden: true })
    onSheet.hasTooltips = () => true
    expect(symbolOf(onSheet)).toMatch(/^image:/)
    // Hundreds of lines through each other would take a browser a second.
    const values = Array.from({ length: 50 }, (_, at) => at)
    const lines = Array.from({ length: 200 }, (_, at) => [`line ${at}`, ...values])
    const crowded = lineWith({ hidden: true }, [['', ...values], ...lines])
    crowded.hasTooltips = () => true
    expect(symbolOf(crowded)).toBe('none')
  })

  it('fill what stands behind them with gradients', () => {
    const stops = [
      { at: 0, color: '#ff0000' },
      { at: 1, color: '#0000ff' },
    ]
    const ground = { backgroundColor: '#800080', backgroundGradient: { deg: 90, stops } }
    const { backgroundColor, grid } = optionsOf({ ...ground, plotArea: ground })
    const downwards = { type: 'linear', y: 0, y2: 1 }
    expect(backgroundColor).toMatchObject(downwards)
    expect(grid.backgroundColor).toMatchObject(downwards)
  })

  it('show a second axis of categories at the other end of the values', () => {
    const plotArea = { xAxis2: { label: { rotate: 45 }, title: { text: 'Again' } } }
    const upright = optionsOf({ plotArea })
    const [first, second] = upright.xAxis
    expect(second).toMatchObject({ position: 'top', data: first.data, axisLabel: { rotate: 45 } })
    expect([first.name, second.name]).toEqual([undefined, 'Again'])
    expect(upright.grid.top).toBeGreaterThan(optionsOf().grid.top)
    expect(optionsOf({ barDir: 'bar', plotArea }).yAxis[1].position).toBe('right')
  })

  it('put the legend and the axes where the chart has them', () => {
    const layout = { enabled: true, isInner: true, left: 2.54, bottom: 2.54 }
    const optionsFor = (width: number) =>
      optionsOf({ legend: { place: { left: 0.5, top: 0.1, width } }, plotArea: { layout } })
    const { legend, grid } = optionsFor(0.5)
    expect(legend).toMatchObject({ left: 280, top: 41, orient: 'horizontal' })
    expect(optionsFor(0.2).legend.orient).toBe('vertical')
    expect(grid).toEqual({ containLabel: false, top: 0, left: 96, right: 0, bottom: 96 })
  })

  it('give a legend of many or long names room beside the plot area', () => {
    const names = Array.from({ length: 40 }, (_, at) => `Region number ${at}`)
    const data: DataTable = [['', 'A'], ...names.map(name => [name, 1])]
    const at = (position: string) => optionsOf({ legend: { position } }, data)
    const { grid: above, legend: rows } = at('t')
    expect(rows.top).toBe(44)
    expect(above.top).toBeGreaterThan(72.8 + 3 * 20)
    expect(at('b').grid.bottom).toBeGreaterThan(60.8 + 3 * 20)
    const { grid: beside, legend: column } = at('r')
    expect(beside.right).toBeGreaterThan(100)
    expect(column.left).toBe(560 - beside.right + 12)
    expect(column.data.length).toBe(25)
    const [name, long] = ['000Region number 1', `000${names[1]} beyond the river Kwando`]
    expect(column.formatter(name)).toBe('Region number 1')
    expect(column.formatter(long)).toContain('\n')
  })

  it('show all names of categories whose words have room below them', () => {
    const labelsOf = (name: string) =>
      optionsOf({}, [
        ['', name, name, name, name],
        ['a', 1, 2, 3, 4],
      ]).xAxis.axisLabel
    const { formatter, interval } = labelsOf('Northern region of the river')
    expect(interval).toBe(0)
    expect(formatter('Northern region of the river')).toBe('Northern region \nof the river')
    expect(labelsOf('Donaudampfschifffahrtsgesellschaft').rotate).toBe(0)
    expect(labelsOf('Donaudampfschifffahrt').rotate).toBe(45)
    // A single category has room for more lines than one.
    const long = 'a river that nobody has ever seen '.repeat(4).trim()
    const { xAxis } = optionsOf({}, [
      ['', long],
      ['a', 1],
    ])
    expect(xAxis.axisLabel.formatter(long).replaceAll('\n', '')).toBe(long)
  })

  it('leave out what is empty, and keep settings with their series', () => {
    const series = [{}, { color: '#111111' }, { color: '#222222', marker: { symbol: 'diamond' } }]
    const options = optionsOf({ chartType: 'line', plotArea: { series } }, table)
    expect(options.xAxis.data).toEqual(['A', 'C'])
    expect(options.series.map((one: SeriesOptions) => one.data)).toEqual([
      [1, 3],
      [-5, null],
    ])
    expect(options.color).toEqual(['#509BE6', '#222222'])
    expect(options.legend.data[1]).toEqual({ name: '001third', icon: 'diamond' })
    expect(options.series[1].symbol).toBe('diamond')
  })

  it('stack only where asked, with nothing in the place of a text', () => {
    const options = optionsOf(
      { grouping: 'stacked', plotArea: { yAxis: { scaling: { logBase: 10 } } } },
      table,
    )
    expect(options.series[1]).toMatchObject({ data: [-5, 0], stack: 's1' })
    expect(options.yAxis[0]).toMatchObject({ type: 'value', scale: false })
    const percent = optionsOf({ grouping: 'percentStacked' }, table)
    expect(percent.series[1]).not.toHaveProperty('stack')
  })

  it('have the habits of office programs only for charts that come from them', () => {
    const plotArea = { yAxis: { scaling: { orientation: 'maxMin' } } }
    const [own, imported] = [{}, { isImported: true }].map(config =>
      optionsOf({ ...config, title: 'T', plotArea }, table),
    )
    expect([own?.yAxis[0].inverse, own?.title.top]).toEqual([undefined, 32])
    expect([imported?.yAxis[0].inverse, imported?.title.top]).toEqual([true, 16])
  })

  it('write below bars that hang down', () => {
    const positionOf = (value: number) =>
      optionsOf({ gapWidth: 50 }, [
        ['', 'A', 'B'],
        ['s', 1, value],
      ]).series[0].label.position
    expect([positionOf(2), positionOf(-2)]).toEqual(['top', 'outside'])
  })

  it('turn the axes of sideways bars', () => {
    const plotArea = { series: [null, { axis2: true, label: { position: 'inEnd' } }] }
    const { xAxis, yAxis, series } = optionsOf({ barDir: 'bar', plotArea })
    expect(yAxis.type).toBe('category')
    expect(xAxis.map((axis: SeriesOptions) => axis.type)).toEqual(['value', 'value'])
    expect(series[1]).toMatchObject({ xAxisIndex: 1, label: { position: 'insideRight' } })
    expect(series[1]).not.toHaveProperty('yAxisIndex')
  })

  it.each([
    // Of 3 widths of a bar with a gap of 1.5 between categories.
    ['beside each other', {}, 0, { barGap: '0%', barCategoryGap: '33.333%' }],
    ['half over the next', {}, 50, { barGap: '-50%', barCategoryGap: '42.857%' }],
    ['on each other', { grouping: 'stacked' }, 100, { barGap: '-100%', barCategoryGap: '60%' }],
  ])('make bars that stand %s as wide as the chart says', (_where, more, overlap, spacing) => {
    const [bars] = optionsOf({ gapWidth: 150, overlap, ...more }).series
    const barCategoryGap = `${+Number.parseFloat(bars.barCategoryGap).toFixed(3)}%`
    expect({ barGap: bars.barGap, barCategoryGap }).toEqual(spacing)
    expect(optionsOf(more).series[0]).not.toHaveProperty('barGap')
  })

  it.each([
    ['below, where the values start', { crosses: 0 }, { min: 0, max: 9 }, 'bottom', undefined],
    ['above', { crosses: 'max' }, { min: 0, max: 9 }, 'top', undefined],
    ['among the bars', { crosses: 0 }, { min: -9, max: 9 }, 'bottom', { value: 0, edge: -9 }],
    [
      'above all bars, its line among them',
      { crosses: 0, labelPlace: 'high' },
      { min: -9, max: 9 },
      'top',
      { value: 0, edge: 9, keepsLabels: true },
    ],
  ])('place the axis of names %s', (_where, xAxis, scaling, position, crossing) => {
    const plotArea = { xAxis, yAxis: { scaling } }
    const { xAxis: placed } = optionsOf({ plotArea })
    expect(placed.position).toBe(position)
    if (crossing) expect(placed.crossing).toMatchObject(crossing)
    else expect(placed.crossing).toBeUndefined()
  })

  it('let bars grow from where the axis of names crosses, and axes of values cross between names', () => {
    const { yAxis } = optionsOf({
      plotArea: { xAxis: { crosses: 4 }, yAxis: { crosses: 2, scaling: { min: 0, max: 9 } } },
    })
    expect(yAxis[0]).toMatchObject({ startValue: 4, crossing: { value: 2, edge: 0 } })
  })

  it('draw bars on the second axis before the others, with a width of their own', () => {
    const plotArea = { series: [{}, {}, { axis2: true }] }
    const { xAxis, series } = optionsOf({ gapWidth: 100, gapWidth2: 300, plotArea })
    expect(xAxis[1]).toMatchObject({ show: false, data: xAxis[0].data })
    expect(series.map((one: SeriesOptions) => [one.xAxisIndex, one.barCategoryGap])).toEqual([
      [undefined, `${100 / 3}%`],
      [undefined, `${100 / 3}%`],
      [1, '75%'],
    ])
    expect(series[2].z).toBeGreaterThan(series[0].z)
    expect(Array.isArray(optionsOf({ plotArea }).xAxis)).toBe(false)
  })

  it.each([
    ['first', false],
    ['second', true],
  ])('draw lines between two values in the middle of their bars, on the %s axis', (_, axis2) => {
    const ranges = [[0, 1, 3], [1, 1, 2], ['x', 1, 2], 7]
    const spans = [{ ranges, series: 2, axis2 }, { ranges }, 'x']
    const plotArea = { spans, series: [{ axis2 }, { axis2 }, { axis2 }] }
    const { series } = optionsOf({ gapWidth: 100, plotArea }, table)
    // Of three bars' widths for two bars; the second category isn't drawn.
    expect(series.slice(2).map((one: SeriesOptions) => one.data)).toEqual([
      [[0, 1, 3, expect.closeTo(1 / 6)]],
      [[0, 1, 3, 0]],
    ])
  })

  it('take steps between numbers from the chart, unless they are without end', () => {
    const intervalOf = (step: number) =>
      optionsOf({ plotArea: { yAxis: { step, scaling: { min: 0, max: 100 } } } }).yAxis[0].interval
    expect([25, 1e-9, -1].map(intervalOf)).toEqual([25, undefined, undefined])
  })

  it.each([
    [0.256, { format: '0.0%' }, '25.6%'],
    [25_000, { format: '[>=1000000]0.0,,"M";[>=1000]0.0,"K";0' }, '25.0K'],
    [45_663, { format: 'mmm yy' }, 'Jan 25'],
    [0, { format: '0;-0;' }, ''],
    [2500, { format: '0.0', factor: 0.001 }, '2.5'],
    [0.30000000000000004, undefined, '0.30000000000000004'],
    [1.5, { format: 7 }, '1.5'],
    [1.5, { format: '"' }, '1.5'],
  ])('write %s on an axis as the chart says', (value, numbers, text) => {
    const { yAxis } = optionsOf({ plotArea: { yAxis: { label: { numbers } } } })
    expect(yAxis[0].axisLabel.formatter(value)).toBe(text)
  })

  it('place the axis of values at the first name, or at the last one', () => {
    const sideOf = (orientation: string, crosses: string) => {
      const xAxis = { scaling: { orientation } }
      return optionsOf({ plotArea: { xAxis, yAxis: { crosses } } }).yAxis[0].position
    }
    expect(sideOf('minMax', 'min')).toBe('left')
    expect(sideOf('maxMin', 'min')).toBe('right')
    expect(sideOf('maxMin', 'max')).toBe('left')
  })

  it('show only the value axes that series use', () => {
    const second = optionsOf({ plotArea: { series: [0, 1, 2].map(() => ({ axis2: true })) } })
    expect(second.yAxis[0]).toEqual({ show: false })
    expect(second.yAxis[1].type).toBe('value')
  })

  it('join a line over gaps only with "span"', () => {
    const joined = (blankAs: string) =>
      optionsOf({ chartType: 'line', plotArea: { blankAs } }).series[0].connectNulls
    expect(['span', 'gap', 'zero'].map(joined)).toEqual([true, undefined, undefined])
  })

  it('draw series without a type of their own as lines among bars', () => {
    const options = optionsOf({ chartType: 'hybrid', plotArea: { series: [{ type: 'bar' }] } })
    expect(options.series.map((one: SeriesOptions) => one.type)).toEqual(['bar', 'line', 'line'])
    expect(options.legend.data[1].icon).toBe('rect')
  })

  it('put points at the number of their category, else at its place', () => {
    const scatter = { chartType: 'scatter' }
    const pointsOf = (first: DataTable[0]) =>
      optionsOf(scatter, [first, ['s', 10, 20]]).series[0].data
    expect(pointsOf(['', 3, 'x'])).toEqual([
      [3, 10],
      [null, 20],
    ])
    expect(pointsOf(['', 'w', 'x'])).toEqual([
      [0, 10],
      [1, 20],
    ])
  })

  it('stack those series among bars and lines that the chart names', () => {
    const series = [
      { type: 'bar', stacked: true },
      { type: 'bar', stacked: true },
      { type: 'area' },
    ]
    const options = optionsOf({ chartType: 'hybrid', plotArea: { series } }, table)
    const [bars, area] = options.series
    expect(bars).toMatchObject({ data: [1, 3], stack: expect.any(String) })
    expect(area).toMatchObject({ type: 'line', areaStyle: { opacity: 0.2 } })
    expect(area).not.toHaveProperty('stack')
    // Also where all are of one kind.
    const alike = optionsOf({ plotArea: { series } }, table).series
    expect(alike.map(({ stack }: SeriesOptions) => stack)).toEqual(['s1', undefined])
  })

  it('fill bars and slices with gradients', () => {
    const gradient = {
      deg: 90,
      stops: [
        { at: 0, color: '#ff0000' },
        { at: 1, color: 'url(x)' },
      ],
    }
    const filled = { type: 'linear', x: 0.5, y: 0, x2: 0.5, y2: 1 }
    const colorStops = [{ offset: 0, color: '#ff0000' }]
    expect(optionsOf({ plotArea: { series: [{ gradient }] } }).color).toEqual([
      { ...filled, colorStops },
      '#FFC100',
      '#F26166',
    ])
    const series = [{ pointGradients: [null, gradient] }]
    expect(optionsOf({ chartType: 'pie', plotArea: { series } }).color[1]).toMatchObject(filled)
  })

  it('name series in the order of the legend, and write what a label says', () => {
    const series = [{ label: { texts: [null, 'Best', ''] } }]
    const legend = { order: [2, 0, 1], leftOut: [1] }
    const options = optionsOf({ legend, plotArea: { series } })
    expect(options.legend.data.map(({ name }: { name: string }) => name)).toEqual([
      '002Category C',
      '000Category A',
    ])
    const { formatter } = options.series[0].label
    const textAt = (dataIndex: number) => formatter({ value: 7, dataIndex })
    expect([0, 1, 2].map(textAt)).toEqual(['7', 'Best', ''])
  })

  it('write numbers in the place of the values that are drawn, and words before them', () => {
    const label = { texts: [1300, ['North, ', null]], numbers: { format: '0.0' } }
    const plotArea = { series: [{ label }] }
    const { formatter } = optionsOf({ plotArea }).series[0].label
    expect(formatter({ value: 25, dataIndex: 0 })).toBe('1300.0')
    expect(formatter({ value: 25, dataIndex: 1 })).toBe('North, 25.0')
    const round = optionsOf({ chartType: 'line', isRound: true, plotArea }).series[0].label
    expect(round.formatter({ value: 25, dataIndex: 0, dimensionIndex: 1 })).toBe('North, 25.0')
  })

  it('colour numbers as their format does', () => {
    const label = { numbers: { format: '0;[Red]-0' }, textStyle: { color: '#123456' } }
    const { series, yAxis } = optionsOf({ plotArea: { yAxis: { label }, series: [{ label }] } })
    const { formatter, rich } = series[0].label
    expect([3, -3].map(value => formatter({ value, dataIndex: 0 }))).toEqual(['3', '{cf00|-3}'])
    expect(rich).toEqual({ cf00: { color: '#f00' } })
    expect([3, -3].map(yAxis[0].axisLabel.color)).toEqual(['#123456', '#f00'])
  })

  it('end the axis of values with a whole step, where numbers have room for few', () => {
    const axisOf = (max: number, tickNumber: number, more = {}) =>
      ChartNodeModel.fromAttrs({
        config: {
          isImported: true,
          plotArea: { yAxis: { scaling: { min: 0, max, ...more }, tickNumber } },
        },
      }).getChartOptions(300, 170) as Deep
    expect(axisOf(20, 10).yAxis[0]).toMatchObject({ interval: 4, max: 20 })
    expect(axisOf(22, 11).yAxis[0]).toMatchObject({ interval: 4, max: 24 })
    // Nobody set this end: the steps needn't fit it.
    const open = { openEnds: ['max'] }
    expect(axisOf(45, 9, open).yAxis[0]).toMatchObject({ interval: 10, max: 50 })
  })

  it('set the outer names level below inner ones that have to stand upright', () => {
    const names = ['Quarter 1', 'Quarter 2\n2024', 'Quarter 3', 'Quarter 4']
    const many = [1, 2, 3].flatMap(() => names)
    const data: DataTable = [
      ['', ...many],
      ['a', ...many.map(() => 1)],
    ]
    const [inner, outer] = optionsOf({ isImported: true }, data).xAxis
    expect(inner.axisLabel.rotate).toBe(90)
    expect(inner.axisLabel.formatter(names[1])).toBe('Quarter 2')
    expect(outer.axisLabel.rotate).toBe(0)
    expect(names.map(name => outer.axisLabel.interval(0, name))).toEqual([
      false,
      true,
      false,
      false,
    ])
    expect(outer.axisLabel.formatter(names[1])).toBe('2024')
  })

  it('join points by a line where a file says so', () => {
    const joinOf = (isImported: boolean) => {
      const plotArea = { series: [{ lineStyle: { width: 3 } }] }
      const [scatter] = optionsOf({ chartType: 'scatter', isImported, plotArea }).series
      return [scatter.type, scatter.lineStyle?.width, scatter.data[0]]
    }
    expect(joinOf(true)).toEqual(['line', 3, [0, 500]])
    expect(joinOf(false)).toEqual(['scatter', undefined, [0, 500]])
  })

  it('colour single bars', () => {
    const series = [{ color: '#000000', pointColors: [null, null, '#ff0000'] }]
    const [bars] = optionsOf({ plotArea: { series } }, table).series
    const colorAt = (dataIndex: number) => bars.itemStyle.color({ dataIndex })
    // The category without a number isn't drawn.
    expect([colorAt(0), colorAt(1)]).toEqual(['#000000', '#ff0000'])
  })

  it('keep the colours of other series where marks have one of their own', () => {
    const marked = { type: 'line', color: '#111111', marker: { color: '#ff0000' } }
    const plotArea = { series: [marked, { type: 'bar', color: '#222222' }] }
    const { series, color } = optionsOf({ chartType: 'hybrid', plotArea })
    const [line] = series
    expect([line.itemStyle.color, line.lineStyle.color]).toEqual(['#ff0000', '#111111'])
    // The chart library gives these in turn to the series without a colour.
    expect(color[0]).toBe('#222222')
  })

  it('draw the largest bubble over a quarter of the plot area', () => {
    const series = [{ pointSizes: [1, 0.5, 'x'] }]
    const layout = { enabled: true }
    const [bubbles] = optionsOf({ chartType: 'scatter', plotArea: { series, layout } }).series
    const sizes = [0, 1, 2].map(dataIndex => bubbles.symbolSize([0, 0], { dataIndex }))
    expect(sizes).toEqual([102.5, 51.25, 0])
  })

  it('draw a pie of the first series, without signs', () => {
    const series = [{ holeSize: 50, pieColors: [null, '#111111'] }]
    const pie = optionsOf({ chartType: 'pie', plotArea: { series } }, [
      ['', 'A', 'A'],
      ['s', -5, 10],
    ])
    expect(pie.series).toHaveLength(1)
    expect(pie.series[0]).toMatchObject({ radius: [83.5, 167], center: [244, 211] })
    expect(pie.series[0].itemStyle).toEqual({ borderColor: 'rgba(255,255,255,0)' })
    expect(pie.series[0].data).toEqual([
      { name: '000A', value: 5 },
      { name: '001A', value: 10 },
    ])
    expect(pie.color).toEqual(['#509BE6', '#111111'])
    const label = { showPercent: true }
    const [labelled] = optionsOf({ chartType: 'pie', plotArea: { series: [{ label }] } }).series
    expect(labelled.label.formatter({ percent: 8.57 })).toBe('9%')
  })

  it('write the labels of a pie inside the slices that have room for them', () => {
    const label = { position: 'bestFit', showCat: true, showPercent: true, separator: '\n' }
    const [pie] = optionsOf({ chartType: 'pie', plotArea: { series: [{ label }] } }, [
      ['', 'Wide', 'Narrow'],
      ['s', 30, 1],
    ]).series
    expect(pie.data.map((slice: Deep) => slice.label?.position)).toEqual(['inside', undefined])
    // The wide slice lies below: its label stands near the lower edge.
    expect(pie.data[0].label.offset[1]).toBeGreaterThan(50)
    const written = pie.label.formatter({ name: '000Wide', percent: 96.8, dataIndex: 0 })
    expect(written).toBe('Wide\n97%')
  })

  it('keep the labels of slices within a pie, whichever way round it is', () => {
    const sidesOf = (names: string[], isBackwards: boolean) => {
      const series = [{ isBackwards, label: { position: 'bestFit', showCat: true } }]
      const data = [
        ['', ...names],
        ['s', 1, 1],
      ]
      const [pie] = optionsOf({ chartType: 'pie', plotArea: { series } }, data).series
      return pie.data.map((slice: Deep) => Math.sign(slice.label?.offset[0]))
    }
    expect(sidesOf(['A', 'B'], false)).toEqual([1, -1])
    expect(sidesOf(['A', 'B'], true)).toEqual([-1, 1])
    expect(sidesOf(['A', 'B'.repeat(99)], false)).toEqual([1, Number.NaN])
  })

  it('set categories around a middle where the chart says so', () => {
    const plotArea = { yAxis: { scaling: { min: 0, max: 9 } } }
    const { radar, series, xAxis } = optionsOf(
      { chartType: 'line', isRound: true, plotArea },
      table,
    )
    expect(radar.indicator).toMatchObject([
      { name: 'A', min: 0, max: 9 },
      { name: 'C', min: 0, max: 9 },
    ])
    expect(series[0]).toMatchObject({ type: 'radar', data: [{ value: [1, 3] }] })
    expect(xAxis).toBeUndefined()
  })

  it('show the numbers around a middle before areas that would hide them', () => {
    const { radar, series } = optionsOf({ chartType: 'area', isRound: true }, table)
    expect(radar.map(({ indicator, z = 0 }: Deep) => [z > 2, 'axisLabel' in indicator[0]])).toEqual(
      [
        [false, false],
        [true, true],
      ],
    )
    // Both end where the values do.
    expect(series.at(-1)).toMatchObject({ radarIndex: 1, data: [{ value: [1, 3] }, {}] })
  })

  it('keep the names around a middle inside the plot area', () => {
    const name = 'A rather long name'
    const data: DataTable = [
      ['', name, name, name, name],
      ['a', 1, 2, 3, 4],
    ]
    const layout = { enabled: true, left: 5, right: 5 }
    const { radar } = optionsOf({ chartType: 'line', isRound: true, plotArea: { layout } }, data)
    const { width } = new OffscreenCanvas(1, 1).getContext('2d')!.measureText('rather')
    expect(radar.indicator[1].name).toContain('\n')
    expect(radar.radius).toBeLessThan((560 - 378) / 2 - width)
  })

  it('set slices of a pie off from its middle', () => {
    const series = [{ explosion: 25, explodedSlices: [2] }]
    const layout = { enabled: true }
    const [pie] = optionsOf({ chartType: 'pie', plotArea: { series, layout } }, table).series
    expect(pie).toMatchObject({ radius: [0, 164], selectedOffset: 41, selectedMode: false })
    // The category without a number isn't drawn.
    expect(pie.selectedMap).toEqual({ '000A': false, '001C': true })
  })

  it('take the margins that a chart sets itself, in centimetres', () => {
    const { grid } = optionsOf({ plotArea: { layout: { enabled: true, top: 1 } } })
    expect(grid).toMatchObject({ top: 37.79527559055118, left: 0, right: 0, bottom: 0 })
  })

  it('draw no more series than any office program', () => {
    const rows = Array.from({ length: 3000 }, (_, at) => [`${at}`, at])
    expect(optionsOf({}, [['', 'A'], ...rows]).series).toHaveLength(255)
  })

  it('are missing for an unknown kind of chart', () => {
    expect(optionsOf({ chartType: 'radar' })).toBeUndefined()
  })
})

describe('texts and colours of a hostile file', () => {
  const shown: ShownValue = {
    name: '<b>',
    seriesName: '000"&',
    value: 5,
    color: 'red;position:fixed',
    dataIndex: 0,
  }

  it('stay plain text in a tooltip', () => {
    expect(optionsOf().series[1].tooltip.formatter(shown)).toBe(
      '<span class="orli-o-chart-tooltip-category">&lt;b&gt;</span><br>' +
        '<span class="orli-o-chart-tooltip-icon" style="background-color:#FFC100"></span>' +
        '<span class="orli-o-chart-tooltip-series">&quot;&amp;: 5</span>',
    )
  })

  it('can not add to the style that the font is written into', () => {
    const { textStyle } = optionsOf({
      textStyle: { fontFamily: 'A";position:fixed;x:"\n', fontSize: '1px A;position:fixed;x:' },
    })
    expect(textStyle).toMatchObject({ fontFamily: '"A;position:fixed;x:"', fontSize: 0 })
  })

  it('stand in the first font of a list that there is', () => {
    const { textStyle } = optionsOf({ textStyle: { fontFamily: '"My Font", serif' } })
    expect(textStyle.fontFamily).toBe('"My Font", serif')
  })

  it('are left out where a picture to load stands for a colour', () => {
    const color = { image: 'https://example.com/seen.png' }
    for (const chartType of ['bar', 'pie']) {
      const options = optionsOf({
        chartType,
        backgroundColor: color,
        textStyle: { color },
        borderColor: color,
        borderWidth: 1,
        plotArea: {
          backgroundColor: color,
          xAxis: { majorGridLines: { color } },
          yAxis: { minorLineColor: color, lineColor: color },
          series: [
            {
              color,
              pieColors: [color],
              pieBorderColor: color,
              borderColor: color,
              borderWidth: 1,
            },
          ],
        },
      })
      expect(JSON.stringify(options)).not.toContain('example.com')
      expect(options.color[0]).toBe('#509BE6')
    }
  })
})
