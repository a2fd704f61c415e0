import { colorOr } from '../colors.ts'
import type { SeriesConfig } from '../config/series.ts'
import { CHART_TYPE } from '../config/vocabulary.ts'
import { getFontHeight } from '../plot-style.ts'
import { ensureString } from '../values.ts'
import {
  ChartOptionConverter,
  type ChartOptions,
  type Options,
  type PreparedSeries,
} from './converter.ts'
import type { ChartFrame } from './frame.ts'
import { getLineOptions } from './line-chart.ts'
import { getMarkerIcon } from './marker.ts'
import { toTextOptions } from './text-style.ts'

/** Lines or areas around a middle, with an axis for each category. */
export class RadarChartOptionConverter extends ChartOptionConverter {
  /** Every category is an axis with a name of its own. */
  protected override get mostPoints(): number {
    return 4000
  }

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    return { ...super.convertPlot(frame), radar: this.#convertAxes(frame) }
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): Options {
    const { data, name, label, ...options } = super.convertSeries(series, config)
    const color = this.getColor(config.index)
    const { lineStyle, ...line } = getLineOptions(config, this.model.ensurePlotArea())
    const isFilled = this.model.ensureChart().getType() === CHART_TYPE.AREA
    return {
      ...options,
      ...line,
      type: 'radar',
      name,
      // Of several series the library would colour all alike.
      data: [{ name, value: data, itemStyle: { color } }],
      lineStyle: { ...(lineStyle as Options), color },
      ...(isFilled && { areaStyle: { color, opacity: config.getAreaOpacity() } }),
    }
  }

  protected override getLegendIcon(position: number): string {
    return getMarkerIcon(this.getSeriesConfig(position))
  }

  #convertAxes({ width, height, bound }: ChartFrame): Options {
    const [names, values] = [this.model.ensureXAxis(), this.model.ensureYAxis()]
    const nameStyle = toTextOptions(names.ensureLabel().ensureTextStyle())
    const [across, down] = [width - bound.left - bound.right, height - bound.top - bound.bottom]
    const scaling = values.ensureScaling()
    const grid = values.ensureMajorGridLines()
    const color = grid.getHidden() ? 'transparent' : colorOr('#CCCCCC', grid.getColor())
    const lineStyle = { color, width: 1 }
    const label = values.ensureLabel()
    const axisLabel = {
      ...toTextOptions(label.ensureTextStyle()),
      show: !label.getHidden(),
      formatter: (value: unknown) => this.format(value, 'y1'),
    }
    return {
      center: [bound.left + across / 2, bound.top + down / 2],
      radius: Math.max(0, Math.min(across, down) / 2 - 1.2 * getFontHeight(nameStyle.fontSize)),
      clockwise: true,
      splitNumber: Number(values.getTickNumber()) || undefined,
      axisName: nameStyle,
      axisNameGap: 8,
      axisLine: { lineStyle },
      splitLine: { lineStyle },
      splitArea: { show: false },
      indicator: this.categories.map((name, at) => ({
        name: ensureString(name),
        min: scaling.getMin() ?? undefined,
        max: scaling.getMax() ?? undefined,
        // The numbers stand at the first one alone.
        ...(at === 0 && { axisLabel }),
      })),
    }
  }
}
