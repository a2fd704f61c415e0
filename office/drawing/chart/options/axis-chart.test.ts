/*
 * Turns small chart configurations into the options of the chart library and checks the axes,
 * series and callbacks that come out, without drawing anything. Most cases go through two helpers
 * that build the options; those that depend on the chart's size call `getChartOptions` on a model
 * with a width and height of their own. Formatters and layout functions found in the options are
 * called directly, with values the library would pass. Each case builds its own configuration, so
 * their order doesn't matter.
 */
import { describe, expect, it } from 'vitest'
import type { DataTable } from '../chart-data.ts'
import { ChartNodeModel } from '../node-model.ts'
import { type Deep, officeOptionsOf, ownOptionsOf } from '../testing/options-of.ts'
import { moveCrossingAxes } from './axis-place.ts'
import type { AxisOptions, SeriesOptions } from './library-options.ts'

describe('charts made here', () => {
  it('begin the values of bars at zero, and those of points and lines where they do', () => {
    // Values far from zero and close to each other, so that it matters whether the axis has to
    // include zero.
    const data: DataTable = [
      ['', 'a', 'b'],
      ['s', 500, 580],
      ['t', 500, 580],
    ]
    const scalesOf = (config: unknown) =>
      ownOptionsOf(config, data).yAxis.map(({ scale }: AxisOptions) => scale)
    // With `scale` false the library keeps zero on the axis; with true it may begin near 500.
    expect(scalesOf({ chartType: 'bar' })[0]).toBe(false)
    expect(scalesOf({ chartType: 'line' })[0]).toBe(true)
    const series = [{ type: 'bar' }, { type: 'line', axis2: true }]
    // The choice is made for each axis: the bars hold only the first one to zero, and the line on
    // the second stays free.
    expect(scalesOf({ chartType: 'hybrid', plotArea: { series } })).toEqual([false, true])
  })

  it.each([
    [false, 'top'],
    [true, 'bottom'],
  ])('writes the numbers of points that face names (hidden: %s) at the %s', (hidden, position) => {
    const label = { numbers: { format: '0' } }
    const xAxis2 = { facesNames: true, crosses: 'min', label, scaling: { min: 0, max: 60 } }
    const [names, numbers] = officeOptionsOf(
      { chartType: 'bar' },
      { xAxis: { label: { hidden } }, xAxis2 },
    ).xAxis
    expect(names.type).toBe('category')
    // The numbers normally stand opposite the names and take their side once the names are hidden.
    expect(numbers).toMatchObject({ type: 'value', min: 0, max: 60, position })
    expect(numbers.axisLabel.formatter(20)).toBe('20')
  })

  it('show a second axis of categories at the other end of the values', () => {
    const xAxis2 = { label: { rotate: 45 }, title: { text: 'Again' }, scaling: { max: 1e9 } }
    const plotArea = { xAxis2 }
    const upright = ownOptionsOf({ plotArea })
    const [first, second] = upright.xAxis
    expect(second).toMatchObject({ position: 'top', data: first.data, axisLabel: { rotate: 45 } })
    // The maximum of 1e9 must not get through: an axis of categories counts positions from 0, so
    // it ends at the number of names less one.
    expect(second.max).toBe(first.data.length - 1)
    expect([first.name, second.name]).toEqual([undefined, 'Again'])
    // Labels and title of the second axis need room above the plot, so the grid has to begin lower
    // than without them.
    expect(upright.grid.top).toBeGreaterThan(ownOptionsOf().grid.top)
    expect(ownOptionsOf({ barDir: 'bar', plotArea }).yAxis[1].position).toBe('right')
  })

  it('keep the outer levels of leaning names below, whichever axis faces them', () => {
    // Twelve long names have no room side by side and lean. The line after the break is the outer
    // level, and only the first name has a text there.
    const names = Array.from({ length: 12 }, (_, at) => `Northernmost\n${at ? '' : 'All'}`)
    const data: DataTable = [
      ['', ...names],
      ['s', ...names.map((_, at) => at)],
    ]
    const placesOf = (plotArea: object) =>
      ownOptionsOf({ plotArea }, data).xAxis.map(({ position }: AxisOptions) => position)
    expect(placesOf({})).toEqual([undefined, 'bottom'])
    // The facing axis goes in at index 1 and pushes the axis with the outer levels to the end;
    // that one must stay at the bottom.
    expect(placesOf({ xAxis2: {} })).toEqual([undefined, 'top', 'bottom'])
  })

  it('turn the axes of sideways bars', () => {
    const plotArea = { series: [null, { axis2: true, label: { position: 'inEnd' } }] }
    const { xAxis, yAxis, series } = ownOptionsOf({ barDir: 'bar', plotArea })
    expect(yAxis.type).toBe('category')
    expect(xAxis.map((axis: SeriesOptions) => axis.type)).toEqual(['value', 'value'])
    // Lying bars have their values on the horizontal axis, so the series names its second axis by
    // `xAxisIndex`, and the inner end of a bar is at its right.
    expect(series[1]).toMatchObject({ xAxisIndex: 1, label: { position: 'insideRight' } })
    // The vertical axis is now the one of categories, where an index of 1 would point at nothing.
    expect(series[1]).not.toHaveProperty('yAxisIndex')
  })

  // Zero is the lower end of 0 to 9, so the first case is a plain bottom axis without a crossing.
  // From -9 to 9 it lies inside: the line moves to 0, while `edge` tells the end where the names
  // stand, -9 or, for "high", 9.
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
    const { xAxis: placed } = ownOptionsOf({ plotArea })
    expect(placed.position).toBe(position)
    if (crossing) expect(placed.crossing).toMatchObject(crossing)
    else expect(placed.crossing).toBeUndefined()
  })

  it('measure where the axis of names crosses on the axis of values that is in use', () => {
    const options = ownOptionsOf({
      plotArea: {
        series: [{ axis2: true }, { axis2: true }, { axis2: true }],
        xAxis: { crosses: 0 },
        yAxis2: { scaling: { min: -9, max: 9 } },
      },
    })
    const { xAxis } = moveCrossingAxes(options, (axis, value) =>
      'yAxisIndex' in axis && axis.yAxisIndex === 1 ? 10 * value : 0,
    )
    expect(xAxis).toMatchObject([{ offset: -90 }])
  })

  it('let bars grow from where the axis of names crosses, and axes of values cross between names', () => {
    const { yAxis } = ownOptionsOf({
      plotArea: { xAxis: { crosses: 4 }, yAxis: { crosses: 2, scaling: { min: 0, max: 9 } } },
    })
    // The two settings end up on the same axis: `startValue` comes from where the names' axis
    // crosses the values, `crossing` from where this axis crosses the names, whose positions begin
    // at 0.
    expect(yAxis[0]).toMatchObject({ startValue: 4, crossing: { value: 2, edge: 0 } })
  })

  it('move labels back that would leave them at any side', () => {
    const series = [{ label: { hidden: false } }]
    const { labelLayout } = officeOptionsOf({ chartType: 'scatter' }, { series }).series[0]
    const move = (x: number, y: number) =>
      labelLayout({ labelRect: { x, y, width: 50, height: 10 } })
    // The chart is 400 px wide and high.
    expect(move(100, 100)).toEqual({ dx: 0, dy: 0 })
    // A gap of 2 px is kept at the edges: the right side at 380 + 50 = 430 moves by -32 to 398,
    // the top from -5 by 7 to 2.
    expect(move(380, -5)).toEqual({ dx: -32, dy: 7 })
    expect(move(-10, 395)).toEqual({ dx: 12, dy: -7 })
  })

  it('take steps between numbers from the chart, unless they are without end', () => {
    const intervalOf = (step: number) =>
      ownOptionsOf({ plotArea: { yAxis: { step, scaling: { min: 0, max: 100 } } } }).yAxis[0]
        .interval
    // From 0 to 100, steps of 1e-9 would be 100 billion, and steps of -1 would never arrive; both
    // are left to the library.
    expect([25, 1e-9, -1].map(intervalOf)).toEqual([25, undefined, undefined])
  })

  // The third section of "0;-0;" is empty, so zero is written as nothing. A factor applies before
  // the format: 2500 × 0.001 gives 2.5. Without a usable format, as with 7 or a lone quotation
  // mark, the plain number must appear.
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
    const { yAxis } = ownOptionsOf({ plotArea: { yAxis: { label: { numbers } } } })
    expect(yAxis[0].axisLabel.formatter(value)).toBe(text)
  })

  it('place the axis of values at the first name, or at the last one', () => {
    const sideOf = (orientation: string, crosses: string) => {
      const xAxis = { scaling: { orientation } }
      return ownOptionsOf({ plotArea: { xAxis, yAxis: { crosses } } }).yAxis[0].position
    }
    // "min" means the first name, not the left side: reversed, the first name stands at the right,
    // and the last one at the left.
    expect(sideOf('minMax', 'min')).toBe('left')
    expect(sideOf('maxMin', 'min')).toBe('right')
    expect(sideOf('maxMin', 'max')).toBe('left')
  })

  it('show only the value axes that series use', () => {
    const second = ownOptionsOf({ plotArea: { series: [0, 1, 2].map(() => ({ axis2: true })) } })
    // The unused axis keeps its place in the list, since series refer to the second one by index
    // 1.
    expect(second.yAxis[0]).toEqual({ show: false })
    expect(second.yAxis[1].type).toBe('value')
  })
})

describe('a chart from an office file', () => {
  it('ends the axis of values with a whole step, where numbers have room for few', () => {
    const axisOf = (max: number, tickNumber: number, more = {}) =>
      ChartNodeModel.fromAttrs({
        config: {
          isImported: true,
          plotArea: { yAxis: { scaling: { min: 0, max, ...more }, tickNumber } },
        },
      }).getChartOptions(300, 170) as Deep
    // Ten steps up to 20 are 2 each; without room for them the step doubles to 4, which still ends
    // at 20. With 22 it doesn't, so the axis is extended to 24.
    expect(axisOf(20, 10).yAxis[0]).toMatchObject({ interval: 4, max: 20 })
    expect(axisOf(22, 11).yAxis[0]).toMatchObject({ interval: 4, max: 24 })
    // Nobody set this end: the steps needn't fit it.
    const open = { openEnds: ['max'] }
    expect(axisOf(45, 9, open).yAxis[0]).toMatchObject({ interval: 10, max: 50 })
  })

  it('writes as many numbers below lying bars as have room, at equal distances from zero', () => {
    const scaling = { min: -100_000, max: 900_000 }
    const { xAxis } = officeOptionsOf(
      { chartType: 'bar', barDir: 'bar' },
      {
        series: [{}, {}],
        yAxis: { scaling, tickNumber: 10, label: { textStyle: { fontSize: 12 } } },
      },
    )
    const steps = Array.from({ length: 11 }, (_, at) => (at - 1) * 100_000)
    // Steps without a number are written as empty texts, which the filter drops. Counting every
    // second one from the lower end would give -100000 and 100000 but miss zero.
    expect(steps.map(xAxis[0].axisLabel.formatter).filter(Boolean)).toEqual([
      ...['0', '200000', '400000', '600000', '800000'],
    ])
  })

  it('takes larger steps where a small chart has no room for all numbers beside it', () => {
    const stepOf = (height: number, names: string[], own: object = {}) => {
      const label = { textStyle: { fontSize: 24 } }
      // `own` comes last so that a case can replace the scaling and the number of steps.
      const yAxis = { label, scaling: { min: 0, max: 6 }, tickNumber: 6, ...own }
      const xAxis = { label: { textStyle: { fontSize: 13 } } }
      const config = { isImported: true, chartType: 'bar', plotArea: { xAxis, yAxis } }
      const data: DataTable = [
        ['', ...names],
        ['s', ...names.map(() => 5)],
      ]
      const options: Deep = ChartNodeModel.fromAttrs({ config, data }).getChartOptions(200, height)
      const { interval, max } = options.yAxis[0]
      return [interval, max]
    }
    const leaning = ['Category 1', 'Category 2', 'Category 3', 'Category 4']
    // Six steps of 1 don't fit: leaning names take height from the plot, so 145 px leave room for
    // steps of 3 and 100 px for a single one of 6. Short names leave enough for steps of 2.
    expect(stepOf(145, leaning)).toEqual([3, 6])
    expect(stepOf(100, leaning)).toEqual([6, 6])
    expect(stepOf(145, ['a', 'b', 'c'])).toEqual([2, 6])
    expect(stepOf(400, leaning)).toEqual([undefined, 6])
    // A step set in the chart wins over the one found by room.
    expect(stepOf(145, leaning, { step: 1 })).toEqual([1, 6])
    const broken = { scaling: { min: -0.6, max: 1.2 }, tickNumber: 6 }
    // `toBe` compares exactly, so a rounding error from counting up in tenths would show here.
    expect(stepOf(145, leaning, broken)[1]).toBe(1.2)
  })

  it('counts logarithmic axes in powers of their own base', () => {
    const axisOf = (logBase: number) =>
      officeOptionsOf({ chartType: 'line' }, { yAxis: { scaling: { logBase } } }).yAxis[0]
    expect(axisOf(2)).toMatchObject({ type: 'log', logBase: 2 })
    // Only a base above 1 is passed on; without one the library falls back on its own, 10.
    expect(axisOf(0)).not.toHaveProperty('logBase')
  })
})
