/*
 * Checks the options made for bar, line, scatter, mixed and pie charts, without drawing anything.
 * Helpers turn a config, and a table where the default one won't do, into an options object, of
 * which each test looks at a few fields. Where an option is a function, such as a symbol, colour
 * or formatter, the test calls it with a `dataIndex` as the library would. The first group covers
 * charts made here, the second those from office files.
 */
import { describe, expect, it } from 'vitest'
import type { DataTable } from '../chart-data.ts'
import { ChartNodeModel } from '../node-model.ts'
import {
  type Deep,
  gappyTable,
  officeOptionsOf,
  ownOptionsOf,
  placedOptionsOf,
} from '../testing/options-of.ts'
import type { SeriesOptions } from './library-options.ts'

describe('charts made here', () => {
  it('keep points that nobody sees for what hangs on them: labels, and tooltips where there are any', () => {
    const lineOf = (model: ChartNodeModel) => (model.getChartOptions() as Deep).series[0]
    const symbolOf = (model: ChartNodeModel) => lineOf(model).symbol
    const lineWith = (label: object, data?: DataTable) => {
      const line = { marker: { symbol: 'none' }, label }
      // The first row of a table holds the categories, so there is one line fewer than rows.
      const series = new Array(data ? data.length - 1 : 1).fill(line)
      return ChartNodeModel.fromAttrs({ config: { chartType: 'line', plotArea: { series } }, data })
    }
    expect(symbolOf(lineWith({ hidden: true }))).toBe('none')
    expect(symbolOf(lineWith({ hidden: false }))).toMatch(/^image:/)
    // Else the library leaves out labels that stand close.
    expect(lineOf(lineWith({ hidden: false })).showAllSymbol).toBe(true)
    const onSheet = lineWith({ hidden: true })
    onSheet.hasTooltips = () => true
    // Labels are hidden here, so the tooltips alone make the points necessary.
    expect(symbolOf(onSheet)).toMatch(/^image:/)
    // Hundreds of lines through each other would take a browser a second.
    const values = Array.from({ length: 50 }, (_, at) => at)
    // 200 lines of 50 values make 10,000 points. That is too many to keep for tooltips, so the
    // symbol falls back to 'none' although `hasTooltips` says yes.
    const lines = Array.from({ length: 200 }, (_, at) => [`line ${at}`, ...values])
    const crowded = lineWith({ hidden: true }, [['', ...values], ...lines])
    crowded.hasTooltips = () => true
    expect(symbolOf(crowded)).toBe('none')
  })

  it.each([
    [true, 'none'],
    [false, expect.stringMatching(/^image:/)],
  ])(
    'keep the labels of a long line on which one point stands out: hidden %s',
    (hidden, symbol) => {
      const values = Array.from({ length: 90 }, (_, at) => at)
      const line = {
        marker: { symbol: 'none' },
        pointMarkers: [{ symbol: 'star' }],
        label: { hidden },
      }
      // The marker of its own belongs to the point at 0. The symbol is therefore a function, and
      // the test asks it about the plain point at 1, which has to be kept only for a visible
      // label.
      const [series] = ownOptionsOf({ chartType: 'line', plotArea: { series: [line] } }, [
        ['', ...values],
        ['s', ...values],
      ]).series
      expect(series.symbol(0, { dataIndex: 1 })).toEqual(symbol)
    },
  )

  it('stack only where asked, with nothing in the place of a text', () => {
    const options = ownOptionsOf(
      { grouping: 'stacked', plotArea: { yAxis: { scaling: { logBase: 10 } } } },
      gappyTable,
    )
    expect(options.series[1]).toMatchObject({ data: [-5, 0], stack: 's1' })
    // The axis stays one of plain values although the config gives a base for logarithms, and
    // `scale: false` keeps zero on it, where stacks begin.
    expect(options.yAxis[0]).toMatchObject({ type: 'value', scale: false })
    const percent = ownOptionsOf({ grouping: 'percentStacked' }, gappyTable)
    expect(percent.series[1]).not.toHaveProperty('stack')
  })

  it('write below bars that hang down', () => {
    // The position is that of the whole series: 1 and 2 give 'top', while the single negative
    // value in 1 and -2 changes it to 'outside'.
    const positionOf = (value: number) =>
      ownOptionsOf({ gapWidth: 50 }, [
        ['', 'A', 'B'],
        ['s', 1, value],
      ]).series[0].label.position
    expect([positionOf(2), positionOf(-2)]).toEqual(['top', 'outside'])
  })

  it.each([
    // Of 3 widths of a bar with a gap of 1.5 between categories.
    ['beside each other', {}, 0, { barGap: '0%', barCategoryGap: '33.333%' }],
    ['half over the next', {}, 50, { barGap: '-50%', barCategoryGap: '42.857%' }],
    ['on each other', { grouping: 'stacked' }, 100, { barGap: '-100%', barCategoryGap: '60%' }],
  ])('make bars that stand %s as wide as the chart says', (_where, more, overlap, spacing) => {
    // The gap between categories is 150 / (width of all bars + 150). Three bars side by side are
    // 300 wide, which gives 33.333%. Overlapping by 50 they take 300 - 2 * 50 = 200, hence
    // 42.857%. Stacked they count as one bar of 100, hence 60%.
    const [bars] = ownOptionsOf({ gapWidth: 150, overlap, ...more }).series
    const barCategoryGap = `${+Number.parseFloat(bars.barCategoryGap).toFixed(3)}%`
    expect({ barGap: bars.barGap, barCategoryGap }).toEqual(spacing)
    // Without a gap width in the config, spacing is left to the library.
    expect(ownOptionsOf(more).series[0]).not.toHaveProperty('barGap')
  })

  it('draw bars on the second axis before the others, with a width of their own', () => {
    const plotArea = { series: [{}, {}, { axis2: true }] }
    // Each axis has a group of its own. Two bars with a gap of 100 give 100 / (200 + 100), a
    // third; the single bar on the second axis gives 300 / (100 + 300), or 75%.
    const { xAxis, series } = ownOptionsOf({ gapWidth: 100, gapWidth2: 300, plotArea })
    expect(xAxis[1]).toMatchObject({ show: false, data: xAxis[0].data })
    expect(series.map((one: SeriesOptions) => [one.xAxisIndex, one.barCategoryGap])).toEqual([
      [undefined, `${100 / 3}%`],
      [undefined, `${100 / 3}%`],
      [1, '75%'],
    ])
    expect(series[2].z).toBeGreaterThan(series[0].z)
    // The same series without gap widths need no second axis of categories, so `xAxis` is a single
    // object and not a list.
    expect(Array.isArray(ownOptionsOf({ plotArea }).xAxis)).toBe(false)
  })

  it.each([
    ['first', false],
    ['second', true],
  ])('draw lines between two values in the middle of their bars, on the %s axis', (_, axis2) => {
    // Of these ranges only the first survives: the others lie in a category that isn't drawn, have
    // a text for a place, or are no range at all. The first span belongs to the series at 2, which
    // is the second of two drawn. Each bar takes (1 - 1/3) / 2 = 1/3 of the category, so its
    // middle lies half of that, 1/6, right of the centre. A span without a series stays in the
    // centre, at 0.
    const ranges = [[0, 1, 3], [1, 1, 2], ['x', 1, 2], 7]
    const spans = [{ ranges, series: 2, axis2 }, { ranges }, 'x']
    const plotArea = { spans, series: [{ axis2 }, { axis2 }, { axis2 }] }
    const { series } = ownOptionsOf({ gapWidth: 100, plotArea }, gappyTable)
    // Of three bars' widths for two bars; the second category isn't drawn.
    expect(series.slice(2).map((one: SeriesOptions) => one.data)).toEqual([
      [[0, 1, 3, expect.closeTo(1 / 6)]],
      [[0, 1, 3, 0]],
    ])
  })

  it('join a line over gaps only with "span"', () => {
    const joined = (blankAs: string) =>
      ownOptionsOf({ chartType: 'line', plotArea: { blankAs } }).series[0].connectNulls
    // For 'zero' the library has nothing to join, as the missing values themselves become 0.
    expect(['span', 'gap', 'zero'].map(joined)).toEqual([true, undefined, undefined])
  })

  it('draw series without a type of their own as lines among bars', () => {
    const options = ownOptionsOf({ chartType: 'hybrid', plotArea: { series: [{ type: 'bar' }] } })
    expect(options.series.map((one: SeriesOptions) => one.type)).toEqual(['bar', 'line', 'line'])
    expect(options.legend.data[1].icon).toBe('rect')
  })

  it('put points at the number of their category, else at its place', () => {
    const scatter = { chartType: 'scatter' }
    // A single number among the categories is enough for all to be read as numbers, and 'x' then
    // has no place. Only without any number do points stand at 0, 1 and so on.
    const pointsOf = (first: DataTable[0]) =>
      ownOptionsOf(scatter, [first, ['s', 10, 20]]).series[0].data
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
    const options = ownOptionsOf({ chartType: 'hybrid', plotArea: { series } }, gappyTable)
    // The second series of this table isn't drawn, so the area, third in the config, comes second
    // here.
    const [bars, area] = options.series
    expect(bars).toMatchObject({ data: [1, 3], stack: expect.any(String) })
    expect(area).toMatchObject({ type: 'line', areaStyle: { opacity: 0.2 } })
    expect(area).not.toHaveProperty('stack')
    // Also where all are of one kind.
    const alike = ownOptionsOf({ plotArea: { series } }, gappyTable).series
    expect(alike.map(({ stack }: SeriesOptions) => stack)).toEqual(['s1', undefined])
  })

  it('join points by a line where a file says so', () => {
    const joinOf = (isImported: boolean) => {
      const plotArea = { series: [{ lineStyle: { width: 3 } }] }
      const [scatter] = ownOptionsOf({ chartType: 'scatter', isImported, plotArea }).series
      return [scatter.type, scatter.lineStyle?.width, scatter.data[0]]
    }
    expect(joinOf(true)).toEqual(['line', 3, [0, 500]])
    expect(joinOf(false)).toEqual(['scatter', undefined, [0, 500]])
  })

  it('colour single bars', () => {
    const series = [{ color: '#000000', pointColors: [null, null, '#ff0000'] }]
    const [bars] = ownOptionsOf({ plotArea: { series } }, gappyTable).series
    // `pointColors` counts the table's categories, `dataIndex` only the drawn ones. With the
    // middle category left out, the bar at 1 has to get the colour at 2.
    const colorAt = (dataIndex: number) => bars.itemStyle.color({ dataIndex })
    // The category without a number isn't drawn.
    expect([colorAt(0), colorAt(1)]).toEqual(['#000000', '#ff0000'])
  })

  it('keep the colours of other series where marks have one of their own', () => {
    const marked = { type: 'line', color: '#111111', marker: { color: '#ff0000' } }
    const plotArea = { series: [marked, { type: 'bar', color: '#222222' }] }
    const { series, color } = ownOptionsOf({ chartType: 'hybrid', plotArea })
    const [line] = series
    expect([line.itemStyle.color, line.lineStyle.color]).toEqual(['#ff0000', '#111111'])
    // The chart library gives these in turn to the series without a colour.
    expect(color[0]).toBe('#222222')
  })

  it('draw the largest bubble over a quarter of the plot area', () => {
    const series = [{ pointSizes: [1, 0.5, 'x'] }]
    const layout = { enabled: true }
    const [bubbles] = ownOptionsOf({ chartType: 'scatter', plotArea: { series, layout } }).series
    const sizes = [0, 1, 2].map(dataIndex => bubbles.symbolSize([0, 0], { dataIndex }))
    // Diameters grow in proportion to the sizes: half the size gives 51.25 of 102.5. A text counts
    // as no size.
    expect(sizes).toEqual([102.5, 51.25, 0])
  })
})

describe('a chart from an office file', () => {
  it('keeps dots with round ends apart', () => {
    const lineStyle = { width: 2, type: 'dot', cap: 'round' }
    const [line] = officeOptionsOf({ chartType: 'line' }, { series: [{ lineStyle }] }).series
    // Round ends add half the line's width on either side of a dash. At a width of 2, a dash of
    // almost no length becomes a dot 2 px across, and the gap of 4 leaves about 2 px free between
    // dots. A longer dash would make the dots run into each other.
    expect(line.lineStyle.type).toEqual([0.01, 4])
  })

  it('colours single marks on a line, which keeps its own colour', () => {
    const series = [{ color: '#0000ff', pointColors: [null, '#ff0000'] }]
    const [{ itemStyle, lineStyle }] = officeOptionsOf({ chartType: 'line' }, { series }).series
    expect([0, 1].map(dataIndex => itemStyle.color({ dataIndex }))).toEqual(['#0000ff', '#ff0000'])
    expect(lineStyle.color).toBe('#0000ff')
    // Points that lie apart are one shape only where all look the same.
    const cloud = officeOptionsOf({ chartType: 'scatter' }, { series }).series[0]
    expect([cloud.large, cloud.itemStyle.color({ dataIndex: 1 })]).toEqual([false, '#ff0000'])
  })

  it('tells bars below zero apart by what their cells hold now', () => {
    const series = [{ color: '#00ff00', negativeColor: '#ff0000' }]
    const data = [
      ['', 'a', 'b'],
      ['s', 1, -1],
    ]
    const [{ itemStyle }] = officeOptionsOf({ chartType: 'bar' }, { series }, data).series
    // No colour is stored per point, so the function has to look at the value: 1 keeps the colour
    // of the series, -1 gets the negative one.
    expect([0, 1].map(dataIndex => itemStyle.color({ dataIndex }))).toEqual(['#00ff00', '#ff0000'])
  })

  it('writes no name beside a gap in a stack', () => {
    const series = [{ label: { texts: ['May', 'June'] } }]
    const data = [
      ['', 'a', 'b'],
      ['s', null, 3],
    ]
    const { label } = officeOptionsOf({ chartType: 'bar', grouping: 'stacked' }, { series }, data)
      .series[0]
    // The gap still takes up its index. 'May' is dropped with it, and 'June' doesn't move forward.
    expect([0, 1].map(dataIndex => label.formatter({ dataIndex }))).toEqual(['', 'June'])
  })

  it('draws a curve between and beyond the categories', () => {
    const curve = [
      [-0.5, 1],
      [1.5, 3],
    ]
    const series = [{}, { curve }]
    const { xAxis, series: drawn } = placedOptionsOf({ chartType: 'line' }, { series })
    expect(drawn[1]).toMatchObject({ data: curve, xAxisIndex: 1 })
    // An axis of categories has no places such as -0.5, so the curve gets an unseen axis of
    // values. It reaches half a category beyond the middles at 0 and 1, which lets the curve line
    // up with the categories.
    expect(xAxis[1]).toMatchObject({ type: 'value', show: false, min: -0.5, max: 1.5 })
    const lying = placedOptionsOf(
      { chartType: 'hybrid', barDir: 'bar' },
      { series: [{ type: 'bar' }, { curve }] },
    )
    // With lying bars the categories run along y. Each pair is therefore turned round, and the
    // extra axis is a y axis.
    expect(lying.series[1]).toMatchObject({
      data: [
        [1, -0.5],
        [3, 1.5],
      ],
      yAxisIndex: 1,
    })
    expect(lying.xAxis[0].type).toBe('value')
  })

  it('draws each piece of a line as it looks', () => {
    const linePieces = [null, { type: 'dot', width: 2, color: '#ff0000' }]
    const { series } = placedOptionsOf({ chartType: 'line' }, { series: [{ linePieces }] })
    const [line, other, piece] = series
    // The line itself stays in the list with a width of 0, so that it isn't seen, and further
    // series draw the strokes: one for the rest, one for the piece with its own look. The piece is
    // silent, so it doesn't respond to the pointer.
    expect([line.lineStyle.width, other.lineStyle.width > 0]).toEqual([0, true])
    expect(piece).toMatchObject({ data: line.data, lineStyle: { color: '#ff0000' }, silent: true })
    expect(series).toHaveLength(3)

    // Where the look changes all the time, the rest of the line is one piece.
    const places = Array.from({ length: 90 }, (_, at) => at)
    // Widths alternate between 1 and 2, so no two neighbours could share a series. The number of
    // series has to stay limited all the same, and the last one must still reach the end of the
    // line.
    const lively = places.map(at => ({ width: 1 + (at % 2) }))
    const { series: many } = placedOptionsOf(
      { chartType: 'line' },
      { series: [{ linePieces: lively }] },
      [
        ['', ...places],
        ['s', ...places],
      ],
    )
    expect(many).toHaveLength(52)
    expect(many.at(-1).data.slice(-2)).toEqual([88, 89])
  })

  it('marks and labels points that stand between the categories', () => {
    const curve = [[0.5, 7]]
    const label = { numbers: { format: '0.0' } }
    const spans = [{ ranges: [[0.5, 2, 7]], isFree: true }]
    const series = [{ type: 'bar' }, { type: 'scatter', curve, label }]
    const { series: drawn } = placedOptionsOf({ chartType: 'hybrid' }, { series, spans })
    expect(drawn[1]).toMatchObject({ data: curve, symbol: 'circle', xAxisIndex: 1 })
    // The value is a pair of place and number, of which only the number, 7, is to be formatted.
    expect(drawn[1].label.formatter({ value: curve[0], dataIndex: 0 })).toBe('7.0')
    // A free range keeps its place of 0.5 and gets an offset of 0, on the same extra axis as the
    // curve.
    expect(drawn[2]).toMatchObject({ data: [[0.5, 2, 7, 0]], xAxisIndex: 1 })
  })

  it('writes the formula of a curve where its category is', () => {
    // Nine points from -0.5 to 1.5 in steps of 0.25. The texts count categories rather than
    // points: the one at 1 belongs to the point whose place is 1, and -0.5 + 6 / 4 = 1 makes that
    // the point at 6. The others must stay empty, or the formula would be repeated along the
    // curve.
    const curve = Array.from({ length: 9 }, (_, at) => [-0.5 + at / 4, at])
    const series = [{}, { curve, label: { texts: ['', 'y = 2x'] } }]
    const [, { data, label }] = placedOptionsOf({ chartType: 'line' }, { series }).series
    const written = data.map((value: Deep, dataIndex: number) =>
      label.formatter({ value, dataIndex }),
    )
    // At 1, counted from 0
    expect(written.indexOf('y = 2x')).toBe(6)
    expect(written.filter(Boolean)).toHaveLength(1)
  })

  it('frames single slices and marks single points in their own way', () => {
    const sliceBorders = [null, { borderColor: '#FF0000', borderWidth: 3 }]
    const [pie] = officeOptionsOf({ chartType: 'pie' }, { series: [{ sliceBorders }] }).series
    // A null leaves the slice without a style of its own.
    expect(pie.data.map(({ itemStyle }: Deep) => itemStyle)).toEqual([undefined, sliceBorders[1]])

    const pointMarkers = [null, { symbol: 'diamond', size: 9 }]
    const marker = { symbol: 'square', size: 4 }
    const [line] = officeOptionsOf(
      { chartType: 'line' },
      { series: [{ marker, pointMarkers }] },
    ).series
    // The library passes the value first, which doesn't matter here. The point at 0 has null in
    // `pointMarkers` and falls back to the marker of the series, whose 'square' the library calls
    // 'rect'.
    const marks = [0, 1].map(dataIndex => [
      line.symbol(0, { dataIndex }),
      line.symbolSize(0, { dataIndex }),
    ])
    expect(marks).toEqual([
      ['rect', 4],
      ['diamond', 9],
    ])
  })

  it('has lines fall to 0 over missing values where the chart says so', () => {
    const gaps: DataTable = [
      ['', 'a', 'b', 'c'],
      ['s', 5, null, 7],
    ]
    const valuesOf = (blankAs: string) =>
      officeOptionsOf({ chartType: 'line' }, { blankAs }, gaps).series[0].data
    expect(valuesOf('zero')).toEqual([5, 0, 7])
    // The null has to stay in the data, as it is what makes the library interrupt the line.
    expect(valuesOf('gap')).toEqual([5, null, 7])
  })
})
