import { ChartConfigItem } from './config-item.ts'
import type { TextStyleConfig } from './text-style.ts'
import { DEFAULT, type LegendPosition } from './vocabulary.ts'

export class LegendConfig extends ChartConfigItem {
  static override readonly configName = 'legend'
  static override readonly configList = ['hidden', 'position']
  static override readonly subConfigList = ['textStyle']

  readonly getHidden = this.getter('hidden', false)
  readonly setHidden = this.flagSetter('hidden')
  readonly getPosition = this.getter<LegendPosition>('position', DEFAULT.LEGEND_POSITION)
  readonly setPosition = this.setter<LegendPosition>('position')

  readonly getTextStyle = this.itemGetter<TextStyleConfig>('textStyle')
  readonly ensureTextStyle = this.itemMaker<TextStyleConfig>('textStyle')
}
