import type { ChartLabelJson } from '../chart-json.ts'
import type { NumberShape } from '../number-shape.ts'
import { GroundConfig } from './ground.ts'
import type { TextStyleConfig } from './text-style.ts'
import { DEFAULT, LABEL_POSITION, type LabelPosition } from './vocabulary.ts'

const innerPositions: ReadonlySet<LabelPosition> = new Set([
  LABEL_POSITION.INSIDE_BASE,
  LABEL_POSITION.INSIDE_CENTER,
  LABEL_POSITION.INSIDE_END,
])

/** Whether the labels are set to stand inside the bars or slices that they belong to. */
export const isSetInside = (label: LabelConfig): boolean => innerPositions.has(label.getPosition())

/**
 * The labels of an axis or of a series' values. `showVal`, `showCat` and `showPercent` count for pies alone: other
 * labels show the value, unless `texts` has something else.
 */
export class LabelConfig extends GroundConfig<ChartLabelJson> {
  static override readonly configName = 'label'
  static override readonly configList = [
    'hidden',
    'position',
    'rotate',
    'showVal',
    'showCat',
    'showPercent',
    'separator',
    'numbers',
    'texts',
    'ownStyles',
    ...GroundConfig.configList,
  ]
  static override readonly subConfigList = ['textStyle']

  readonly getHidden = this.getter('hidden', false)
  readonly setHidden = this.flagSetter('hidden')
  readonly getPosition = this.getter<LabelPosition>('position', DEFAULT.LABEL_POSITION)
  readonly setPosition = this.setter<LabelPosition>('position')
  readonly getRotate = this.getter('rotate', 0)
  readonly setRotate = this.setter<number>('rotate')
  readonly getShowVal = this.getter('showVal', false)
  readonly setShowVal = this.flagSetter('showVal')
  readonly getShowCat = this.getter('showCat', false)
  readonly setShowCat = this.flagSetter('showCat')
  readonly getShowPercent = this.getter('showPercent', false)
  readonly setShowPercent = this.flagSetter('showPercent')

  /** Between the parts of a slice's label. Without one its share stands in brackets. */
  readonly getSeparator = this.getter<string | null>('separator', null)

  /** How numbers are written, where the chart itself says so. */
  readonly getNumbers = this.getter<NumberShape | null>('numbers', null)

  /**
   * By category, instead of the value: a text, nothing where that is empty, a number in the labels' format,
   * or words before a number. Where there is none the value is written.
   */
  readonly getTexts = this.getter<readonly unknown[] | null>('texts', null)

  /** By category: how single labels look otherwise than the others. */
  readonly getOwnStyles = this.getter<readonly unknown[] | null>('ownStyles', null)

  readonly getTextStyle = this.itemGetter<TextStyleConfig>('textStyle')
  readonly ensureTextStyle = this.itemMaker<TextStyleConfig>('textStyle')
}
