import type { ChartMarkerJson, ChartSeriesJson, LineStyleJson } from '../chart-json.ts'
import { unseenColor } from '../colors.ts'
import type { ChartGradient } from '../gradient.ts'
import type { NumberShape } from '../number-shape.ts'
import { isNumber, type JsonRecord, trimArray } from '../values.ts'
import { ChartConfigItem } from './config-item.ts'
import { FramedConfig } from './ground.ts'
import type { LabelConfig } from './label.ts'
import { paletteColor } from './palette.ts'
import {
  CHART_TYPE,
  type ChartType,
  DEFAULT,
  type LineDash,
  MARKER_SYMBOL,
  type MarkerSymbol,
} from './vocabulary.ts'

/** Of single bars or slices, by category */
type PointColors = readonly (string | null | undefined)[]

export class SeriesConfig extends FramedConfig<ChartSeriesJson> {
  static override readonly configName = 'series'
  static override readonly configList = [
    'type',
    'axis2',
    'stacked',
    'color',
    'gradient',
    'opacity',
    'smooth',
    'joinsGaps',
    'pointColors',
    'negativeColor',
    'pointMarkers',
    'pointGradients',
    'pointSizes',
    'holeSize',
    'pieColors',
    'pieBorderColor',
    'sliceBorders',
    'firstAngle',
    'isBackwards',
    'explosion',
    'explodedSlices',
    'linePieces',
    'curve',
    'tableNumbers',
    'tableValues',
    ...FramedConfig.configList,
  ]
  static override readonly subConfigList = ['label', 'marker', 'lineStyle']

  readonly getType = this.getter('type', () => this.#getDefaultType())
  readonly setType = this.setter<ChartType>('type')
  readonly getAxis2 = this.getter('axis2', false)
  readonly setAxis2 = this.flagSetter('axis2')
  /** It stands on the others of its kind, in a chart where not all series do. */
  readonly getStacked = this.getter('stacked', false)

  readonly getColor = this.getter('color', () => this.#getPaletteColor(this.index))
  readonly setColor = this.setter<string>('color')
  /** Drawn instead of the colour, which stands for it wherever there is room for one only. */
  readonly getGradient = this.getter<ChartGradient | null>('gradient', null)
  /** Of an area. The points of scatter charts are solid where none is stored. */
  readonly getOpacity = this.getter('opacity', 0.2)
  readonly setOpacity = this.numberSetter('opacity')
  readonly getSmooth = this.getter('smooth', false)
  readonly setSmooth = this.flagSetter('smooth')

  /** Its line goes on where it lacks a value. */
  readonly getJoinsGaps = this.getter('joinsGaps', false)

  /** Of single bars, by category; the others have the colour of the series. */
  readonly getPointColors = this.getter<PointColors | null>('pointColors', null)
  /** Of bars below zero that have none of their own. */
  readonly getNegativeColor = this.getter<string | null>('negativeColor', null)
  /** Of single points on a line, by category: symbols and sizes that differ from the others. */
  readonly getPointMarkers = this.getter<readonly unknown[] | null>('pointMarkers', null)
  /** Of single bars and slices, by category. */
  readonly getPointGradients = this.getter<readonly unknown[] | null>('pointGradients', null)
  readonly setPointGradients = this.setter<readonly unknown[]>('pointGradients')
  /** Of bubbles, by category: shares of the diameter that the largest one usually has. */
  readonly getPointSizes = this.getter<readonly unknown[] | null>('pointSizes', null)

  /** The diameter of the hole of a ring, in percent of the ring's. */
  readonly getHoleSize = this.getter('holeSize', 0)
  readonly setHoleSize = this.setter<number>('holeSize')
  readonly getPieColors = this.getter<PointColors | null>('pieColors', null)
  readonly getPieBorderColor = this.getter('pieBorderColor', unseenColor)
  readonly setPieBorderColor = this.setter<string>('pieBorderColor')
  /** By category: those of slices that differ from the others. */
  readonly getSliceBorders = this.getter<readonly unknown[] | null>('sliceBorders', null)
  /** Degrees from the top to where the first slice begins, clockwise. */
  readonly getFirstAngle = this.getter('firstAngle', 0)
  /** The slices follow each other against the clock. */
  readonly getIsBackwards = this.getter('isBackwards', false)
  /** How far slices stand off from the middle, in percent of the radius: all, or those of some categories. */
  readonly getExplosion = this.getter('explosion', 0)
  readonly getExplodedSlices = this.getter<readonly unknown[] | null>('explodedSlices', null)

  /** By category: what the line looks like on its way there. */
  readonly getLinePieces = this.getter<readonly unknown[] | null>('linePieces', null)
  /** Drawn instead of the values: places among the categories, counted from 0, with what is there. */
  readonly getCurve = this.getter<readonly unknown[] | null>('curve', null)

  /** How the table of values writes them. */
  readonly getTableNumbers = this.getter<NumberShape | null>('tableNumbers', null)
  /** By category: what it shows where the chart draws shares. */
  readonly getTableValues = this.getter<readonly unknown[] | null>('tableValues', null)

  readonly getLabel = this.itemGetter<LabelConfig>('label')
  readonly ensureLabel = this.itemMaker<LabelConfig>('label')
  readonly getMarker = this.itemGetter<MarkerConfig>('marker')
  readonly ensureMarker = this.itemMaker<MarkerConfig>('marker')
  readonly getLineStyle = this.itemGetter<LineStyleConfig>('lineStyle')
  readonly ensureLineStyle = this.itemMaker<LineStyleConfig>('lineStyle')

  // Settings under the names that single kinds of charts have for them.
  readonly getRightAxis = this.getAxis2
  readonly setRightAxis = this.setAxis2
  readonly getAreaOpacity = this.getOpacity
  readonly setAreaOpacity = this.setOpacity
  readonly getLineSmooth = this.getSmooth
  readonly setLineSmooth = this.setSmooth
  readonly getPieHoleSize = this.getHoleSize
  readonly setPieHoleSize = this.setHoleSize

  /** its place in the list of series */
  get index(): number {
    return isNumber(this.extra) ? this.extra : 0
  }

  /** Anything but a list with colours removes the key. */
  setPieColors(colors: unknown): boolean {
    const list: unknown[] = Array.isArray(colors) ? trimArray([...colors]) : []
    return this.setConfig('pieColors', list.length ? list : null)
  }

  /** The colour of one slice, null while the pie stores none; without an index the whole list. `raw` changes nothing. */
  getPieColor(index: number, raw?: boolean): string | null
  getPieColor(): PointColors | null
  getPieColor(index?: number): PointColors | string | null {
    const colors = this.getPieColors()
    if (!Array.isArray(colors)) return null
    if (!isNumber(index)) return colors
    return colors[index] || this.#getPaletteColor(index)
  }

  /** Without an index, `color` is the list of all. */
  setPieColor(index: unknown, color: unknown): boolean {
    if (!isNumber(index)) return this.setPieColors(color)
    const colors = this.getPieColor() ?? []
    const length = Math.max(colors.length, index + 1)
    return this.setPieColors(
      Array.from({ length }, (_, at) => (at === index ? color : (colors[at] ?? null))),
    )
  }

  override compute(withData = false): Record<string, unknown> {
    const computed = super.compute(withData)
    if (!withData) return computed
    const model = this.getChartInfo()
    if (model.dataHasCat()) computed.cat = model.getSourceSeriesCat()
    if (model.dataHasTx()) computed.tx = model.getSourceSeriesTx(this.index)
    computed.val = model.getSourceSeriesVal(this.index)
    return computed
  }

  #getDefaultType(): ChartType {
    const type = this.getChartInfo().ensureChart().getType()
    return type === CHART_TYPE.HYBRID ? CHART_TYPE.BAR : type
  }

  #getPaletteColor(index: number): string {
    return paletteColor(this.getChartInfo().getSeriesThemeColors(), index)
  }
}

/** Older charts store only whether there are markers. */
export class MarkerConfig extends ChartConfigItem<ChartMarkerJson> {
  static override readonly configName = 'marker'
  static override readonly configList = ['symbol', 'size', 'color', 'borderColor', 'borderWidth']

  readonly getSymbol = this.getter<MarkerSymbol>('symbol', DEFAULT.MARKER_SYMBOL)
  readonly setSymbol = this.setter<MarkerSymbol>('symbol')
  readonly getSize = this.getter('size', 5)
  readonly setSize = this.numberSetter('size')
  /** inside, where it isn't that of the series */
  readonly getColor = this.getter<string | null>('color', null)
  /** Without one there is no line around a mark. */
  readonly getBorderColor = this.getter<string | null>('borderColor', null)
  readonly getBorderWidth = this.getter('borderWidth', 1)

  protected override readRaw(raw: unknown): JsonRecord | null {
    return raw === false ? { symbol: MARKER_SYMBOL.NONE } : super.readRaw(raw)
  }
}

export class LineStyleConfig extends ChartConfigItem<LineStyleJson> {
  static override readonly configName = 'lineStyle'
  static override readonly configList = ['type', 'width', 'cap']

  readonly getType = this.getter<LineDash>('type', DEFAULT.LINE_DASH)
  readonly setType = this.setter<LineDash>('type')
  readonly getWidth = this.getter('width', 2)
  readonly setWidth = this.numberSetter('width')
  readonly getCap = this.getter<'round' | null>('cap', null)
}
