/*
 * Checks the chart model from the outside: how it reads a table into series and categories, when
 * it can be drawn, what it computes, how much room it leaves around the plot area and which
 * colours it lists. Most tests build a model with `chartOf` and compare what its methods return;
 * those on data tables call static methods of the class instead. Several use very large input to
 * hold the limits on size.
 */
import { describe, expect, it } from 'vitest'
import type { DataTable } from './chart-data.ts'
import { ChartNodeModel } from './node-model.ts'

/**
 * Without arguments the chart has neither configuration nor data, and the model falls back on its
 * default table.
 */
const chartOf = (config?: unknown, data?: DataTable) => ChartNodeModel.fromAttrs({ config, data })

describe('the data of a chart', () => {
  it('has series in rows and categories in columns', () => {
    const chart = chartOf()
    expect(chart.getSeriesTx()).toEqual(['Category A', 'Category B', 'Category C'])
    expect(chart.getSeriesCat()).toEqual(['Number 1', 'Number 2', 'Number 3', 'Number 4'])
    expect(chart.getSeriesVal(1)).toEqual([520, 540, 560, 540])
  })

  it('has them the other way round when switched', () => {
    const chart = chartOf({ plotArea: { switchRowColumn: true } })
    expect(chart.getSeriesTx()).toEqual(['Number 1', 'Number 2', 'Number 3', 'Number 4'])
    expect(chart.getSeriesCat()).toEqual(['Category A', 'Category B', 'Category C'])
    // The first column of numbers, which takes one value from each of the three rows.
    expect(chart.getSeriesVal(0)).toEqual([500, 520, 540])
  })

  // The three rows of numbers and the header row make four series. The header's texts become the
  // values of the first one, and the four categories stay but lose their names.
  it('counts a header row that is not used as a series', () => {
    const chart = chartOf({ plotArea: { useRowHeader: false } })
    expect(chart.getSeriesCount()).toBe(4)
    expect(chart.getSeriesTx(0)).toBe('')
    expect(chart.getSeriesVal(0)).toEqual(['Number 1', 'Number 2', 'Number 3', 'Number 4'])
    expect(chart.getSeriesCat()).toEqual(['', '', '', ''])
  })

  it('is empty in series without content and in unnamed categories without numbers', () => {
    const chart = chartOf(null, [
      ['', '', 'B', null],
      ['first', 'text', null, 1],
      ['second', '', null, ''],
    ])
    // The second row holds only empty texts and null, while the first has a text and a number.
    expect(chart.getEmptySeries()).toEqual([false, true])
    // The first category has no name, and a text isn't a number. The second is kept by its name
    // "B", the third by its number 1.
    expect(chart.getEmptyCategory()).toEqual([true, false, false])
  })

  // The text "1" doesn't count as a number. For a pie only the first series matters, so the 2 in
  // the second doesn't help. "constructor" is a name that plain objects inherit, so a careless
  // lookup by kind would find something.
  it.each<[string, boolean, unknown, DataTable | undefined]>([
    ['the default table', true, null, undefined],
    ['headers alone', false, null, [['', 'A']]],
    [
      'texts alone',
      false,
      null,
      [
        ['', 'A'],
        ['s', '1'],
      ],
    ],
    [
      'a pie without a positive number first',
      false,
      { chartType: 'pie' },
      [
        ['', 'A'],
        ['s', -1],
        ['t', 2],
      ],
    ],
    ['an unknown kind of chart', false, { chartType: 'constructor' }, undefined],
  ])('of %s can be drawn: %s', (_what, drawable, config, data) => {
    expect(chartOf(config, data).isDrawable()).toBe(drawable)
  })
})

it('can spell out the whole configuration with the data of each series', () => {
  // Only one series has settings, but three come out, since their number follows the data.
  const { plotArea, ...chart } = chartOf({ plotArea: { series: [{ smooth: true }] } }).compute(true)
  const { series } = plotArea as { series: unknown[] }
  expect(chart).toMatchObject({ chartType: 'bar', legend: { hidden: false, position: 'r' } })
  expect(series).toHaveLength(3)
  expect(series[0]).toMatchObject({
    smooth: true,
    color: '#509BE6',
    tx: 'Category A',
    cat: ['Number 1', 'Number 2', 'Number 3', 'Number 4'],
    val: [500, 520, 540, 520],
  })
})

// `compute` must not leave anything in the configuration that changes the drawing, so its result
// is ignored here. JSON drops functions, which limits the comparison to plain values.
it('is drawn as before once it was spelled out', () => {
  const chart = chartOf({ chartType: 'line' })
  const draw = () => JSON.stringify(chart.getChartOptions(400, 300))
  const before = draw()
  chart.compute()
  expect(draw()).toBe(before)
})

describe('a data table', () => {
  it('gets rows of one length', () => {
    const regular = [[1, 2]]
    // A table whose rows already have one length comes back as the same array, not as a copy.
    expect(ChartNodeModel.ensureData(regular)).toBe(regular)
    expect(ChartNodeModel.ensureData([[1, 2], [3], null])).toEqual([
      [1, 2],
      [3, ''],
      ['', ''],
    ])
    expect(ChartNodeModel.ensureData([[], []])).toBeNull()
    expect(ChartNodeModel.ensureData([])).toBeNull()
  })

  // Padding every row to the longest would make 100 million cells. All rows get 100 cells instead:
  // the long one is cut and the others are filled up, which makes a million.
  it('does not grow beyond bounds for one long row among many', () => {
    const rows: number[][] = Array.from({ length: 10_000 }, () => [1])
    rows[0] = new Array(10_000).fill(1)
    expect(ChartNodeModel.ensureData(rows)?.map(row => row.length)).toEqual(rows.map(() => 100))
  })

  it('is taken out of the series of older charts', () => {
    // The null keeps its place as a row of empty texts, so later series don't move up. A name may
    // be stored as a text or in an array.
    const series = [
      { cat: ['A', 'B'], tx: ['one'], val: [1, 2] },
      null,
      { tx: 'three', val: [5, 6] },
    ]
    const config = { cornerData: 'x', plotArea: { series } }
    const rows = [
      ['x', 'A', 'B'],
      ['one', 1, 2],
      ['', '', ''],
      ['three', 5, 6],
    ]
    expect(ChartNodeModel.extractData(config)).toEqual(rows)
    // Series stored by columns give the same table turned over, with "x", "one", "", "three" as
    // its first row.
    const turned = { ...config, plotArea: { series, dataDir: 'col' } }
    expect(ChartNodeModel.extractData(turned)).toEqual(
      [0, 1, 2].map(col => rows.map(row => row[col])),
    )
  })
})

describe('the room around the plot area', () => {
  // Measured against the first case, two titles take 48.6 more at the top. A legend at the top
  // takes 28.8 there and frees 72 at the right, as a hidden one does.
  it.each([
    ['legend at the right', null, { top: 44, left: 28, right: 100, bottom: 32 }],
    [
      'two titles',
      { title: { text: 'T' }, subtitle: { text: 'S' } },
      { top: 92.6, left: 28, right: 100, bottom: 32 },
    ],
    [
      'legend at the top',
      { legend: { position: 't' } },
      { top: 72.8, left: 28, right: 28, bottom: 32 },
    ],
    ['no legend', { legend: { hidden: true } }, { top: 44, left: 28, right: 28, bottom: 32 }],
  ])('with %s', (_what, config, bound) => {
    expect(roundedValues(chartOf(config).calcPlotBound())).toEqual(bound)
  })

  it('is also known in centimetres', () => {
    // The 44 pixels at the top, at 96 to an inch: 44 / 96 * 2.54 is about 1.164.
    expect(chartOf().calcPlotBound(true).top).toBeCloseTo(1.164, 3)
  })
})

it('lists the colours that a chart stores itself', () => {
  const config = {
    backgroundColor: '#FFFFFF',
    legend: { textStyle: { color: '#ABCDEF' } },
    plotArea: {
      series: [{ color: '#111111' }, null, null, null, { pieColors: ['red', '#22222280'] }],
    },
  }
  // The order is the model's own: the legend's colour comes last though it is stored before the
  // series. Colours lose their "#" and become lower case, eight digits stay eight, and the name
  // "red" is left out.
  expect(chartOf(config).getAllColors()).toEqual(['ffffff', '111111', '22222280', 'abcdef'])
  const endless = { plotArea: { series: [{ pieColors: Array(200_000).fill('#111111') }] } }
  // Duplicates are kept. A list this long can be more than an engine takes as the arguments of one
  // call, so it can't be gathered by spreading it into `push`.
  expect(chartOf(endless).getAllColors()).toHaveLength(200_000)
})

/**
 * Sums of fractions can be off in their last digits, so six places are compared.
 */
function roundedValues(record: object) {
  return Object.fromEntries(Object.entries(record).map(([key, v]) => [key, Number(v.toFixed(6))]))
}
