import { sum } from 'es-toolkit'
import type { LabelConfig } from '../config/label.ts'
import type { SeriesConfig } from '../config/series.ts'
import { LABEL_POSITION } from '../config/vocabulary.ts'
import { writeNumber } from '../number-shape.ts'
import { getLabelGround } from './filling.ts'
import type { LabelOptions, ShownValue } from './library-options.ts'
import { removeNamePrefix } from './name-prefix.ts'
import { type PieSlice, SliceOptionConverter, sizesOf } from './pie-slices.ts'
import { breakSliceLabel, type PieShape, placeSliceLabels } from './slice-label-places.ts'
import { toTextOptions } from './text-options.ts'

/** The label of a slice, and the line that leads to it. */
export interface SliceLabel {
  readonly label: LabelOptions
  readonly labelLine: object
}

/** px from the middle of a pie */
export interface PieRoom {
  /** to either side of the chart */
  readonly aside: number
  /** up and down, to where the chart has its labels */
  readonly upright: number
}

export const toShape = (settings: SeriesConfig, radius: number): PieShape => ({
  radius,
  firstAngle: Number(settings.getFirstAngle()) || 0,
  isBackwards: settings.getIsBackwards(),
})

/** Writes what stands at the slices, and chooses for each whether that is inside or beside the pie. */
export abstract class SliceLabelConverter extends SliceOptionConverter {
  protected showsLabels(label: LabelConfig): boolean {
    const isAsked = label.getShowCat() || label.getShowVal() || label.getShowPercent()
    return isAsked && !this.isCrowded
  }

  protected standsInside(_label: LabelConfig): boolean {
    return false
  }

  /** Whether labels stay inside, at the edge of the pie, also in slices without the room. */
  protected standsAtEdge(_label: LabelConfig, _settings: SeriesConfig): boolean {
    return false
  }

  /** The name of a slice, as its label writes it. */
  protected nameSlice(name: string): string {
    return name
  }

  /** What places the labels beside the pie one by one, each with its line. */
  protected placeOuterLabels(
    _slices: readonly PieSlice[],
    _settings: SeriesConfig,
    _radius: number,
    _room: PieRoom,
  ): readonly SliceLabel[] {
    return []
  }

  /** What the label of a slice has of its own: it stands inside where there is room for it, else beside the pie. */
  protected chooseLabel(
    label: LabelConfig,
    at: number,
    inside: LabelOptions | undefined,
    beside: SliceLabel | undefined,
  ): Partial<SliceLabel> {
    const hidden = { show: false }
    // Where no slices are joined, none is too small for a label.
    const size = this.joined.get(this.categoryIndexes[at]!) ?? this.leastLabelled
    if (size < this.leastLabelled) return { label: hidden, labelLine: hidden }
    const own = this.getOwnText(label, at)
    // An empty label would keep its line.
    if (own?.text === '' && own.value === undefined) return { labelLine: hidden }
    return inside ? { label: inside } : { ...beside }
  }

  protected convertSliceLabel(label: LabelConfig, radius: number): LabelOptions {
    const standsInside = this.standsInside(label)
    const style = toTextOptions(label.ensureTextStyle())
    const formatter = (shown: ShownValue) => {
      const text = this.#writeSliceLabel(label, shown)
      return standsInside ? breakSliceLabel(text, style, radius) : text
    }
    return {
      ...style,
      ...getLabelGround(label),
      show: this.showsLabels(label),
      formatter,
      overflow: 'break',
      ...(standsInside && { position: 'inside' }),
    }
  }

  #writeSliceLabel(
    label: LabelConfig,
    { name, value, percent = 0, dataIndex }: ShownValue,
  ): string {
    const own = this.getOwnText(label, dataIndex)
    if (own && own.value === undefined) return own.text
    const showsValue = label.getShowVal()
    const numbers = label.getNumbers()
    const separator = label.getSeparator()
    const parts: string[] = []
    // Rounded here, as the library adjusts its own percentages until their sum is 100.
    const share = (!showsValue && writeNumber(percent / 100, numbers)) || `${Math.round(percent)}%`
    if (label.getShowCat()) parts.push(this.nameSlice(removeNamePrefix(name)))
    if (showsValue) parts.push(this.formatLabelValue(value, 'y1', numbers))
    if (label.getShowPercent()) {
      parts.push(parts.length > 0 && separator === null ? `(${share})` : share)
    }
    return (own?.text ?? '') + parts.join(separator ?? ' ')
  }

  /** The labels that stand inside their slices: all where the chart wants them there, else those that have the room. */
  protected placeInnerLabels(
    shownSlices: readonly PieSlice[],
    settings: SeriesConfig,
    radius: number,
  ): (LabelOptions | undefined)[] {
    const label = settings.ensureLabel()
    if (!this.showsLabels(label)) return []
    const staysInside = this.standsAtEdge(label, settings)
    if (!staysInside && label.getPosition() !== LABEL_POSITION.BEST_FIT) return []
    const style = toTextOptions(label.ensureTextStyle())
    const texts = this.writeLabels(shownSlices, label)
    const slices = sizesOf(shownSlices).map((size, at) => {
      return { size, label: breakSliceLabel(texts[at]!, style, radius) }
    })
    const places = placeSliceLabels(slices, style, toShape(settings, radius), staysInside)
    return places.map((offset, at) => {
      return offset && { position: 'inside', offset, formatter: () => slices[at]!.label }
    })
  }

  protected writeLabels(slices: readonly PieSlice[], label: LabelConfig): string[] {
    const sizes = sizesOf(slices)
    const whole = sum(sizes) || 1
    return slices.map(({ name, value }, dataIndex) => {
      const percent = (sizes[dataIndex]! / whole) * 100
      return this.#writeSliceLabel(label, { name, value, percent, dataIndex })
    })
  }
}
