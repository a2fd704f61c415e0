/*
 * Checks the options for the chart library that ChartNodeModel builds from the config and table of
 * an imported chart; nothing is drawn. optionsOf gives a chart of 400 by 400 px with a layout
 * switched on, placedIn one of 600 by 400 px whose margins follow from its contents. Both pass
 * through fromAttrs and getChartOptions, and marginsOf rounds the resulting grid. Where options
 * hold callbacks, the tests call them as the library would. Widths of text depend on measuring, so
 * many checks compare two charts that differ in one value, or set bounds, instead of naming exact
 * pixels.
 */
import { expect, it } from 'vitest'
import type { DataTable } from '../chart-data.ts'
import { ChartNodeModel } from '../node-model.ts'

// biome-ignore lint/suspicious/noExplicitAny: the chart library's options, read deep inside
type Deep = any

/**
 * The first row names the categories and the first cell of each further row its series. Many tests
 * count on two series with two values each.
 */
const table: DataTable = [
  ['', 'a', 'b'],
  ['s', 1, 3],
  ['t', 2, 2],
]

/** Of a chart from an office file, whose plot area has 400 px each way. */
function optionsOf(chart: object, plotArea: object, data = table): Deep {
  // The layout is spread before the plot area's own keys, so a test can replace it, or pass
  // undefined to have the place from the file count instead.
  const layout = { enabled: true }
  const config = {
    isImported: true,
    legend: { position: 'r' },
    ...chart,
    plotArea: { layout, ...plotArea },
  }
  return ChartNodeModel.fromAttrs({ config, data }).getChartOptions(400, 400)
}

// The outer radius is 200 px here, half of the chart's 400, and each pair holds the inner and the
// outer radius of one series.
it('sets rings around each other, and a pie in their middle or, as a needle, over them', () => {
  const radiiOf = (...series: object[]) =>
    optionsOf({ chartType: 'pie' }, { series }).series.map(({ radius }: Deep) => radius)
  const ring = { holeSize: 50 }
  // A hole of 50 % leaves the outer 100 px, which the two rings share: 50 px each, the first
  // series innermost.
  expect(radiiOf(ring, ring)).toEqual([
    [100, 150],
    [150, 200],
  ])
  // A single ring has the outer 100 px to itself, and the pie fills its hole up to where the ring
  // begins.
  expect(radiiOf(ring, {})).toEqual([
    [100, 200],
    [0, 100],
  ])
  // The first slice has an alpha of 00 and cannot be seen, so the pie covers the ring up to the
  // full 200 px instead of staying in the hole.
  expect(radiiOf(ring, { pieColors: ['#ffffff00', '#000000'] })[1]).toEqual([0, 200])
  // Two pies without holes would cover the same circle, so one series comes out, not two.
  expect(radiiOf({}, {})).toEqual([[0, 200]])
})

it('shows lines in the legend as they are: with their marks, plain, or not at all', () => {
  // Builds a chart of one series and gives the icon of its first legend entry, so that only type,
  // mark and line width vary.
  const iconOf = (chartType: string, symbol: string, width: number) =>
    optionsOf({ chartType }, { series: [{ marker: { symbol }, lineStyle: { width } }] }).legend
      .data[0].icon
  // With "inherit" the library takes over the mark of the series itself.
  expect(iconOf('line', 'square', 2)).toBe('inherit')
  expect(iconOf('scatter', 'square', 2)).toBe('inherit')
  expect(iconOf('line', 'none', 2)).toBe('line')
  // Neither a mark nor a line of any width is left to show, so the entry has no icon.
  expect(iconOf('line', 'none', 0)).toBe('none')
  // An area is filled, so its icon is a square patch even with a line width of 0.
  expect(iconOf('area', 'square', 0)).toBe('rect')

  // A line without marks still has to show its dashes in the legend. They go into the border of
  // the icon, where "dash" becomes the library's word "dashed".
  const thinDashes = { marker: { symbol: 'none' }, lineStyle: { width: 1, type: 'dash' } }
  const { legend } = optionsOf({ chartType: 'line' }, { series: [thinDashes] })
  expect(legend.data[0].itemStyle).toMatchObject({ borderWidth: 1, borderType: 'dashed' })
})

it('lets the squares of the legend grow with its letters', () => {
  const sizeOf = (fontSize: number) => {
    const legend = { position: 'r', textStyle: { fontSize } }
    const { itemWidth, itemHeight } = optionsOf({ chartType: 'bar', legend }, {}).legend
    return [itemWidth, itemHeight]
  }
  // The squares stay a little larger than half of the letters: 6 px for 10 and 11 px for 20.
  expect(sizeOf(10)).toEqual([6, 6])
  expect(sizeOf(20)).toEqual([11, 11])
})

it('sets a legend of short names to the edge of the chart', () => {
  const leftOf = (layout: object) => optionsOf({ chartType: 'bar' }, { layout }).legend.left
  const narrow = { enabled: true, right: 4 }
  // Two different values for the right side give the same place, so the legend follows the edge of
  // the chart and not the layout.
  expect(leftOf(narrow)).toBe(leftOf({ enabled: true, right: 2 }))
  // Starting beyond 350 of 400 px, the legend takes less than 50 px, which is enough for names of
  // one letter.
  expect(leftOf(narrow)).toBeGreaterThan(350)
})

// In the config xAxis means the categories, however the bars lie. With barDir "bar" their names
// stand on the library's yAxis, so the title is looked for there.
it('gives the title of names beside lying bars room, and lays what tells how exact they are beside them', () => {
  const spans = [{ ranges: [[0, 1, 2]], series: 0 }]
  const series = [{ type: 'bar' }, { type: 'bar' }]
  const { grid, yAxis, ...options } = optionsOf(
    { chartType: 'bar', barDir: 'bar' },
    { series, spans, xAxis: { title: { text: 'Towns', textStyle: { fontSize: 10 } } } },
  )
  // The 26 px on the left are for the title in letters of 10 px. Below there is no title, so
  // nothing is added.
  expect(grid).toMatchObject({ left: 26, bottom: 0 })
  expect(yAxis.nameGap).toBeLessThan(40)
  // The third series follows the two bars and draws the ranges. Bars lie here, so both ends of a
  // range, columns 1 and 2, are measured along x and the category, column 0, along y.
  expect(options.series[2]).toMatchObject({ type: 'custom', encode: { x: [1, 2], y: 0 } })
})

it('breaks a level title beside the plot area into lines, which have their room there', () => {
  const title = { text: 'Oxygen that was set free', textStyle: { fontSize: 14 } }
  // Merges the grid's left margin with the options of the first value axis, so one object tells
  // both how the title is turned and what room it gets.
  const leftOf = (own: object) => {
    const { grid, yAxis } = optionsOf(
      { chartType: 'line' },
      { series: [{}], yAxis: { title: own } },
    )
    return { left: grid.left, ...yAxis[0] }
  }
  const level = leftOf({ ...title, isLevel: true })
  // A level title needs an explicit 0, since the library turns titles beside an axis by itself.
  // The undefined below leaves that turn as it is.
  expect(level.nameRotate).toBe(0)
  expect(level.name.split('\n').length).toBeGreaterThan(1)
  // A turned title needs the height of one line, a level one the width of its longest line, so the
  // margin must grow by more than 20 px.
  expect(level.left).toBeGreaterThan(leftOf(title).left + 20)
  expect(leftOf(title).nameRotate).toBeUndefined()
})

it('keeps room below the plot area for all lines of a title', () => {
  const bottomOf = (text: string) => {
    const xAxis = { title: { text, textStyle: { fontSize: 10 } } }
    return optionsOf({ chartType: 'scatter' }, { series: [{}], xAxis }).grid.bottom
  }
  // Three lines are two more than one, and each adds 14 px at a font size of 10: 2 × 14 = 28.
  expect(bottomOf('Oxygen\n(ml)\nper hour')).toBe(bottomOf('Oxygen') + 28)
  // Some 200 lines of 14 px would need about 2800 px in a chart of 400, so the room for a title
  // has to end below half of the height.
  expect(bottomOf('a\n'.repeat(200))).toBeLessThan(200)
})

// The library centres the title on its axis, so padding on one side is what pushes it to the
// other.
it('moves a title below the plot area to where the file has it', () => {
  const paddingAt = (left?: number, more?: object) => {
    const plotArea = { series: [{}], xAxis: { title: { text: 'Oxygen', left } }, ...more }
    const { nameTextStyle } = optionsOf({ chartType: 'bar' }, plotArea).xAxis
    // Only the side matters, not the distance, which depends on measured text. The order is top,
    // right, bottom, left; without a place from the file there is no padding at all.
    return nameTextStyle.padding?.map(Math.sign)
  }
  expect(paddingAt()).toBeUndefined()
  // Padding on the right moves the title left, towards 0.1 of the width; for 0.7 the padding
  // stands on the left instead.
  expect(paddingAt(0.1)).toEqual([0, 1, 0, 0])
  expect(paddingAt(0.7)).toEqual([0, 0, 0, 1])
  // The long numbers of a second value axis take width from the plot area, so its middle is no
  // longer that of the chart. The title must be compared with the former, and here it still has to
  // move right.
  const longLabels = { series: [{}, { axis2: true }], yAxis2: { scaling: { max: 1_000_000 } } }
  expect(paddingAt(0.47, longLabels)).toEqual([0, 0, 0, 1])
})

it('keeps the title of names beside lying bars off them, level or turned', () => {
  const gapOf = (isLevel: boolean) => {
    const xAxis = { title: { text: 'Towns', isLevel } }
    return optionsOf({ chartType: 'bar', barDir: 'bar' }, { series: [{}], xAxis }).yAxis.nameGap
  }
  // The gap keeps the title clear of the names, whose width is the same in both charts, so the
  // direction of the title must not change it.
  expect(gapOf(true)).toBe(gapOf(false))
})

it('keeps dots with round ends apart', () => {
  const lineStyle = { width: 2, type: 'dot', cap: 'round' }
  const [line] = optionsOf({ chartType: 'line' }, { series: [{ lineStyle }] }).series
  // Round ends add half of the line width on each side, so a dash of nearly no length becomes a
  // dot 2 px wide. Of the gap of 4 px, 2 px remain visible; a gap of 2 would let the dots touch.
  expect(line.lineStyle.type).toEqual([0.01, 4])
})

it('colours single marks on a line, which keeps its own colour', () => {
  const series = [{ color: '#0000ff', pointColors: [null, '#ff0000'] }]
  const [{ itemStyle, lineStyle }] = optionsOf({ chartType: 'line' }, { series }).series
  // A null in pointColors falls back to the colour of the series. The colour is a function of the
  // index, so the line can keep one plain colour.
  expect([0, 1].map(dataIndex => itemStyle.color({ dataIndex }))).toEqual(['#0000ff', '#ff0000'])
  expect(lineStyle.color).toBe('#0000ff')
  // Points that lie apart are one shape only where all look the same.
  const cloud = optionsOf({ chartType: 'scatter' }, { series }).series[0]
  expect([cloud.large, cloud.itemStyle.color({ dataIndex: 1 })]).toEqual([false, '#ff0000'])
})

// Nothing in the config says which bar is negative. The sign of the cell decides, so an edited
// table gets the right colours without a change of the config.
it('tells bars below zero apart by what their cells hold now', () => {
  const series = [{ color: '#00ff00', negativeColor: '#ff0000' }]
  const data = [
    ['', 'a', 'b'],
    ['s', 1, -1],
  ]
  const [{ itemStyle }] = optionsOf({ chartType: 'bar' }, { series }, data).series
  expect([0, 1].map(dataIndex => itemStyle.color({ dataIndex }))).toEqual(['#00ff00', '#ff0000'])
})

it('writes as many numbers below lying bars as have room, at equal distances from zero', () => {
  // The range of 1,000,000 in ten steps puts numbers at every 100,000, but the first of them is
  // not zero.
  const scaling = { min: -100_000, max: 900_000 }
  const { xAxis } = optionsOf(
    { chartType: 'bar', barDir: 'bar' },
    {
      series: [{}, {}],
      yAxis: { scaling, tickNumber: 10, label: { textStyle: { fontSize: 12 } } },
    },
  )
  // Runs from -100,000 to 900,000, as the ticks of the axis do.
  const steps = Array.from({ length: 11 }, (_, at) => (at - 1) * 100_000)
  // Every second number is written, counted from zero. Counted from the minimum, -100,000 and
  // 100,000 would be written and 0 left out. The formatter gives an empty text for those it drops,
  // while the text "0" passes the filter.
  expect(steps.map(xAxis[0].axisLabel.formatter).filter(Boolean)).toEqual([
    ...['0', '200000', '400000', '600000', '800000'],
  ])
})

// Six steps of 1 reach from 0 to 6. The larger steps expected here, 2, 3 and 6, all divide 6, so
// the last number still stands at the end of the axis.
it('takes larger steps where a small chart has no room for all numbers beside it', () => {
  const stepOf = (height: number, names: string[], own: object = {}) => {
    // Numbers of 24 px need much height each, so that a chart of 145 px soon has too little for
    // seven of them.
    const label = { textStyle: { fontSize: 24 } }
    const yAxis = { label, scaling: { min: 0, max: 6 }, tickNumber: 6, ...own }
    const xAxis = { label: { textStyle: { fontSize: 13 } } }
    const config = { isImported: true, chartType: 'bar', plotArea: { xAxis, yAxis } }
    const data: DataTable = [
      ['', ...names],
      ['s', ...names.map(() => 5)],
    ]
    const options: Deep = ChartNodeModel.fromAttrs({ config, data }).getChartOptions(200, height)
    // An undefined interval means that the steps need no change.
    const { interval, max } = options.yAxis[0]
    return [interval, max]
  }
  // Four such names have no room side by side in 200 px. Leaning, they take height from the plot
  // area, which leaves fewer numbers than the short names below do at the same 145 px.
  const leaning = ['Category 1', 'Category 2', 'Category 3', 'Category 4']
  expect(stepOf(145, leaning)).toEqual([3, 6])
  expect(stepOf(100, leaning)).toEqual([6, 6])
  expect(stepOf(145, ['a', 'b', 'c'])).toEqual([2, 6])
  expect(stepOf(400, leaning)).toEqual([undefined, 6])
  // A step that the file sets itself is kept, even where the numbers are crowded.
  expect(stepOf(145, leaning, { step: 1 })).toEqual([1, 6])
  // The range of 1.8 in six steps gives 0.3, which has no exact binary form. The end of the axis
  // must still be exactly 1.2, not a sum of rounded steps.
  const broken = { scaling: { min: -0.6, max: 1.2 }, tickNumber: 6 }
  expect(stepOf(145, leaning, broken)[1]).toBe(1.2)
})

it('cuts names that would leave a chart no room', () => {
  // Thirty times 34 characters make a name of about a thousand, far more than any side of the
  // chart can hold.
  const long = 'a river that nobody has ever seen '.repeat(30)
  const names = [['', long, 'b'], ...table.slice(1)] as DataTable
  // Counts 10 px for each line, the font size of the labels, and leaves out the space between
  // lines.
  const heightOf = (text: string) => text.split('\n').length * 10
  const label = { textStyle: { fontSize: 10 } }
  const plot = { series: [{}, {}], xAxis: { label } }
  const below = optionsOf({ chartType: 'bar' }, plot, names).xAxis.axisLabel.formatter(long)
  const beside = optionsOf({ chartType: 'bar', barDir: 'bar' }, plot, names)
  const slices = optionsOf({ chartType: 'pie', legend: { position: 'r' } }, plot, names)
  for (const text of [below, beside.yAxis.axisLabel.formatter(long)]) {
    // A name may take at most half of the chart's 400 px.
    expect(heightOf(text)).toBeLessThanOrEqual(200)
    // The cut name keeps its beginning and ends with an ellipsis. The flag s lets the dot match
    // the line breaks too.
    expect(text).toMatch(/^a river.*…$/s)
  }
  // Even with one name this long, the legend still lists both slices.
  expect(slices.legend.data).toHaveLength(2)
})

it('keeps a title where its axis is', () => {
  // Crossing at "max" puts the value axis on the right, and the 26 px for its title must move
  // there with it, leaving 0 on the left.
  const yAxis = { title: { text: 'Money', textStyle: { fontSize: 10 } }, crosses: 'max' }
  const { grid } = optionsOf({ chartType: 'bar' }, { series: [{}, {}], yAxis })
  expect(grid).toMatchObject({ left: 0, right: 26 })
})

it('writes single labels in a look of their own', () => {
  const series = [
    { label: { ownStyles: [null, { bold: true, color: '#C00000' }], texts: ['a', 'b'] } },
  ]
  const { label } = optionsOf({ chartType: 'bar' }, { series }, table).series[0]
  // The first label has null for its own style and stays plain text. The second is written in the
  // library's form for styled pieces of text, {name|text}.
  const [first, second] = [0, 1].map(dataIndex => label.formatter({ dataIndex, value: 1 }))
  expect(first).toBe('a')
  // The name of the style is generated, so it is read from the text and then looked up in rich,
  // where the library will look for it too.
  const name = /^\{(\w+)\|b\}$/.exec(second)![1]!
  expect(label.rich[name]).toMatchObject({ fontWeight: 'bold', color: '#C00000' })
})

// The whole label option is left out for the long text, not just shortened, so the check asks
// whether the key exists.
it('draws no labels that are too long to be read', () => {
  const hasLabels = (length: number) => {
    const label = { texts: ['x'.repeat(length), ''] }
    return 'label' in optionsOf({ chartType: 'bar' }, { series: [{ label }, {}] }).series[0]
  }
  expect([100, 100_000].map(hasLabels)).toEqual([true, false])
})

it('writes no name beside a gap in a stack', () => {
  const series = [{ label: { texts: ['May', 'June'] } }]
  const data = [
    ['', 'a', 'b'],
    ['s', null, 3],
  ]
  const { label } = optionsOf({ chartType: 'bar', grouping: 'stacked' }, { series }, data).series[0]
  // The formatter learns about the gap from the index alone, as no value is passed. Without the
  // empty text, "May" would stand where no bar is.
  expect([0, 1].map(dataIndex => label.formatter({ dataIndex }))).toEqual(['', 'June'])
})

it('keeps the leftmost of leaning names inside the chart', () => {
  const long = 'a name that leans'
  // A name leaning by 45 degrees ends at its category and reaches left and down from there. With
  // reachesEnds the first category lies at the very edge of the plot area, so the name sticks out
  // furthest.
  const xAxis = { label: { rotate: 45, textStyle: { fontSize: 10 } } }
  const leftOf = (more: object, names: string[], yAxis = {}) => {
    const data: DataTable = [
      ['', ...names],
      ['s', 1, 3],
    ]
    return optionsOf(
      { chartType: 'line' },
      { series: [{}], yAxis, xAxis: { ...xAxis, reachesEnds: true, ...more } },
      data,
    ).grid.left
  }
  const usual = leftOf({}, [long, 'b'])
  expect(usual).toBeGreaterThan(10)
  // With maxMin the categories run from right to left, so the long name is last in the table and
  // still the leftmost. It needs the same room.
  expect(leftOf({ scaling: { orientation: 'maxMin' } }, ['b', long])).toBeCloseTo(usual)
  // The numbers on the right leave it no room.
  expect(leftOf({}, [long, 'b'], { crosses: 'max' })).toBeGreaterThan(usual + 10)
})

it('leaves the words of labels room beside a pie, and cuts names that would cover it', () => {
  const label = { showCat: true, showVal: true, textStyle: { fontSize: 10 } }
  // Builds a pie of two slices whose first name varies; the second row of the shared table gives
  // the values 1 and 3.
  const pieOf = (name: string) =>
    optionsOf({ chartType: 'pie' }, { series: [{ label }] }, [['', name, 'b'], table[1]!]).series[0]
  // One letter takes little room, so the pie keeps more than 160 of the 200 px that would fit. The
  // single long word below cannot be broken, so the pie shrinks under 110.
  expect(pieOf('a').radius[1]).toBeGreaterThan(160)
  const { radius, label: shown } = pieOf('Donaudampfschifffahrt')
  expect(radius[1]).toBeLessThan(110)
  const long = { name: `000${'word '.repeat(100)}`, value: 3, dataIndex: 0 }
  // Only the name is cut, after twelve words, while the value 3 behind it stays whole. The 000 in
  // front of the name is not written.
  expect(shown.formatter(long)).toBe(`${'word '.repeat(12).trim()}… 3`)
})

it('breaks labels beside a pie between words, and leads them past its slices', () => {
  const label = { showCat: true, textStyle: { fontSize: 10 } }
  const long = 'Latin America and the Caribbean with all of their islands'
  const data: DataTable = [
    ['', long, 'b'],
    ['s', 1, 99],
  ]
  const [above, below] = optionsOf({ chartType: 'pie' }, { series: [{ label }] }, data).series[0]
    .data
  // Each slice has its own formatter, which already knows its text and so takes no arguments.
  const lines: string[] = above.label.formatter().split('\n')
  expect(lines.length).toBeGreaterThan(1)
  // Joining the lines with spaces gives the name back, so breaks replace spaces and no word is
  // parted or lost.
  expect(lines.join(' ')).toBe(long)
  // length2 is the second piece of the line from slice to label. For the slice of 1 % it must be
  // long enough to pass its large neighbour, which itself gets along with 6 px.
  expect(above.labelLine.length2).toBeGreaterThan(15)
  expect(below.labelLine.length2).toBe(6)
})

it('draws a line from a label to its slice only where that is not right beside it', () => {
  const label = { showPercent: true, textStyle: { fontSize: 10 } }
  // The sizes in each call add up to 100, so they are also the percentages written. The result
  // tells for each slice whether its line is shown.
  const linesOf = (...sizes: number[]) => {
    const data: DataTable = [
      ['', ...sizes.map(String)],
      ['s', ...sizes],
    ]
    const [pie] = optionsOf({ chartType: 'pie' }, { series: [{ label }] }, data).series
    return pie.data.map(({ labelLine }: { labelLine: { show: boolean } }) => labelLine.show)
  }
  expect(linesOf(30, 30, 40)).toEqual([false, false, false])
  // The labels of the two slices of 1 % would cover each other right beside the pie. Both move
  // away and need a line; the larger slices need none.
  expect(linesOf(25, 1, 1, 23, 50)).toEqual([false, true, true, false, false])
})

/** Of a chart whose plot area finds its place by itself. */
function placedIn(chart: object, plotArea: object = {}, data = table): Deep {
  // The legend is hidden and letters have 10 px unless a test says otherwise, so each margin shows
  // the effect of what that test adds. No layout is set here.
  const config = {
    isImported: true,
    legend: { hidden: true },
    textStyle: { fontSize: 10 },
    ...chart,
    plotArea,
  }
  return ChartNodeModel.fromAttrs({ config, data }).getChartOptions(600, 400)
}

/**
 * The order is top, right, bottom, left in all expectations below. Rounding hides fractions from
 * measured text.
 */
const marginsOf = ({ grid: { top, right, bottom, left } }: Deep) =>
  [top, right, bottom, left].map(Math.round)

it('lets the plot area reach to the edges, the title and the legend', () => {
  // Without title and legend, 10 px remain on each side; further margins are this plus what stands
  // there.
  expect(marginsOf(placedIn({}))).toEqual([10, 10, 10, 10])
  const title = (text: string) => ({ title: { text, textStyle: { fontSize: 20 } } })
  const [top] = marginsOf(placedIn(title('Sales')))
  expect(top).toBe(56)
  // A second line in letters of 20 px adds 24 px at the top and nothing elsewhere.
  expect(marginsOf(placedIn(title('Sales\nof the year')))).toEqual([top! + 24, 10, 10, 10])
  // A legend above or below takes 32 px on its own side, 42 with the usual 10.
  expect(marginsOf(placedIn({ legend: { position: 'b' } }))).toEqual([10, 10, 42, 10])
  expect(marginsOf(placedIn({ legend: { position: 't' } }))).toEqual([42, 10, 10, 10])
  const beside = (name: string) =>
    marginsOf(
      placedIn({ legend: { position: 'r' } }, {}, [
        ['', 'a'],
        [name, 1],
      ]),
    )[1]!
  expect(beside('a')).toBeLessThan(50)
  expect(beside('a name of some length')).toBeGreaterThan(beside('a') + 50)
  // Twenty repetitions are over 400 characters, yet the legend may not push the plot area past 230
  // of 600 px.
  expect(beside('a name of some length '.repeat(20))).toBeLessThan(230)
  // A legend that lies over the plot area takes no room from it.
  expect(marginsOf(placedIn({ legend: { position: 'r', isOver: true } }))).toEqual([10, 10, 10, 10])
})

it('gives the legend of a narrow chart more room where its words would be parted', () => {
  const linesOf = (name: string) => {
    const config = { isImported: true, chartType: 'line', legend: { position: 'r' } }
    const data: DataTable = [
      ['', 'a'],
      [name, 1],
    ]
    const { legend }: Deep = ChartNodeModel.fromAttrs({ config, data }).getChartOptions(210, 200)
    return legend.formatter(name).split('\n').length
  }
  // The hyphen does not part the first name, so the legend grows until it fits into one line. The
  // second may break at its space, and takes two lines instead of more width.
  expect([linesOf('Wide-Values'), linesOf('Wide Values')]).toEqual([1, 2])
})

it('names as many of a hundred series as have room beside the plot area', () => {
  const rows = Array.from({ length: 100 }, (_, at) => [`Series ${at}`, 1])
  const { legend } = placedIn({ legend: { position: 'r' } }, {}, [['', 'a'], ...rows])
  // Some of the hundred are left out, but not so many that the legend is of no use. The list
  // starts with the first series.
  expect(legend.data.length).toBeGreaterThan(10)
  expect(legend.data.length).toBeLessThan(40)
  expect(legend.formatter(legend.data[0].name)).toBe('Series 0')
})

it('takes the place that the file gives to the plot area, but none under a title', () => {
  // Shares of 600 by 400 px: left 150, top 20, width 300 and height 300. That leaves 600 - 450 =
  // 150 on the right and 400 - 320 = 80 below.
  const place = { left: 0.25, top: 0.05, width: 0.5, height: 0.75 }
  expect(marginsOf(placedIn({}, { place }))).toEqual([20, 150, 80, 150])
  const title = { text: 'Sales', textStyle: { fontSize: 20 } }
  // The title needs 56 px, more than the 20 from the file, so only the top gives way.
  expect(marginsOf(placedIn({ title }, { place }))).toEqual([56, 150, 80, 150])
  // An inner place means the axes without their labels, so it counts as it is: the top stays at 20
  // in spite of the title, and containLabel is off.
  const inner = placedIn({ title }, { place: { ...place, isInner: true } })
  expect(inner.grid).toMatchObject({ containLabel: false, top: 20 })
  // A place with something other than a number is ignored as a whole, and the usual margins apply.
  expect(marginsOf(placedIn({}, { place: { left: 'x' } }))).toEqual([10, 10, 10, 10])
})

it('sets a title to where the file has it, inside the chart', () => {
  const titleAt = (place: object) => placedIn({ title: { text: 'Sales', ...place } }).title
  expect(titleAt({})).toMatchObject({ left: 'center', top: 16 })
  // The top is 0.25 × 400 = 100. The file gives the left edge of the text, 0.1 × 600 = 60, but a
  // centred title needs its middle, so half of the text's width is added.
  const { left, ...moved } = titleAt({ left: 0.1, top: 0.25 })
  expect(moved).toMatchObject({ top: 100, textAlign: 'center' })
  // The middle of its text
  expect(left).toBeGreaterThan(65)
  expect(left).toBeLessThan(100)
  // At 1 the title would begin at the right edge of the chart, 600 px, and be invisible, so it is
  // moved back inside.
  expect(titleAt({ left: 1 }).left).toBeLessThan(590)
})

// A number stands centred below its tick, so half of the last one reaches past the end of the
// axis.
it('leaves the last number below lying bars room beyond them', () => {
  const rightOf = (max: number) =>
    marginsOf(placedIn({ barDir: 'bar' }, { yAxis: { scaling: { max } } }))[1]!
  // Half of five digits more, of some 5 px each
  expect(rightOf(4_000_000) - rightOf(20)).toBeGreaterThan(8)
})

it('leaves the first number below lying bars room before them, where their names stand behind', () => {
  const leftOf = (min: number, labelPlace: string) => {
    // With a maximum of 0 the categories cross at the right end. With "high" their names stand
    // there too, and nothing on the left makes room for half of the first number.
    const axes = { xAxis: { crosses: 0, labelPlace }, yAxis: { scaling: { min, max: 0 } } }
    return marginsOf(placedIn({ barDir: 'bar' }, axes))[3]!
  }
  expect(leftOf(-4_000_000, 'high') - leftOf(-20, 'high')).toBeGreaterThan(8)
  // With "low" the names stand on the left, and their room already covers what the first number
  // needs.
  expect(leftOf(-4_000_000, 'low')).toBe(leftOf(-20, 'low'))
})

it('leaves the label of a lying bar room beyond its end', () => {
  const rightOf = (max: number, hidden: boolean) => {
    // The numbers of the axis are hidden, so only the label of the bar can change the right
    // margin.
    const yAxis = { scaling: { min: 0, max }, label: { hidden: true } }
    const label = { hidden, texts: ['', 'three of them'] }
    return marginsOf(placedIn({ barDir: 'bar' }, { series: [{ label }], yAxis }))[1]!
  }
  // The bar of 3 reaches to the end, or to half of the plot area.
  expect(rightOf(3, false) - rightOf(3, true)).toBeGreaterThan(40)
  // The bar of 3 ends at half of an axis up to 6, and its label has room inside the plot area.
  expect(rightOf(6, false)).toBe(rightOf(6, true))
})

it('writes the values below the plot area instead of the names, and leaves them room', () => {
  const series = [{ tableNumbers: { format: '0.0' } }, {}]
  const plain = placedIn({}, { series })
  // Both charts have the same series, so the difference in their bottom margins is the room that
  // the table of values takes.
  const { grid, xAxis, ...options } = placedIn({}, { series, valueTable: { hasKeys: true } })
  expect(xAxis.axisLabel.show).toBe(false)
  expect(grid.bottom).toBeGreaterThan(plain.grid.bottom + 40)
  // The table is drawn by an additional custom series, appended after those of the data.
  const below = options.series.at(-1)
  // This is the rectangle of the plot area that the library would pass on. With two categories
  // each column is 100 px wide.
  const coordSys = { x: 50, y: 10, width: 200, height: 100 }
  const { children } = below.renderItem({ coordSys })
  const texts = children.filter(({ type }: Deep) => type === 'text')
  // The texts come row by row: the categories, then each series with its name first. Only the
  // first series has a number format, so the second writes its values as they are.
  expect(texts.map(({ style }: Deep) => style.text)).toEqual([
    ...['a', 'b'],
    ...['s', '1.0', '3.0'],
    ...['t', '2', '2'],
  ])
  // The names stand in the middle of their columns: 50 + 50 = 100 and 50 + 150 = 200.
  expect(texts.map(({ style }: Deep) => style.x).slice(0, 2)).toEqual([100, 200])
  // None has a column below itself.
  const lying = placedIn({ barDir: 'bar' }, { series, valueTable: {} })
  // Only the two bar series are left, so no table was added.
  expect(lying.series).toHaveLength(2)
})

it('has names upright above a table of values where a word is wider than its column', () => {
  const turnsIn = (name: string, width: number) => {
    const data = [
      ['', name, 'May'],
      ['s', 1, 2],
    ]
    const { series } = placedIn({}, { valueTable: { hasOutline: true } }, data)
    const coordSys = { x: 50, y: 10, width, height: 100 }
    const { children } = series.at(-1).renderItem({ coordSys })
    // Names are found by their whole text, so one that is cut or broken drops out. That is why the
    // last case below gives one rotation instead of two.
    const names = children.filter(({ style }: Deep) => [name, 'May'].includes(style.text))
    return names.map(({ rotation = 0 }: Deep) => rotation)
  }
  expect(turnsIn('September', 200)).toEqual([0, 0])
  // Columns of 40 px are too narrow for "September". Both names turn, although "May" alone would
  // fit, so the row looks the same throughout.
  expect(turnsIn('September', 80)).toEqual([Math.PI / 2, Math.PI / 2])
  // It would take the room of the columns.
  expect(turnsIn('September'.repeat(9), 80)).toEqual([0])
})

it('leaves the plot area room above a long table of values, and shows none that nobody can read', () => {
  const tableOf = (rows: number, columns: number) => {
    const data = Array.from({ length: rows + 1 }, () => new Array<number>(columns + 1).fill(1))
    const { grid, xAxis } = placedIn({}, { valueTable: { hasKeys: true } }, data)
    // The table replaces the names on the axis, so hidden names show that there is one.
    return { isShown: !xAxis.axisLabel.show, bottom: grid.bottom }
  }
  const long = tableOf(25, 3)
  expect(long.isShown).toBe(true)
  // Of the 400 px at least 100 stay above the table's edge, however much 25 rows would ask for.
  expect(long.bottom).toBeLessThan(300)
  expect(tableOf(200, 1).isShown).toBe(false)
  expect(tableOf(1, 300).isShown).toBe(false)
})

it('draws a curve between and beyond the categories', () => {
  // Categories count from 0, so -0.5 lies half a category before the first of the two and 1.5 half
  // a category after the last.
  const curve = [
    [-0.5, 1],
    [1.5, 3],
  ]
  const series = [{}, { curve }]
  const { xAxis, series: drawn } = placedIn({ chartType: 'line' }, { series })
  expect(drawn[1]).toMatchObject({ data: curve, xAxisIndex: 1 })
  // A category axis cannot take places in between, so the curve has a hidden value axis of its
  // own. Its range from -0.5 to 1.5 matches the edges of the two categories, which keeps the curve
  // in line with them.
  expect(xAxis[1]).toMatchObject({ type: 'value', show: false, min: -0.5, max: 1.5 })
  const lying = placedIn(
    { chartType: 'hybrid', barDir: 'bar' },
    { series: [{ type: 'bar' }, { curve }] },
  )
  // With lying bars the categories run upwards, so each pair is swapped and the additional axis is
  // a yAxis.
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
  const { series } = placedIn({ chartType: 'line' }, { series: [{ linePieces }] })
  const [line, other, piece] = series
  // The line itself gets a width of 0, because its pieces draw it. The other series has no pieces
  // and keeps its width.
  expect([line.lineStyle.width, other.lineStyle.width > 0]).toEqual([0, true])
  // Two points make one segment, so the only piece has the same data as the line. Being silent, it
  // does not react to the pointer.
  expect(piece).toMatchObject({ data: line.data, lineStyle: { color: '#ff0000' }, silent: true })
  expect(series).toHaveLength(3)
})

it('marks and labels points that stand between the categories', () => {
  const curve = [[0.5, 7]]
  const label = { numbers: { format: '0.0' } }
  const spans = [{ ranges: [[0.5, 2, 7]], isFree: true }]
  const series = [{ type: 'bar' }, { type: 'scatter', curve, label }]
  const { series: drawn } = placedIn({ chartType: 'hybrid' }, { series, spans })
  expect(drawn[1]).toMatchObject({ data: curve, symbol: 'circle', xAxisIndex: 1 })
  // The value is a pair of place and height, and the label must write the height, 7, in its
  // format.
  expect(drawn[1].label.formatter({ value: curve[0], dataIndex: 0 })).toBe('7.0')
  expect(drawn[2]).toMatchObject({ data: [[0.5, 2, 7, 0]], xAxisIndex: 1 })
})

it('writes the formula of a curve where its category is', () => {
  // Nine points a quarter apart run from -0.5 to 1.5, so several lie around each category.
  const curve = Array.from({ length: 9 }, (_, at) => [-0.5 + at / 4, at])
  // The text is second in the list and so belongs to category 1.
  const series = [{}, { curve, label: { texts: ['', 'y = 2x'] } }]
  const [, { data, label }] = placedIn({ chartType: 'line' }, { series }).series
  const written = data.map((value: Deep, dataIndex: number) =>
    label.formatter({ value, dataIndex }),
  )
  // At 1, counted from 0
  expect(written.indexOf('y = 2x')).toBe(6)
  // Written by point index instead of by place, it would stand at -0.25, the second point.
  expect(written.filter(Boolean)).toHaveLength(1)
})

it('underlines texts, and lets colours surround a point', () => {
  const label = { textStyle: { underline: true } }
  const focus = { x: 1, y: 1 }
  const stops = [
    { at: 0, color: '#ffffff' },
    { at: 1, color: '#000000' },
  ]
  const backgroundGradient = { deg: 0, stops, focus }
  const gradient = { deg: 0, stops, focus: { x: 0.5, y: 0.5 } }
  const options = placedIn({ backgroundGradient }, { xAxis: { label }, series: [{ gradient }] })
  // The underline is made from a gradient behind the text, whose last stop gives the line its
  // colour.
  expect(options.xAxis.axisLabel.backgroundColor.colorStops.at(-1).color).toBe('#000000')
  expect(options.backgroundColor).toMatchObject({ type: 'radial', x: 1, y: 1 })
  // In a narrow bar they run from its middle to both ends.
  const offsets = options.color[0].colorStops.map(({ offset }: Deep) => offset)
  expect(offsets).toEqual([0, 0.5, 0.5, 1])
})

it('writes dates at equal distances from the first, where there is no room for all that are asked for', () => {
  const dates = Array.from({ length: 60 }, (_, at) => `May ${at}`)
  const named = dates.map((_, at) => at)
  const data = [
    ['', ...dates],
    ['s', ...named],
  ]
  // The interval is a function that tells whether the label at an index is written. It can serve
  // as a filter here because each value equals its index.
  const { interval } = placedIn({ chartType: 'line' }, { xAxis: { named } }, data).xAxis.axisLabel
  const [first, second, third] = named.filter(interval)
  expect(first).toBe(0)
  expect(second).toBeGreaterThan(1)
  // The distance from first to second must repeat. Labels dropped one by one for lack of room
  // would leave uneven gaps.
  expect(third).toBe(2 * second!)
})

it('writes all dates that a file asks for, leaning where they have no room side by side', () => {
  const dates = Array.from({ length: 85 }, (_, at) => `${at}/01/2026`)
  const data = [
    ['', ...dates],
    ['s', ...dates.map((_, at) => at)],
  ]
  const labelOf = (step: number) =>
    optionsOf({ chartType: 'line' }, { xAxis: { step } }, data).xAxis.axisLabel
  // An interval of 6 skips six labels, so every seventh is written. These 13 dates need to lean,
  // and hideOverlap is off so that the library leaves none of them out.
  expect(labelOf(7)).toMatchObject({ interval: 6, rotate: 45, hideOverlap: false })
  // Every 42nd of 85 gives three dates, at 0, 42 and 84, which fit level.
  expect(labelOf(42)).toMatchObject({ interval: 41, rotate: 0 })
})

it('keeps the places of empty categories, except in a pie', () => {
  const data = [
    ['', 'a', null, 'c'],
    ['s', 1, null, 3],
  ]
  // The empty name keeps its place, so the bar of "c" stays third. A pie has no places to keep and
  // drops the slice.
  expect(optionsOf({ chartType: 'bar' }, {}, data).xAxis.data).toEqual(['a', '', 'c'])
  expect(optionsOf({ chartType: 'pie' }, {}, data).series[0].data).toHaveLength(2)
})

it('writes labels on their own ground, and those at the edge of a pie inside also narrow slices', () => {
  const slicesOf = (position: string) => {
    const label = { showCat: true, position, backgroundColor: '#FFFFFF' }
    const data = [
      ['', 'Long name', 'b'],
      ['s', 1, 99],
    ]
    return optionsOf({ chartType: 'pie' }, { series: [{ label }] }, data).series[0]
  }
  expect(slicesOf('inEnd').label).toMatchObject({ backgroundColor: '#FFFFFF', padding: 3 })
  // The slice has only 1 %, too narrow for its name, but the file asks for a place inside. With
  // "bestFit" no position is forced on it.
  expect(slicesOf('inEnd').data[0].label.position).toBe('inside')
  expect(slicesOf('bestFit').data[0].label.position).toBeUndefined()
})

it('keeps the words of names beside lying bars whole, closer to the axis where there is little room', () => {
  const data = [
    ['', 'Home Appliances', 'Build'],
    ['s', 1, 2],
  ]
  const textStyle = { fontSize: 12, fontFamily: 'Arial' }
  const labelOf = (left: number) => {
    const place = { left, top: 0, width: 0.5, height: 1, isInner: true }
    // An undefined layout switches off the one that optionsOf sets, so the given place counts.
    const plotArea = { layout: undefined, place, xAxis: { label: { textStyle } } }
    return optionsOf({ chartType: 'bar', barDir: 'bar' }, plotArea, data).yAxis.axisLabel
  }
  // At 0.4 the names have 160 px and need no breaks. At 0.17 they have 68 px, so the words go into
  // two lines and the margin to the axis shrinks.
  expect(labelOf(0.4).formatter).toBeUndefined()
  const narrow = labelOf(0.17)
  expect(narrow.formatter('Home Appliances').split('\n')).toEqual(['Home ', 'Appliances'])
  expect(narrow.margin).toBeLessThan(labelOf(0.4).margin)
})

it('draws a pie as large as the file has it, and labels one of a single slice below it', () => {
  const label = { showCat: true }
  const pieOf = (data: DataTable) => {
    const place = { left: 0.2, top: 0.2, width: 0.6, height: 0.6, isInner: true }
    const plotArea = { layout: undefined, place, series: [{ label }] }
    return optionsOf({ chartType: 'pie' }, plotArea, data).series[0]
  }
  const long = ['', 'Extraordinarily long', 'Names']
  // The place is 0.6 × 400 = 240 px wide, so the radius is 120, and long names do not make it
  // smaller.
  expect(pieOf([long, ['s', 1, 3]]).radius[1]).toBeCloseTo(120)
  // The second value is 0, so one slice fills the circle. Its label starts from the middle and is
  // moved down by the offset, without a line.
  const { label: below, labelLine } = pieOf([long, ['s', 1, 0]]).data[0]
  expect(below).toMatchObject({ position: 'inside', offset: [0, expect.any(Number)] })
  expect(below.offset[1]).toBeGreaterThan(60)
  expect(labelLine.show).toBe(false)
})

it('frames single slices and marks single points in their own way', () => {
  const sliceBorders = [null, { borderColor: '#FF0000', borderWidth: 3 }]
  const [pie] = optionsOf({ chartType: 'pie' }, { series: [{ sliceBorders }] }).series
  // A null leaves the slice without a style of its own, so that of the series applies.
  expect(pie.data.map(({ itemStyle }: Deep) => itemStyle)).toEqual([undefined, sliceBorders[1]])

  const pointMarkers = [null, { symbol: 'diamond', size: 9 }]
  const marker = { symbol: 'square', size: 4 }
  const [line] = optionsOf({ chartType: 'line' }, { series: [{ marker, pointMarkers }] }).series
  // The library calls both functions with a value and the details of the point. Only the index
  // matters here.
  const marks = [0, 1].map(dataIndex => [
    line.symbol(0, { dataIndex }),
    line.symbolSize(0, { dataIndex }),
  ])
  expect(marks).toEqual([
    ['rect', 4],
    ['diamond', 9],
  ])
})

it('lists the bars of a single series in the legend, where they have colours of their own', () => {
  const pointColors = ['#FF0000', '#00FF00']
  const legend = { position: 'r', listsBars: true }
  // Keeps one series; with two, the legend would list series rather than bars.
  const data = table.slice(0, 2)
  const options = optionsOf({ chartType: 'bar', legend }, { series: [{ pointColors }] }, data)
  const names = options.legend.data.map(({ name }: Deep) => name)
  // The names in the legend are keys, which the formatter turns back into the categories.
  expect(names.map(options.legend.formatter)).toEqual(['a', 'b'])
  // The library takes the colours from what has these names.
  const { data: named, radius } = options.series.at(-1)
  // A radius of 0 keeps this additional series invisible.
  expect(radius).toBe(0)
  expect(named.map(({ name, itemStyle }: Deep) => [name, itemStyle.color])).toEqual([
    [names[0], '#FF0000'],
    [names[1], '#00FF00'],
  ])
})

it('counts logarithmic axes in powers of their own base', () => {
  const axisOf = (logBase: number) =>
    optionsOf({ chartType: 'line' }, { yAxis: { scaling: { logBase } } }).yAxis[0]
  expect(axisOf(2)).toMatchObject({ type: 'log', logBase: 2 })
  // There are no powers of base 0 to count in, so the option is left out and the library's own
  // base applies.
  expect(axisOf(0)).not.toHaveProperty('logBase')
})

it('moves labels back into the chart where the file has placed the axes too close to its edge', () => {
  const label = { position: 'r', texts: ['first', 'a long last label'] }
  const dataOf = (width: number) => {
    const place = { left: 0.1, top: 0.1, width, height: 0.8, isInner: true }
    const xAxis = { reachesEnds: true }
    const plotArea = { layout: undefined, place, xAxis, series: [{ label }] }
    return optionsOf({ chartType: 'line' }, plotArea).series[0].data
  }
  // The plot area ends at half of the chart, and the label on the right has 200 px. Both points
  // stay plain numbers.
  expect(dataOf(0.4)).toEqual([1, 3])
  // Here it ends at 0.98 × 400 = 392 px, which leaves 8 px for the last label. That point becomes
  // an object with a negative offset, which moves the label left.
  const [first, last] = dataOf(0.88)
  expect(first).toBe(1)
  expect(last).toMatchObject({ value: 3, label: { offset: [expect.any(Number), 0] } })
  expect(last.label.offset[0]).toBeLessThan(0)
})

it('draws the axes of a radar chart as large as the file has them, with the names around', () => {
  const place = { left: 0.25, top: 0.25, width: 0.5, height: 0.5, isInner: true }
  const plotArea = { layout: undefined, place }
  const { radar } = optionsOf({ chartType: 'line', isRound: true }, plotArea)
  // The place is a square of 200 px that starts at 100, so its middle is at 200 and the radius
  // 100. The names lie outside of it.
  expect(radar).toMatchObject({ center: [200, 200], radius: 100 })
})

it('keeps the icons of slices visible within thick borders', () => {
  const styleOf = (borderWidth: number) =>
    optionsOf({ chartType: 'pie' }, { series: [{ borderWidth }] }).legend.itemStyle
  // A border of 3 px would fill most of a small icon, so it is limited to 1. A thin one is taken
  // over from the slice.
  expect([styleOf(3), styleOf(1)]).toEqual([{ borderWidth: 1 }, { borderWidth: 'inherit' }])
})

it('has lines fall to 0 over missing values where the chart says so', () => {
  const gaps: DataTable = [
    ['', 'a', 'b', 'c'],
    ['s', 5, null, 7],
  ]
  const valuesOf = (blankAs: string) =>
    optionsOf({ chartType: 'line' }, { blankAs }, gaps).series[0].data
  // Only the blank cell changes; the values around it stay the same in both cases.
  expect(valuesOf('zero')).toEqual([5, 0, 7])
  expect(valuesOf('gap')).toEqual([5, null, 7])
})
