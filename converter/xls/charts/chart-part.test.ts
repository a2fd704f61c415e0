/*
 * Each test builds the bytes of a chart from nested records, lets `makeChartPart` read them from
 * offset 0 and looks up an element of the XML that comes out. The workbook is empty, so what a
 * chart shows comes from its own records or from defaults. Missing records are part of the tests:
 * a group without a record of its kind becomes a bar chart, and an absent axis is still written,
 * but as a deleted one. Payloads are mostly zeros with a few fields set, so the number of zeros
 * before a field is its offset and must stay exact.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { childElement, childrenNamed, descendant, ownText } from '../../xml/xml-element.ts'
import { readGlobals } from '../read-globals.ts'
import { RecordType } from '../records.ts'
import { end, latin, makeWorkbook, record, start, u16, u32 } from '../testing/build-xls.ts'
import { makeChartPart } from './chart-part.ts'
import { ChartRecordType } from './chart-records.ts'

const block = (type: number, ...children: readonly number[][]) => blockOf(type, [], ...children)

/**
 * Children belong to the record right before `begin`, so the four pieces must keep this order.
 * Each child is a complete run of bytes already, and `flat` joins them without changing their
 * order.
 */
const blockOf = (type: number, data: readonly number[], ...children: readonly number[][]) => [
  ...record(type, ...data),
  ...record(ChartRecordType.begin),
  ...children.flat(),
  ...record(ChartRecordType.end),
]

/**
 * Values of the last field of an area or a line: bit 1 leaves the look to the program, 0 takes the
 * stored colour.
 */
const [byItself, own] = [1, 0]
const solid = 1

// Both rows store the same colour 123456. Only the choice differs, so the second proves that a
// stored colour is ignored when the program chooses.
it.each([
  ['that the file gives', own, '123456'],
  ['that the program chose', byItself, 'c0c0c0'],
])('stands the series on the ground %s', (_, choice, color) => {
  // Four bytes of the first colour in the order red, green, blue and an unused one, four of the
  // second colour, then the pattern and the choice.
  const area = record(
    ChartRecordType.area,
    ...[0x12, 0x34, 0x56, 0, ...u32(0), ...u16(solid), ...u16(choice)],
  )
  // The frame stands directly among the children of the axes, which makes it the ground of the
  // plot area; hence the path through `c:plotArea` below.
  const frame = block(ChartRecordType.frame, area)
  const chart = block(ChartRecordType.chart, block(ChartRecordType.axes, frame))
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const ground = descendant(space, 'c:chart', 'c:plotArea', 'c:spPr', 'a:solidFill', 'a:srgbClr')
  expect(ground?.attributes.val).toBe(color)
})

it.each([
  ['titles a chart of one series like it', 1, 0, '0'],
  ['leaves a chart of two without a title', 2, 0, '1'],
  ['leaves out a title that was removed', 1, 0x40, '1'],
])('%s', (_, count, flags, isDeleted) => {
  // The first number tells what a text belongs to: 1 is the chart itself, 2 in a later test the
  // axis of values, and 4 the labels of a series.
  const target = record(ChartRecordType.textTarget, ...u16(1), ...u16(0), ...u16(0))
  // The text has no words of its own, so a title can only come from the series. Its flags follow
  // 24 other bytes, and 0x40 among them marks it as removed.
  const title = [
    ...record(ChartRecordType.text, ...new Array<number>(24).fill(0), ...u16(flags)),
    ...record(ChartRecordType.begin),
    ...target,
    ...record(ChartRecordType.end),
  ]
  const series = Array.from({ length: count }, () => block(ChartRecordType.series))
  const chart = block(ChartRecordType.chart, ...series, title)
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  expect(descendant(space, 'c:chart', 'c:autoTitleDeleted')?.attributes.val).toBe(isDeleted)
})

// Level text needs an explicit `rot` of 0, while a turn of 90 degrees is expected to leave the
// attribute out.
it.each([
  ['level', 0, '0'],
  ['turned', 90, undefined],
])('has the title of an axis %s', (_, degrees, rot) => {
  // The turn is the field behind the first 30 bytes. The words are stored as two zero bytes, a
  // length of 1, a zero for one byte per character, and the letter.
  const title = [
    ...record(ChartRecordType.text, ...new Array<number>(30).fill(0), ...u16(degrees)),
    ...record(ChartRecordType.begin),
    ...record(ChartRecordType.textTarget, ...u16(2), ...u16(0), ...u16(0)),
    ...record(ChartRecordType.seriesText, 0, 0, 1, 0, ...latin('m')),
    ...record(ChartRecordType.end),
  ]
  // 16 unused bytes, then flags and number, both 0. No axis record stands beside the group, so the
  // title has to appear on an axis that is itself written as deleted.
  const group = record(ChartRecordType.group, ...new Array<number>(20).fill(0))
  const chart = block(ChartRecordType.chart, block(ChartRecordType.axes, group, title))
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const axis = descendant(space, 'c:chart', 'c:plotArea', 'c:valAx', 'c:title', 'c:tx', 'c:rich')
  expect(childElement(axis, 'a:bodyPr')?.attributes.rot).toBe(rot)
})

it('shows no labels of a series from which they were removed', () => {
  // These bits belong to different records: 1 shows the value in `labels`, whereas 0x40 means
  // deleted in `text`. In `labels` 0x40 is the name of the series, and in `text` the value is
  // 0x04, as the next test has it.
  const [everywhere, value, deleted] = [0xffff, 1, 0x40]
  // The point number 0xffff stands for the whole series, so this format turns on the values of all
  // its points.
  const format = blockOf(
    ChartRecordType.pointFormat,
    [...u16(everywhere), ...new Array<number>(6).fill(0)],
    record(ChartRecordType.labels, ...u16(value)),
  )
  // It aims at series 0 and again at all points. The removal must win over the format above, which
  // still asks for values.
  const removed = blockOf(
    ChartRecordType.text,
    [...new Array<number>(24).fill(0), ...u16(deleted)],
    record(ChartRecordType.textTarget, ...u16(4), ...u16(0), ...u16(everywhere)),
  )
  const group = record(ChartRecordType.group, ...new Array<number>(20).fill(0))
  const chart = block(
    ChartRecordType.chart,
    block(ChartRecordType.series, format),
    block(ChartRecordType.axes, group),
    removed,
  )
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const plot = descendant(space, 'c:chart', 'c:plotArea')
  const shown = descendant(plot, 'c:barChart', 'c:ser', 'c:dLbls', 'c:showVal')
  expect(shown?.attributes.val).toBe('0')
})

it('reads what stands at single points, and at all', () => {
  // Makes a label with words for one point of series 0. The length is a single byte, so `words`
  // must stay shorter than 256 characters.
  const label = (point: number, flags: number, words: string) => [
    ...record(ChartRecordType.text, ...new Array<number>(24).fill(0), ...u16(flags)),
    ...record(ChartRecordType.begin),
    ...record(ChartRecordType.textTarget, ...u16(4), ...u16(0), ...u16(point)),
    ...record(ChartRecordType.seriesText, 0, 0, words.length, 0, ...latin(words)),
    ...record(ChartRecordType.end),
  ]
  const [value, automatic, deleted] = [0x04, 0x10, 0x40]
  const everywhere = [
    ...record(ChartRecordType.pointFormat, ...u16(0xffff), ...new Array<number>(6).fill(0)),
    ...record(ChartRecordType.begin),
    // The name of the series
    ...record(ChartRecordType.labels, ...u16(0x40)),
    ...record(ChartRecordType.end),
  ]
  const chart = block(
    ChartRecordType.chart,
    block(ChartRecordType.series, everywhere),
    block(ChartRecordType.axes, record(ChartRecordType.group, ...new Array<number>(20).fill(0))),
    label(1, value | automatic, '7'),
    label(2, 0, 'Peak'),
    label(3, value | deleted, 'gone'),
  )
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const plot = descendant(space, 'c:chart', 'c:plotArea')
  const labels = descendant(plot, 'c:barChart', 'c:ser', 'c:dLbls')
  const single = childrenNamed(labels, 'c:dLbl').map(one => {
    const words = descendant(one, 'c:tx', 'c:rich', 'a:p', 'a:r', 'a:t')
    return [childElement(one, 'c:showVal')?.attributes.val, words && ownText(words)]
  })
  // Point 1 is automatic, so its stored "7" is dropped and the value shown instead. Point 2 keeps
  // its own words without the value. Point 3 is deleted, which overrides both its value bit and
  // its words.
  expect(single).toEqual([
    ['1', undefined],
    ['0', 'Peak'],
    ['0', undefined],
  ])
  // Labels of single points must not replace what the format sets for the rest of the series.
  expect(childElement(labels, 'c:showSerName')?.attributes.val).toBe('1')
})

// An axis of values finds its crossing in the category axis of its own pair, so the flags that
// matter here are set on the names.
it('sets the second axis of values at the end of the names, where the file has it', () => {
  const names = (flags: number) =>
    record(ChartRecordType.categoryRange, ...u16(1), ...u16(1), ...u16(1), ...u16(flags))
  // The kind comes first, 0 for categories and 1 for values; the 16 bytes behind it fill up the
  // record.
  const axis = (kind: number, ...records: number[][]) => [
    ...record(ChartRecordType.axis, ...u16(kind), ...new Array<number>(16).fill(0)),
    ...record(ChartRecordType.begin),
    ...records.flat(),
    ...record(ChartRecordType.end),
  ]
  // Flag 1 only puts categories between the ticks, while 3 adds bit 2, the crossing at the end.
  // Only the second pair has that bit.
  const pair = (flags: number) => block(ChartRecordType.axes, axis(0, names(flags)), axis(1))
  const bytes = Uint8Array.from([
    ...start(0x20),
    ...block(ChartRecordType.chart, pair(1), pair(3)),
    ...end,
  ])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const axes = childrenNamed(descendant(space, 'c:chart', 'c:plotArea'), 'c:valAx')
  // The first axis has no `c:crosses` because its crossing at category 1 is written as
  // `c:crossesAt`.
  expect(axes.map(one => childElement(one, 'c:crosses')?.attributes.val)).toEqual([
    undefined,
    'max',
  ])
})

// An axis is hidden only if both bits are clear: 4 for a shown axis and 1 for an automatic line.
it.each([
  ['shows an axis', 4, '0'],
  ['shows an axis whose line is up to the program', 1, '0'],
  ['hides an axis', 0, '1'],
])('%s where its line says so', (_, flags, isDeleted) => {
  // The line must come straight after its `axisLine` record, whose 0 means the axis' own line and
  // not the grid. Colour, dashes and weight take 8 bytes before the flags.
  const axis = blockOf(
    ChartRecordType.axis,
    new Array<number>(18).fill(0),
    record(ChartRecordType.axisLine, ...u16(0)),
    record(ChartRecordType.line, ...u32(0), ...u16(0), ...u16(0), ...u16(flags)),
  )
  const chart = block(ChartRecordType.chart, block(ChartRecordType.axes, axis))
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const written = descendant(space, 'c:chart', 'c:plotArea', 'c:catAx', 'c:delete')
  expect(written?.attributes.val).toBe(isDeleted)
})

// The minimum counts in the base unit from the start of 1900: 1469 months are 122 years and 5
// months, so June 1, 2022, which is day 44713. Likewise 122 years lead to January 1, 2022, day
// 44562. Without bit 0x10 the same record leaves an axis of names. With bit 1, as in 0x33, no
// minimum is written.
it.each([
  ['days', 45_000, 0, 0x12, 'c:dateAx', '45000', 'days'],
  ['months', 1469, 1, 0x12, 'c:dateAx', '44713', 'months'],
  ['years', 122, 2, 0x32, 'c:dateAx', '44562', 'years'],
  ['months as its dates are', 0, 1, 0x33, 'c:dateAx', undefined, undefined],
  ['names', 45_000, 1, 0x02, 'c:catAx', undefined, undefined],
])('has an axis of %s where the file says so', (_, min, base, flags, name, least, unit) => {
  // Of the nine fields only the first, the seventh and the last are set: minimum, base unit (0
  // days, 1 months, 2 years) and flags.
  const dates = record(
    ChartRecordType.dates,
    ...[min, 0, 0, 0, 0, 0, base, 0, flags].flatMap(number => u16(number)),
  )
  const axis = blockOf(ChartRecordType.axis, new Array<number>(18).fill(0), dates)
  const chart = block(ChartRecordType.chart, block(ChartRecordType.axes, axis))
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const written = descendant(space, 'c:chart', 'c:plotArea', name)
  expect(written).toBeDefined()
  expect(descendant(written, 'c:scaling', 'c:min')?.attributes.val).toBe(least)
  expect(childElement(written, 'c:baseTimeUnit')?.attributes.val).toBe(unit)
})

it('leaves the plot area and the legend where somebody has put them', () => {
  // Places are stored in 4000ths of the chart: 400 becomes 0.1, 1000 becomes 0.25, 2000 becomes
  // 0.5 and 3000 becomes 0.75.
  const sides = [400, 1000, 2000, 3000].flatMap(u32)
  const placeOf = (setting: number, flags: number, legendSides = sides) => {
    const legend = record(ChartRecordType.legend, ...legendSides, 3, 1, ...u16(flags))
    const group = blockOf(ChartRecordType.group, new Array<number>(20).fill(0), legend)
    const axes = blockOf(ChartRecordType.axes, [...u16(0), ...sides], group)
    const settings = record(ChartRecordType.settings, ...u16(setting), 0)
    const chart = block(ChartRecordType.chart, settings, axes)
    const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
    const budget = new ReadingBudget()
    const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
    return ['c:plotArea', 'c:legend'].map(name => {
      const place = descendant(space, 'c:chart', name, 'c:layout', 'c:manualLayout')
      return ['c:x', 'c:y', 'c:w', 'c:h'].map(side => childElement(place, side)?.attributes.val)
    })
  }
  const place = ['0.1', '0.25', '0.5', '0.75']
  const nowhere = [undefined, undefined, undefined, undefined]
  const ownPlot = 0x08
  const automaticLegend = 1
  expect(placeOf(ownPlot, 0)).toEqual([place, place])
  // Once the plot area has a place of its own, the legend keeps its stored one even if flagged as
  // automatic.
  expect(placeOf(ownPlot, automaticLegend)).toEqual([place, place])
  expect(placeOf(0, automaticLegend)).toEqual([nowhere, nowhere])
  // Sides that are all zero count as no place, so only the legend loses its layout.
  const unknown = new Array<number>(16).fill(0)
  expect(placeOf(ownPlot, automaticLegend, unknown)).toEqual([place, nowhere])
})

it('draws the lines and boxes of share prices', () => {
  const box = (gap: number) => blockOf(ChartRecordType.boxes, u16(gap))
  // Order matters: the line behind `linesBetween` gives the look of those lines. The two boxes are
  // those for rising and falling prices.
  const group = blockOf(
    ChartRecordType.group,
    new Array<number>(20).fill(0),
    record(ChartRecordType.lines, ...u16(0)),
    record(ChartRecordType.linesBetween, ...u16(1)),
    record(ChartRecordType.line, ...[0x12, 0x34, 0x56, 0], ...u16(0), ...u16(0), ...u16(own)),
    box(80),
    box(80),
  )
  const axes = block(ChartRecordType.axes, group)
  const chart = block(ChartRecordType.chart, block(ChartRecordType.series), axes)
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const plot = descendant(space, 'c:chart', 'c:plotArea', 'c:lineChart')
  const line = descendant(plot, 'c:hiLowLines', 'c:spPr', 'a:ln', 'a:solidFill', 'a:srgbClr')
  expect(line?.attributes.val).toBe('123456')
  expect(descendant(plot, 'c:upDownBars', 'c:gapWidth')?.attributes.val).toBe('80')
})

// Both groups have number 0, and the series refers to that number. `readGroups` keeps the first,
// otherwise the series would be drawn twice.
it('draws the series of a group once, however many groups have its number', () => {
  const group = record(ChartRecordType.group, ...new Array<number>(20).fill(0))
  const axes = block(ChartRecordType.axes, group, group)
  const chart = block(ChartRecordType.chart, block(ChartRecordType.series), axes)
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...end])
  const budget = new ReadingBudget()
  const space = makeChartPart(bytes, 0, readGlobals(makeWorkbook([]), budget), budget)
  const plot = descendant(space, 'c:chart', 'c:plotArea')
  expect(childrenNamed(plot, 'c:barChart')).toHaveLength(1)
})

it('gives points colours of their own as long as the file can afford them', () => {
  // Rows count from 0, so a last point of 149 makes 150 points.
  const [varied, lastPoint, ofValues] = [1, 149, 1]
  const group = record(
    ChartRecordType.group,
    ...new Array<number>(16).fill(0),
    ...[varied, 0].flatMap(u16),
  )
  const series = block(ChartRecordType.series)
  const chart = block(ChartRecordType.chart, series, series, block(ChartRecordType.axes, group))
  // One number per series is enough: its row is the point, its column the series, and the zeros
  // are the style and the eight bytes of the value.
  const values = [0, 1].flatMap(at =>
    record(RecordType.number, ...[lastPoint, at, 0, 0, 0, 0, 0].flatMap(u16)),
  )
  const kind = record(ChartRecordType.cacheKind, ...u16(ofValues))
  const bytes = Uint8Array.from([...start(0x20), ...chart, ...kind, ...values, ...end])
  const budget = new ReadingBudget(undefined, { unpacked: 0, text: 0, elements: 4000 })
  // The globals get a budget of their own so that reading them takes nothing from the 4000
  // elements of the chart.
  const globals = readGlobals(makeWorkbook([]), new ReadingBudget())
  const space = makeChartPart(bytes, 0, globals, budget)
  const bars = descendant(space, 'c:chart', 'c:plotArea', 'c:barChart')
  // Coloured points for both series would be 300. The first gets all of its 150, and the second
  // gets none instead of a part.
  expect(childrenNamed(bars, 'c:ser').map(one => childrenNamed(one, 'c:dPt').length)).toEqual([
    150, 0,
  ])
})
