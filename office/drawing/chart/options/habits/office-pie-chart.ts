import type { GridComponentOption } from 'echarts/components'
import { clamp } from 'es-toolkit'
import { startOfText } from '#common/text/code-points.ts'
import { toRadians } from '../../../math/angles.ts'
import { isSetInside, type LabelConfig } from '../../config/label.ts'
import type { SeriesConfig } from '../../config/series.ts'
import { LABEL_POSITION } from '../../config/vocabulary.ts'
import { getLabelGround, getPlotGround, labelPadding } from '../filling.ts'
import { placeLabelsAround } from '../labels-around.ts'
import { closeBy, labelGap, labelLine, placeLabelsBeside } from '../labels-beside.ts'
import type { LabelOptions } from '../library-options.ts'
import { breakLines, getWidestWord } from '../measure-lines.ts'
import { isRing, PieChartOptionConverter } from '../pie-chart.ts'
import { mostSlices, type PieSlice, sizesOf } from '../pie-slices.ts'
import type { PieShape } from '../slice-label-places.ts'
import { type PieRoom, type SliceLabel, toShape } from '../slice-labels.ts'
import { type TextOptions, toTextOptions } from '../text-options.ts'
import { findRoomAround } from './office-frame.ts'

/** Labels of pies with more slices aren't measured: the library then breaks them anywhere. */
const mostMeasured = 100

/** In a label, a longer name of a slice is cut: it would cover the chart. */
const mostNameLetters = 60

/** Pies of office files may have several rings around each other, and a pie over them. Their labels are measured. */
export class OfficePieOptionConverter extends PieChartOptionConverter {
  protected override get mostRings(): number {
    const most = Math.floor(mostSlices / Math.max(1, this.categories.length))
    // Joined slices have the sizes of the first ring alone.
    return this.joined.size ? 1 : Math.max(1, most)
  }

  /** The largest radius, but at least half of `most`, that leaves room for every word of the labels beside the pie. */
  protected override fitRadius(most: number, room: number): number {
    const settings = this.model.ensurePieSeries()
    const label = settings.ensureLabel()
    const slices = this.getSlices(0)
    if (!this.showsLabels(label) || isSetInside(label) || slices.length > mostMeasured) return most
    if (isFullCircle(sizesOf(slices))) return most
    const style = toTextOptions(label.ensureTextStyle())
    const inside = this.placeInnerLabels(slices, settings, most)
    const beside = this.writeLabels(slices, label).filter((_, at) => !inside[at])
    const longest = getWidestWord(beside, style)
    const { length, length2 } = labelLine
    return longest ? clamp(room - longest - length - length2 - 2 * labelGap, most / 2, most) : most
  }

  protected override getGround(): GridComponentOption | undefined {
    return getPlotGround(this.model.ensurePlotArea())
  }

  protected override standsInside(label: LabelConfig): boolean {
    return isSetInside(label)
  }

  protected override standsAtEdge(label: LabelConfig, settings: SeriesConfig): boolean {
    return !isRing(settings) && label.getPosition() === LABEL_POSITION.INSIDE_END
  }

  protected override nameSlice(name: string): string {
    return name.length > mostNameLetters ? `${startOfText(name, mostNameLetters).trimEnd()}…` : name
  }

  protected override placeOuterLabels(
    shownSlices: readonly PieSlice[],
    settings: SeriesConfig,
    radius: number,
    room: PieRoom,
  ): SliceLabel[] {
    const label = settings.ensureLabel()
    if (shownSlices.length > mostMeasured || !this.showsLabels(label) || isSetInside(label))
      return []
    const style = toTextOptions(label.ensureTextStyle())
    const texts = this.writeLabels(shownSlices, label)
    const sizes = sizesOf(shownSlices)
    const shape = toShape(settings, radius)
    if (isFullCircle(sizes)) {
      return texts.map((text, at) => ({
        label: sizes[at] ? placeBelow(text, style, shape, room.aside) : { show: false },
        labelLine: { show: false },
      }))
    }
    const slices = sizes.map((size, at) => ({ size, label: texts[at]! }))
    const inside = this.placeInnerLabels(shownSlices, settings, radius)
    const around = settings.getExplosion()
      ? []
      : placeLabelsAround(slices, style, shape, {
          aside: room.aside,
          upright: room.upright + findRoomAround(this.model),
          padding: getLabelGround(label) ? labelPadding : 0,
          isInside: at => inside[at] !== undefined,
        })
    return placeLabelsBeside(slices, style, shape, room.aside).map(({ text, line }, at) => {
      const offset = around[at]
      return offset
        ? labelAt(offset, texts[at]!)
        : { label: { formatter: () => text, overflow: 'none' }, labelLine: line }
    })
  }
}

/** A label without a line, `offset` px from the middle of the slice. */
function labelAt(offset: [x: number, y: number], text: string): SliceLabel {
  return {
    label: { position: 'inside', offset, formatter: () => text, overflow: 'none' },
    labelLine: { show: false },
  }
}

/** Whether a single slice is the whole pie. */
const isFullCircle = (sizes: readonly number[]): boolean => sizes.filter(Boolean).length === 1

/** The label of such a slice stands below the middle of the pie. */
function placeBelow(
  text: string,
  style: TextOptions,
  { radius, firstAngle }: PieShape,
  room: number,
): LabelOptions {
  const lines = breakLines(text, style, 2 * room)
  const toMiddle = closeBy + (lines.length * style.fontSize) / 2
  // Offsets count from the middle of the slice: half a turn from where it begins, and half way to the edge.
  const angle = toRadians(firstAngle)
  const distance = radius / 2
  return {
    position: 'inside',
    offset: [distance * Math.sin(angle), radius + toMiddle - distance * Math.cos(angle)],
    formatter: () => lines.join('\n'),
    overflow: 'none',
  }
}
