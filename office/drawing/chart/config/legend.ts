import type { ChartLegendJson } from '../chart-json.ts'
import { GroundConfig } from './ground.ts'
import type { TextStyleConfig } from './text-style.ts'
import { DEFAULT, type LegendPosition } from './vocabulary.ts'

export class LegendConfig extends GroundConfig<ChartLegendJson> {
  static override readonly configName = 'legend'
  static override readonly configList = [
    'hidden',
    'position',
    'isCentered',
    'place',
    'isOver',
    'order',
    'leftOut',
    'listsBars',
    ...GroundConfig.configList,
  ]
  static override readonly subConfigList = ['textStyle']

  readonly getHidden = this.getter('hidden', false)
  readonly setHidden = this.flagSetter('hidden')
  readonly getPosition = this.getter<LegendPosition>('position', DEFAULT.LEGEND_POSITION)
  readonly setPosition = this.setter<LegendPosition>('position')
  /** Beside the plot area it stands in the middle, not at the top. */
  readonly getIsCentered = this.getter('isCentered', false)
  /** Its own place instead: `left`, `top` and, where it has one, `width`, in shares of the chart. */
  readonly getPlace = this.getter<unknown>('place', null)
  /** It lies over the plot area, which leaves it no room. */
  readonly getIsOver = this.getter('isOver', false)
  /** The places of the series that it names, where they aren't listed one after the other. */
  readonly getOrder = this.getter<readonly unknown[] | null>('order', null)
  /** It names the bars of a single series. */
  readonly getListsBars = this.getter('listsBars', false)
  /** The places of the series or slices that it doesn't name. */
  readonly getLeftOut = this.getter<readonly unknown[] | null>('leftOut', null)

  readonly getTextStyle = this.itemGetter<TextStyleConfig>('textStyle')
  readonly ensureTextStyle = this.itemMaker<TextStyleConfig>('textStyle')
}
