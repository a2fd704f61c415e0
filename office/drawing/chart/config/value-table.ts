import type { ChartValueTableJson } from '../chart-json.ts'
import { ChartConfigItem } from './config-item.ts'
import type { TextStyleConfig } from './text-style.ts'

/** The values of a chart, written below its plot area. Only charts that store one have it. */
export class ValueTableConfig extends ChartConfigItem<ChartValueTableJson> {
  static override readonly configName = 'valueTable'
  static override readonly configList = [
    'hasKeys',
    'hasRowLines',
    'hasColumnLines',
    'hasOutline',
    'lineColor',
    'series',
  ]
  static override readonly subConfigList = ['textStyle']

  /** The colours of the series stand beside their names. */
  readonly getHasKeys = this.getter('hasKeys', false)
  readonly getHasRowLines = this.getter('hasRowLines', false)
  readonly getHasColumnLines = this.getter('hasColumnLines', false)
  readonly getHasOutline = this.getter('hasOutline', false)
  readonly getLineColor = this.getter<string | null>('lineColor', null)
  /** The places of the series that it lists, in its own order. */
  readonly getSeries = this.getter<readonly unknown[] | null>('series', null)

  readonly getTextStyle = this.itemGetter<TextStyleConfig>('textStyle')
  readonly ensureTextStyle = this.itemMaker<TextStyleConfig>('textStyle')
}
