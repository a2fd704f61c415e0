/*
 * Finds the colours that single bars and single marks on a line have of their own, and passes them
 * to the chart library as functions that are called with a drawn value. The dataIndex in such a
 * call counts drawn categories alone, so categoryIndexes turns it into the index under which
 * colours and values are kept. What is no paint colour falls back to the usual look of the series.
 */
import { isPaintColor } from '../../paint-color.ts'
import type { SeriesConfig } from '../config/series.ts'
import { type LinearGradient, toLinearGradient } from '../gradient.ts'
import { ChartOptionConverter } from './converter.ts'
import { getBorder, getPointGradient } from './filling.ts'
import type { ItemStyle, SeriesOptions, ShownValue } from './library-options.ts'
import { getPointMarkers } from './marker.ts'

/** Gives single bars, and single marks on a line, the looks that the chart has for them. */
export abstract class PointStyleConverter extends ChartOptionConverter {
  protected getBarStyle(config: SeriesConfig): ItemStyle {
    const border = getBorder(config)
    if (!Array.isArray(config.getPointColors()) && !config.getNegativeColor()) return border
    const colorAt = ({ dataIndex }: ShownValue) => this.getBarColor(config, dataIndex)
    return { ...border, color: colorAt }
  }

  protected getBarColor(config: SeriesConfig, position: number): string | LinearGradient {
    const index = this.categoryIndexes[position]!
    const isNegative = Number(this.model.getSeriesVal(config.index, index)) < 0
    // An own colour comes before the negative one, which is asked for only where the entry is null
    // or undefined. An entry that is set but is no paint colour leads to the usual look, even for
    // a value of -5.
    const color =
      config.getPointColors()?.[index] ?? (isNegative ? config.getNegativeColor() : undefined)
    const usual = toLinearGradient(config.getGradient()) ?? this.getColor(config.index)
    return getPointGradient(config, index) ?? (isPaintColor(color) ? color : usual)
  }

  /** Single marks on a line may stand out. */
  protected colorMarks(options: SeriesOptions, config: SeriesConfig): SeriesOptions {
    const hasLabels = options.label !== undefined
    const line = { ...options, ...getPointMarkers(config, this.categoryIndexes, hasLabels) }
    const colors = config.getPointColors()
    if (!Array.isArray(colors)) return line
    const usual = this.getColor(config.index)
    const ofMarks = line.itemStyle?.color
    // A function can't serve as one fixed colour for the other marks, so the series colour takes
    // its place.
    const usualMark = typeof ofMarks === 'function' ? usual : (ofMarks ?? usual)
    const color = ({ dataIndex }: ShownValue) => {
      const own = colors[this.categoryIndexes[dataIndex]!]
      return isPaintColor(own) ? own : usualMark
    }
    return {
      ...line,
      itemStyle: { ...line.itemStyle, color },
      lineStyle: { color: usual, ...line.lineStyle },
    }
  }
}
