import type { LabelConfig } from '../config/label.ts'
import type { SeriesConfig } from '../config/series.ts'
import { LABEL_POSITION, type LabelPosition } from '../config/vocabulary.ts'
import type { FormatAxis } from '../model.ts'
import { type NumberShape, writeNumber } from '../number-shape.ts'
import { isEmpty } from '../values.ts'
import { colorNumbers } from './color-numbers.ts'
import { DrawnDataConverter } from './drawn-data.ts'
import { getLabelGround, letterEdge } from './filling.ts'
import { type LabelText, readLabelText } from './label-text.ts'
import type { LabelPlace, ShownValue, WrittenLabels } from './library-options.ts'
import { styleSingleLabels } from './own-label-styles.ts'
import { toTextOptions } from './text-options.ts'

/** More can't be read, and each takes longer than its point. */
const mostLabels = 4000
/** In the labels of all series together: each letter is drawn with an edge. */
const mostLabelLetters = 40_000

/** Writes the labels of single values, as long as these can be read. */
export abstract class SeriesLabelConverter extends DrawnDataConverter {
  #crowded: boolean | undefined

  /** There are too many labels, or too long ones, to be read or drawn. */
  protected get isCrowded(): boolean {
    this.#crowded ??=
      this.categoryIndexes.length * this.series.length > mostLabels ||
      this.#countLetters() > mostLabelLetters
    return this.#crowded
  }

  #countLetters(): number {
    const places = this.categoryIndexes.map((_, at) => at)
    return this.seriesIndexes.reduce((all, index) => {
      const label = this.model.ensureSeries(index).ensureLabel()
      if (label.getHidden() || !label.getTexts()) return all
      return places.reduce((sum, at) => sum + (this.getOwnText(label, at)?.text.length ?? 0), all)
    }, 0)
  }

  protected convertLabel(label: LabelConfig, config: SeriesConfig): WrittenLabels {
    const position = this.getLabelPosition(label.getPosition(), config)
    const isInside = position.startsWith('inside')
    const ground = getLabelGround(label)
    const outerEdge = ground ? 0 : letterEdge
    const text = toTextOptions(label.ensureTextStyle())
    const write = ({ value, dataIndex }: ShownValue) => this.writeLabel(value, dataIndex, config)
    const ownStyles = label.getOwnStyles()
    const styles = Array.isArray(ownStyles) ? this.categoryIndexes.map(at => ownStyles[at]) : []
    return {
      ...text,
      show: true,
      position,
      ...(label.getRotate() && { rotate: label.getRotate() }),
      ...ground,
      textBorderWidth: isInside ? this.habits.innerEdge : outerEdge,
      textBorderColor: isInside ? 'auto' : this.getBackground(),
      ...styleSingleLabels(colorNumbers(label.getNumbers(), write), styles, text, write),
    }
  }

  /** `position` is that of the category among those that are drawn. */
  protected writeLabel(drawn: unknown, position: number, config: SeriesConfig): string {
    const category = this.categoryIndexes[position]!
    // A gap in a stack is drawn as nothing.
    const isGap = isEmpty(this.model.getSeriesVal(config.index, category))
    if (isGap && !this.habits.labelsGaps) return ''
    const label = config.ensureLabel()
    const { text, value } = this.getOwnText(label, position) ?? { text: '', value: null }
    if (value === undefined) return text
    // A number in a label is the value of the point's cell, where the chart draws another, such as a percentage. It is
    // a copy: the cell itself counts where the chart knows it.
    const written =
      value === null ? drawn : (this.model.getWholeValue(config.index, category) ?? value)
    return text + this.formatLabelValue(written, getValueAxis(config), label.getNumbers())
  }

  /** What the chart has written at a point itself. */
  protected getOwnText(label: LabelConfig, position: number): LabelText | undefined {
    return readLabelText(label.getTexts()?.[this.categoryIndexes[position]!])
  }

  protected getLabelPosition(position: LabelPosition, _config: SeriesConfig): LabelPlace {
    if (position === LABEL_POSITION.RIGHT) return 'right'
    if (position === LABEL_POSITION.BOTTOM) return 'bottom'
    if (position === LABEL_POSITION.INSIDE_CENTER) return this.habits.middlePlace
    return position === LABEL_POSITION.LEFT ? 'left' : 'top'
  }

  /** A label may have a format of its own. */
  protected formatLabelValue(
    value: unknown,
    axis: FormatAxis,
    numbers: NumberShape | null,
  ): string {
    return writeNumber(value, numbers) ?? this.format(value, axis)
  }
}

export function getValueAxis(series: SeriesConfig): FormatAxis {
  return series.getRightAxis() ? 'y2' : 'y1'
}
