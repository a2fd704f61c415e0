/*
 * Defines the commands that change a chart's configuration and installs them as methods on the
 * prototype of `ChartModel`, so importing this module is enough to give them to every model. Most
 * are built from a function that finds the item to change, the key of the value, and the keys of
 * the covers that would hide it. Those that touch several values, or choose by the type of the
 * chart, are written out by hand. Each pairs `apply` with `invert`, which only reads and has to be
 * called first: its records carry the old values and are run in their order to undo the change.
 */
import { isList } from '#common/is-list.ts'
import { isRecord } from '#office/model/values/records.ts'
import {
  type ChartCommand,
  nameRecords,
  rephrase,
  set,
  setOfAxis,
  setOfSeries,
  setOfTitle,
  type UndoRecord,
} from './command-kinds.ts'
import { inverseName } from './command-record.ts'
import type { AxisConfig } from './config/axis.ts'
import type { SeriesConfig } from './config/series.ts'
import type { TitleConfig } from './config/title.ts'
import {
  type BarDirection,
  BLANK_AS,
  CHART_TYPE,
  type ChartType,
  type Grouping,
  ORIENTATION,
} from './config/vocabulary.ts'
import { ChartModel } from './model.ts'
import { isNumber } from './values.ts'

/**
 * These functions lead from a model, or from the title, series or axis being visited, to the item
 * that stores a value. They are called anew on each `apply` and `invert`, because the table of
 * commands is built once, before there is any model.
 */
const chart = (model: ChartModel) => model.ensureChart()
const plotArea = (model: ChartModel) => model.ensurePlotArea()
const layout = (model: ChartModel) => model.ensurePlotArea().ensureLayout()
const pie = (model: ChartModel) => model.ensurePieSeries()
const pieText = (model: ChartModel) => model.ensurePieLabelStyle()
const legend = (model: ChartModel) => model.ensureChartLegend()
const legendText = (model: ChartModel) => model.ensureChartLegendStyle()
const title = (item: TitleConfig) => item
const titleText = (item: TitleConfig) => item.ensureTextStyle()
const series = (item: SeriesConfig) => item
const seriesLine = (item: SeriesConfig) => item.ensureLineStyle()
const marker = (item: SeriesConfig) => item.ensureMarker()
const seriesLabel = (item: SeriesConfig) => item.ensureLabel()
const seriesText = (item: SeriesConfig) => item.ensureLabel().ensureTextStyle()
const axis = (item: AxisConfig) => item
const scaling = (item: AxisConfig) => item.ensureScaling()
const gridLines = (item: AxisConfig) => item.ensureMajorGridLines()
const axisLabel = (item: AxisConfig) => item.ensureLabel()
const axisText = (item: AxisConfig) => item.ensureLabel().ensureTextStyle()

/**
 * These three serve twice in the table: under their own name, and behind a command that says the
 * same in other words. The reworded command is undone by a record with the name used here.
 */
const setBlankAs = set(plotArea, 'blankAs')
const setOrientation = setOfAxis(scaling, 'orientation')
/**
 * `applyAxisScalingLog` ends up here too: `['y', true]` becomes `['y', 10]`, and false becomes
 * null. Its inverse gets the arguments as they were before that, which works because the axis
 * comes first in both.
 */
const setLogBase = setOfAxis(scaling, 'logBase')

/** Sets one end of an axis. What undoes it also brings back which ends follow the values. */
function setEnd(end: 'min' | 'max'): ChartCommand {
  return {
    apply: (model, target, value, old) =>
      model.handleAxis(target, item => {
        // `setValue` comes before the list is restored: it takes this end out of `openEnds`, and
        // would do so again with a list that was already back.
        scaling(item).setValue(end, value)
        // Only an undoing command has `old`. Treating `openEnds` as an ordinary cover in `apply`
        // would clear the whole list, and the other end would stop following the values as well.
        if (isRecord(old)) scaling(item).setConfig('openEnds', old.openEnds)
      }),
    invert: setOfAxis(scaling, end, 'openEnds').invert,
  }
}

/**
 * The first key is the value, the others are its covers. Setting a type, even to null, also
 * removes `stacked` from the series.
 */
const setSeriesType = setOfSeries(series, 'type', 'stacked')
/**
 * Undoing this on series 1, with a stored colour and a gradient, takes `[1, color, { gradient }]`:
 * only covers that were stored are listed.
 */
const setSeriesColor = setOfSeries(
  series,
  'color',
  'gradient',
  'pointColors',
  'negativeColor',
  'pointGradients',
)
const setType = set(chart, 'chartType', 'isRound')
const setGrouping = set(chart, 'grouping', 'showsShares', 'overlap', 'overlap2')
const setPosition = set(legend, 'position', 'place')

/**
 * The colour of one slice, or the list of all where none is named. Their gradients would hide it and are removed, unless
 * the command undoes another: then it has the old ones as its last argument.
 */
const setPieColor: ChartCommand = {
  apply(model, slice, color, gradients) {
    const item = pie(model)
    item.setPieColor(slice, color)
    // The stored gradients alone, since the result is written back to the configuration.
    const stored = item.getPointGradients(true)
    // With gradients for two slices, a colour for slice 1 keeps the first gradient and puts null
    // in place of the second, so the positions still match the slices. Without a slice all of them
    // go.
    const others =
      isNumber(slice) && isList(stored)
        ? stored.map((one, at) => (at === slice ? null : one))
        : null
    // A list from the undoing command wins, as it also holds the gradient that the colour had
    // replaced.
    item.setPointGradients(isList(gradients) ? gradients : others)
  },
  invert(model, slice) {
    const colors = pie(model).getPieColors()
    const gradients = pie(model).getPointGradients(true)
    return {
      args: [
        slice,
        isNumber(slice) ? (colors?.[slice] ?? null) : colors,
        ...(gradients ? [gradients] : []),
      ],
    }
  },
}

const setPieLabelDisplay: ChartCommand = {
  apply(model, display) {
    // The three flags are set together: `{ val: true }` also stores false for the other two. The
    // defaults stand in for undefined only, so a null from the inverse gets through and leaves the
    // flag unset.
    const { val = false, cat = false, percent = false } = isRecord(display) ? display : {}
    const label = model.ensurePieLabel()
    label.setValue('showVal', val)
    label.setValue('showCat', cat)
    label.setValue('showPercent', percent)
  },
  invert(model) {
    const label = model.ensurePieLabel()
    const val = label.getShowVal(true)
    return { args: [{ val, cat: label.getShowCat(true), percent: label.getShowPercent(true) }] }
  },
}

/** A legend that gets a place is shown there. */
const setLegendPosition: ChartCommand = {
  apply(model, ...args) {
    // All arguments are passed on, because an undoing command has the old `place` after the
    // position.
    setPosition.apply(model, ...args)
    legend(model).setHidden(false)
  },
  // The order counts. Bringing the old position back runs this same command, which shows the
  // legend, so whether it was hidden has to be restored after that. The first record has no name
  // and so stands for the command being undone.
  invert: model => [
    ...[setPosition.invert(model)].flat(),
    { name: 'applyLegendHidden', args: [legend(model).getHidden(true)] },
  ],
}

const chartSides = ['top', 'left', 'right', 'bottom'] as const

const setLayoutEnabled: ChartCommand = {
  apply(model, enabled, bounds) {
    const item = layout(model)
    item.setValue('enabled', enabled)
    // Sides are taken only while the layout is switched on. In all other cases they become null,
    // and the stored margins are gone.
    const sides = enabled === true && isRecord(bounds) ? bounds : null
    // A side that isn't given counts as 0: `{ top: 2 }` stores 2 for the top and 0 for the other
    // three.
    for (const side of chartSides) item.setValue(side, sides && (sides[side] || 0))
  },
  invert(model) {
    const item = layout(model)
    // Take a layout with only `left: 7` and no `enabled`. The first record clears all four sides,
    // and the one for the left then brings the 7 back. With `enabled` true, it would turn the
    // missing sides into 0, and the later records make them null again.
    const sides = Object.fromEntries(chartSides.map(side => [side, item.getValue(side, true)]))
    const enabled = item.getEnabled(true)
    // The command itself brings sides back only where all of them count.
    return [
      { args: [enabled, sides] },
      { name: 'applyPlotAreaTop', args: [sides.top] },
      { name: 'applyPlotAreaLeft', args: [sides.left] },
      { name: 'applyPlotAreaRight', args: [sides.right] },
      { name: 'applyPlotAreaBottom', args: [sides.bottom] },
    ]
  },
}

/** Turns the whole chart into another type. In a hybrid the first half of the series are bars. */
const setChartSetting: ChartCommand = {
  apply(model, type, barDir, grouping) {
    // Brings the three arguments into a combination that suits the type. From here on only
    // `setting` counts, not what the caller asked for.
    const setting = model.filterChartSetting(
      type as ChartType,
      barDir as BarDirection | null,
      grouping as Grouping | null,
    )
    setType.apply(model, setting.type)
    // Not rounded: with three series the limit is 1.5, and those at 0 and 1 become bars. For other
    // types it is 0, so every stored series loses a type of its own.
    const bars = setting.type === CHART_TYPE.HYBRID ? model.getSeriesCount() / 2 : 0
    model.forEachStoredSeries((_, at) =>
      setSeriesType.apply(model, at, at < bars ? CHART_TYPE.BAR : null),
    )
    model.ensureChart().setBarDir(setting.barDir)
    setGrouping.apply(model, setting.grouping)
  },
  invert(model) {
    // The records name the commands for single values instead of `applyChartSetting`, which would
    // filter the old values and overwrite the types of the series.
    const undo: UndoRecord[] = [
      ...nameRecords('_applyChartGrouping', setGrouping.invert(model)),
      { name: '_applyChartBarDir', args: [model.ensureChart().getBarDir(true)] },
    ]
    // One record for each stored series, with its index as the target, since each may have had
    // another type and its own `stacked`.
    model.forEachStoredSeries((_, at) => {
      undo.push(...nameRecords('applySeriesType', setSeriesType.invert(model, at)))
    })
    undo.push(...nameRecords('_applyChartType', setType.invert(model)))
    return undo
  },
}

/** The colour of one series; of a pie, that of one slice. */
const setOneColor: ChartCommand = {
  apply(model, index, color) {
    // Without an index nothing happens, unlike in the other commands for series, where a missing
    // target means all of them.
    if (isNumber(index)) colorCommand(model).command.apply(model, index, color)
  },
  invert(model, index) {
    if (!isNumber(index)) return []
    // The record names the command for a slice or for a series, as chosen now. Running it doesn't
    // look at the type of the chart again.
    const { name, command } = colorCommand(model)
    return nameRecords(name, command.invert(model, index))
  },
}

function colorCommand(model: ChartModel): { name: string; command: ChartCommand } {
  return model.ensureChart().getType() === CHART_TYPE.PIE
    ? { name: '_applyPieColor', command: setPieColor }
    : { name: '_applySeriesColor', command: setSeriesColor }
}

/**
 * The keys are the names that callers use and histories store, so renaming one breaks stored
 * changes. Each has to contain "apply": `inverseName` replaces it, and without it both methods
 * would get the same name and the inverse would take the place of the command.
 */
const chartCommands: Readonly<Record<string, ChartCommand>> = {
  applyChartSetting: setChartSetting,
  _applyChartType: setType,
  _applyChartBarDir: set(chart, 'barDir'),
  _applyChartGrouping: setGrouping,
  applyChartBackgroundColor: set(chart, 'backgroundColor', 'backgroundGradient'),
  applyChartBlankAs: setBlankAs,
  applyChartShowBlank: rephrase('applyChartBlankAs', setBlankAs, shown => [
    shown === true ? BLANK_AS.SPAN : BLANK_AS.GAP,
  ]),
  applyGlobalFontFamily: set(model => model.ensureGlobalTextStyle(), 'fontFamily'),
  applyUseColumnHeader: set(plotArea, 'useColumnHeader'),
  applyUseRowHeader: set(plotArea, 'useRowHeader'),

  applyPieHoleSize: set(pie, 'holeSize'),
  applyPieBorderColor: set(pie, 'pieBorderColor'),
  applyPieLabelDisplay: setPieLabelDisplay,
  applyPieLabelFontFamily: set(pieText, 'fontFamily'),
  applyPieLabelFontSize: set(pieText, 'fontSize'),
  applyPieLabelBold: set(pieText, 'bold'),
  applyPieLabelItalic: set(pieText, 'italic'),
  applyPieLabelColor: set(pieText, 'color'),

  applyTitleText: setOfTitle(title, 'text'),
  applyTitleFontFamily: setOfTitle(titleText, 'fontFamily'),
  applyTitleFontSize: setOfTitle(titleText, 'fontSize'),
  applyTitleBold: setOfTitle(titleText, 'bold'),
  applyTitleItalic: setOfTitle(titleText, 'italic'),
  applyTitleColor: setOfTitle(titleText, 'color'),

  applySeriesType: setSeriesType,
  applySeriesColor: setOneColor,
  _applySeriesColor: setSeriesColor,
  _applyPieColor: setPieColor,
  applySeriesRightAxis: setOfSeries(series, 'axis2'),
  applySeriesSmooth: setOfSeries(series, 'smooth'),
  applySeriesOpacity: setOfSeries(series, 'opacity'),
  applySeriesLineType: setOfSeries(seriesLine, 'type'),
  applySeriesLineWidth: setOfSeries(seriesLine, 'width'),
  applySeriesMarkerSymbol: setOfSeries(marker, 'symbol'),
  applySeriesMarkerSize: setOfSeries(marker, 'size'),
  applySeriesLabelHidden: setOfSeries(seriesLabel, 'hidden'),
  applySeriesLabelPosition: setOfSeries(seriesLabel, 'position'),
  applySeriesLabelFontFamily: setOfSeries(seriesText, 'fontFamily'),
  applySeriesLabelFontSize: setOfSeries(seriesText, 'fontSize'),
  applySeriesLabelItalic: setOfSeries(seriesText, 'italic'),
  applySeriesLabelBold: setOfSeries(seriesText, 'bold'),
  applySeriesLabelColor: setOfSeries(seriesText, 'color'),

  applyLegendHidden: set(legend, 'hidden'),
  applyLegendPosition: setLegendPosition,
  applyLegendFontFamily: set(legendText, 'fontFamily'),
  applyLegendFontSize: set(legendText, 'fontSize'),
  applyLegendItalic: set(legendText, 'italic'),
  applyLegendBold: set(legendText, 'bold'),
  applyLegendColor: set(legendText, 'color'),

  applyAxisTickNumber: setOfAxis(axis, 'tickNumber', 'step', 'named'),
  applyAxisTreatAsText: setOfAxis(axis, 'treatAsText'),
  applyAxisScalingMin: setEnd('min'),
  applyAxisScalingMax: setEnd('max'),
  applyAxisScalingOrientation: setOrientation,
  applyAxisScalingRevert: rephrase(
    'applyAxisScalingOrientation',
    setOrientation,
    (key, reversed) => [key, reversed ? ORIENTATION.REVERSE : ORIENTATION.SEQUENCE],
  ),
  applyAxisScalingLogBase: setLogBase,
  applyAxisScalingLog: rephrase('applyAxisScalingLogBase', setLogBase, (key, logarithmic) => [
    key,
    logarithmic ? 10 : null,
  ]),
  applyAxisGridHidden: setOfAxis(gridLines, 'hidden'),
  applyAxisGridColor: setOfAxis(gridLines, 'color'),
  applyAxisLabelHidden: setOfAxis(axisLabel, 'hidden'),
  applyAxisLabelRotate: setOfAxis(axisLabel, 'rotate'),
  applyAxisLabelFontFamily: setOfAxis(axisText, 'fontFamily'),
  applyAxisLabelFontSize: setOfAxis(axisText, 'fontSize'),
  applyAxisLabelItalic: setOfAxis(axisText, 'italic'),
  applyAxisLabelBold: setOfAxis(axisText, 'bold'),
  applyAxisLabelColor: setOfAxis(axisText, 'color'),

  applyPlotAreaLayoutEnabled: setLayoutEnabled,
  applyPlotAreaLeft: set(layout, 'left'),
  applyPlotAreaTop: set(layout, 'top'),
  applyPlotAreaRight: set(layout, 'right'),
  applyPlotAreaBottom: set(layout, 'bottom'),
}

// Each command becomes two methods of the model: `applyTitleText` runs it, and `invertTitleText` gives the commands
// that will undo it. Callers have its name as a text, so they go through the model's `apply` and `invert`. Charts that
// are only shown do without this file.
for (const [name, command] of Object.entries(chartCommands)) {
  // Properties defined this way can't be enumerated, overwritten or defined anew, so a second
  // definition of the same name on this prototype throws.
  Object.defineProperties(ChartModel.prototype, {
    [name]: {
      // A method and not an arrow function: `this` has to be the model it is called on.
      value(this: ChartModel, ...args: unknown[]) {
        command.apply(this, ...args)
      },
    },
    [inverseName(name)]: {
      // Returns the records as the command gives them, some still without a name.
      value(this: ChartModel, ...args: unknown[]) {
        return command.invert(this, ...args)
      },
    },
  })
}
