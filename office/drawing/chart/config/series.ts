import { isNumber, type JsonRecord, trimArray } from '../values.ts'
import { type ConfigKey, finite, flag, plain } from './config-keys.ts'
import { part } from './config-parts.ts'
import { defineConfigItem } from './define-config-item.ts'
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

type PieColors = readonly (string | null | undefined)[]

const pieColors: ConfigKey<PieColors | null> = {
  fallback: null,
  store(value) {
    const colors: unknown[] = Array.isArray(value) ? trimArray([...value]) : []
    return colors.length ? colors : null
  },
}

export class SeriesConfig extends defineConfigItem('series', {
  parts: {
    label: part<LabelConfig>('label'),
    marker: part<MarkerConfig>('marker'),
    lineStyle: part<LineStyleConfig>('lineStyle'),
  },
  keys: {
    type: plain<ChartType>(DEFAULT.TYPE),
    color: plain(''),
    axis2: flag(false),
    smooth: flag(false),
    opacity: finite(0.2),
    holeSize: plain(0),
    pieColors,
    pieBorderColor: plain('#FFFFFF00'),
  },
  aliases: {
    rightAxis: 'axis2',
    lineSmooth: 'smooth',
    areaOpacity: 'opacity',
    pieHoleSize: 'holeSize',
  },
}) {
  /** its place in the list of series */
  get index(): number {
    return isNumber(this.extra) ? this.extra : 0
  }

  /** The colour of one slice, null while the pie stores none; without an index the whole list. */
  getPieColor(index: number, raw?: boolean): string | null
  getPieColor(): PieColors | null
  getPieColor(index?: number): PieColors | string | null {
    const colors = this.getPieColors(true)
    if (!Array.isArray(colors)) return null
    if (!isNumber(index)) return colors
    return colors[index] || paletteColor(this.getChartInfo().getSeriesThemeColors(), index)
  }

  setPieColor(index: unknown, color: unknown): boolean {
    if (!isNumber(index)) return this.setValue('pieColors', color)
    const colors = [...(this.getPieColor() ?? [])]
    colors[index] = color as string | null
    return this.setPieColors(colors)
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

  protected override defaultOf(key: string): unknown {
    const model = this.getChartInfo()
    if (key === 'color') return paletteColor(model.getSeriesThemeColors(), this.index)
    if (key !== 'type') return super.defaultOf(key)
    const type = model.ensureChart().getType()
    return type === CHART_TYPE.HYBRID ? CHART_TYPE.BAR : type
  }
}

/** Older charts store only whether there are markers. */
export class MarkerConfig extends defineConfigItem('marker', {
  keys: { symbol: plain<MarkerSymbol>(DEFAULT.MARKER_SYMBOL), size: finite(5) },
}) {
  protected override readRaw(raw: unknown): JsonRecord | null {
    return raw === false ? { symbol: MARKER_SYMBOL.NONE } : super.readRaw(raw)
  }
}

export class LineStyleConfig extends defineConfigItem('lineStyle', {
  keys: { type: plain<LineDash>(DEFAULT.LINE_DASH), width: finite(2) },
}) {}
