/*
 * Runs the chart commands by name through a model's `apply` and `invert`, the way callers do. One
 * list holds a sample call of each command; it is compared with the methods found on the model's
 * prototype, then run and undone on four configurations. The other tests look at single rules:
 * that a command shows in the drawn options, which targets it reaches, and what it leaves alone.
 * The plain import of the commands is needed for its effect, since it puts the methods on the
 * prototype.
 */
import { describe, expect, it } from 'vitest'
import './commands.ts'
import { ChartModel } from './model.ts'
import { ChartNodeModel } from './node-model.ts'

/** Two arguments fit every command that takes a target; the others read the first alone. */
const commands: readonly (readonly [name: string, ...args: unknown[]])[] = [
  ['applyChartSetting', 'hybrid', 'bar', 'stacked'],
  ['_applyChartType', 'line'],
  ['_applyChartBarDir', 'bar'],
  ['_applyChartGrouping', 'stacked'],
  ['applyChartBackgroundColor', '#111111'],
  ['applyChartBlankAs', 'zero'],
  ['applyChartShowBlank', true],
  ['applyGlobalFontFamily', 'Georgia'],
  ['applyUseColumnHeader', false],
  ['applyUseRowHeader', false],
  ['applySwitchRowColumn', true],
  ['applyPieHoleSize', 40],
  ['applyPieBorderColor', '#111111'],
  ['applyPieLabelDisplay', { val: true }],
  ...textCommands('applyPieLabel'),
  ['applyTitleText', null, 'T'],
  ...textCommands('applyTitle', 'title'),
  ['applySeriesType', 1, 'line'],
  ['applySeriesColor', 1, '#111111'],
  ['_applyPieColor', 1, '#111111'],
  ['_applySeriesColor', 1, '#111111'],
  ['applySeriesRightAxis', 1, true],
  ['applySeriesSmooth', null, true],
  ['applySeriesOpacity', 1, 0.5],
  ['applySeriesLineType', 1, 'dot'],
  ['applySeriesLineWidth', 1, 4],
  ['applySeriesMarkerSymbol', 1, 'square'],
  ['applySeriesMarkerSize', 1, 9],
  ['applySeriesLabelHidden', 1, true],
  ['applySeriesLabelPosition', 1, 'b'],
  ...textCommands('applySeriesLabel', 1),
  ['applyLegendHidden', false],
  ['applyLegendPosition', 't'],
  ...textCommands('applyLegend'),
  ['applyAxisTickNumber', 'x', 9],
  ['applyAxisTreatAsText', 'x', true],
  ['applyAxisScalingMin', 'y', 1],
  ['applyAxisScalingMax', 'y', 9],
  ['applyAxisScalingOrientation', 'y2', 'maxMin'],
  ['applyAxisScalingRevert', 'y2', true],
  ['applyAxisScalingLogBase', 'y', 2],
  ['applyAxisScalingLog', null, true],
  ['applyAxisGridHidden', 'x', true],
  ['applyAxisGridColor', 'x', '#111111'],
  ['applyAxisLabelHidden', 'x', true],
  ['applyAxisLabelRotate', 'x', 45],
  ...textCommands('applyAxisLabel', 'x'),
  ['applyPlotAreaLayoutEnabled', true, { top: 2 }],
  ['applyPlotAreaLeft', 3],
  ['applyPlotAreaTop', 3],
  ['applyPlotAreaRight', 3],
  ['applyPlotAreaBottom', 3],
]

/**
 * The five text settings of one kind of item. `target` goes between the name and the value, and is
 * left out for the pie labels and the legend, which exist once. With five such groups and 47
 * single rows the list has 72 commands.
 */
function textCommands(prefix: string, ...target: unknown[]): [string, ...unknown[]][] {
  return [
    [`${prefix}FontFamily`, ...target, 'Georgia'],
    [`${prefix}FontSize`, ...target, 20],
    [`${prefix}Bold`, ...target, true],
    [`${prefix}Italic`, ...target, true],
    [`${prefix}Color`, ...target, '#111111'],
  ]
}

/**
 * Stored values that are easily lost on the way back: `bold: false` is not the same as nothing
 * stored, the null among the series has to keep its place, and a `logBase` of 3 must not return as
 * 10 or null.
 */
const full = {
  chartType: 'area',
  grouping: 'percentStacked',
  legend: { hidden: true },
  title: { text: 'Before', textStyle: { bold: false } },
  plotArea: {
    blankAs: 'gap',
    useRowHeader: true,
    series: [{ type: 'line' }, { color: '#222222' }, null, { smooth: true }],
    yAxis: { scaling: { logBase: 3 } },
    layout: { enabled: true, top: 1, left: 1, right: 1, bottom: 1 },
  },
}

/**
 * Drawn in place of a colour. Setting the colour removes it, so undoing has to bring back the
 * whole object.
 */
const gradient = {
  deg: 0,
  stops: [
    { at: 0, color: '#00ff00' },
    { at: 1, color: '#0000ff' },
  ],
}

/** What it brings along counts before what the commands set. */
const imported = {
  chartType: 'area',
  isImported: true,
  isRound: true,
  overlap: 100,
  backgroundGradient: gradient,
  legend: { place: { left: 0, top: 0 } },
  plotArea: {
    series: [{ gradient, pointGradients: [gradient, gradient], pointColors: ['#333333'] }],
    yAxis: { step: 5, scaling: { min: 0, openEnds: ['min'] } },
  },
}

describe('chart commands', () => {
  it('are 72, found by name alone', () => {
    expect(new Set(commands.map(([name]) => name)).size).toBe(72)
    // Methods of a class and those added by `defineProperties` are not enumerable: `Object.keys`
    // would find none of them.
    const installed = Object.getOwnPropertyNames(ChartModel.prototype).filter(name =>
      ChartModel.checkCmdName(name),
    )
    expect(installed.sort()).toEqual(commands.map(([name]) => name).sort())
    // A name that begins with "apply" is not enough, a method has to stand behind it. The check is
    // passed on here without its class, so it can't use `this`.
    expect(['apply', 'applyNothing', 'getAllColors', ''].some(ChartModel.checkCmdName)).toBe(false)
    expect(new ChartModel().apply('getAllColors')).toBe(false)
    expect(new ChartModel().invert('apply')).toBe(false)
  })

  it.each([
    ['a new chart', null],
    ['a chart with settings', full],
    [
      'a chart with some colours and margins',
      {
        chartType: 'pie',
        plotArea: { series: [{ pieColors: [null, '#333333'] }], layout: { left: 7 } },
      },
    ],
    ['a chart of a file', imported],
  ])('are undone by their inverses on %s', (_what, config) => {
    // Each command gets a new chart, so that what one leaves behind can't help or hurt the next.
    for (const [name, ...args] of commands) {
      const chart = new ChartNodeModel(config)
      // Has to come before `apply`: the inverse is made of the values that are stored at this
      // moment.
      const undo = chart.invert(name, args) || []
      expect(chart.apply(name, args), name).toBe(true)
      // A command that changes nothing would pass the undo check for free. A new sample value
      // therefore has to differ from what all four configurations store.
      expect(chart.build(), name).not.toEqual(config)
      for (const command of undo) chart.apply(command.name, command.args)
      // No empty objects may remain either: a chart made from null has to build null again.
      expect(chart.build(), name).toEqual(config)
    }
  })

  it.each<[string, unknown[], object, RegExp?]>([
    ['applyChartSetting', ['line'], { chartType: 'line', isRound: true }],
    [
      'applyChartBackgroundColor',
      ['#111111'],
      { backgroundGradient: gradient },
      /"backgroundColor":"?[^,]*/,
    ],
    ['applySeriesColor', [0, '#111111'], { plotArea: { series: [{ gradient }] } }],
    [
      'applySeriesColor',
      [0, '#111111'],
      { chartType: 'pie', plotArea: { series: [{ pointGradients: [gradient] }] } },
    ],
    ['applyLegendPosition', ['r'], { legend: { place: { left: 0, top: 0 } } }],
    [
      'applyAxisTickNumber',
      ['y', 20],
      { plotArea: { yAxis: { step: 200, scaling: { min: 0, max: 1000 } } } },
      /"interval":200/,
    ],
  ])('are seen whatever a file says instead: %s', (name, args, config, part = /.+/) => {
    const chart = new ChartNodeModel({ ...config, isImported: true })
    // Takes the part of the options that the command should change, or all of them without a
    // pattern. A pattern that matches neither time gives undefined twice, and the test fails.
    const draw = () => part.exec(JSON.stringify(chart.getChartOptions(400, 300)))?.[0]
    const before = draw()
    chart.apply(name, args)
    expect(draw()).not.toBe(before)
  })

  it('reach every title, axis and series of the data without a target, none with a wrong one', () => {
    const chart = new ChartNodeModel({
      plotArea: { series: [null, null, null, { color: '#111111' }] },
    })
    expect(chart.invert('applyTitleText', [null, 'T'])).toEqual(
      ['title', 'subtitle', 'xTitle', 'yTitle', 'y2Title'].map(key => ({
        name: 'applyTitleText',
        args: [key, null],
      })),
    )
    // The data have three series and the settings four. Without a target the series of the data
    // are visited, so the fourth stays as it was.
    chart.apply('applySeriesSmooth', [null, true])
    const smooth = [0, 1, 2, 3].map(at => chart.ensureSeries(at).getSmooth())
    expect(smooth).toEqual([true, true, true, false])
    expect(chart.invert('applyAxisTickNumber', ['z', 1])).toEqual([])
  })

  it('leave one end of an axis with its values when the other one is set', () => {
    const scaling = { min: 0, max: 8, openEnds: ['min', 'max'] }
    const chart = new ChartNodeModel({ plotArea: { yAxis: { scaling } } })
    chart.apply('applyAxisScalingMin', ['y', 2])
    // `min` no longer follows the values, while `max` still does: only the end that was set leaves
    // the list.
    expect(chart.ensureYAxis().ensureScaling().build()).toEqual({
      min: 2,
      max: 8,
      openEnds: ['max'],
    })
  })

  it('make the larger half of a mixed chart bars', () => {
    const chart = new ChartNodeModel(null)
    chart.apply('applyChartSetting', ['hybrid', 'bar', 'stacked'])
    // Half of three series is 1.5, so those at 0 and 1 become bars. Neither the direction nor the
    // grouping is kept for a hybrid.
    expect(chart.build()).toEqual({
      chartType: 'hybrid',
      plotArea: { series: [{ type: 'bar' }, { type: 'bar' }] },
    })
    // The types of the series go again, and `plotArea` with them. The direction is dropped for
    // lines, but their grouping stays.
    chart.apply('applyChartSetting', ['line', 'bar', 'stacked'])
    expect(chart.build()).toEqual({ chartType: 'line', grouping: 'stacked' })
  })
})
