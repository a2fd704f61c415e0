import type { ChartTitleJson } from '../chart-json.ts'
import { isString, type JsonRecord } from '../values.ts'
import { ChartConfigItem } from './config-item.ts'
import type { TextStyleConfig } from './text-style.ts'

/** A title of the chart or of an axis. Older charts store no more than its text. */
export class TitleConfig extends ChartConfigItem<ChartTitleJson> {
  static override readonly configName = 'title'
  static override readonly configList = ['hidden', 'text']
  static override readonly subConfigList = ['textStyle']

  readonly getHidden = this.getter('hidden', false)
  readonly setHidden = this.flagSetter('hidden')
  readonly getText = this.getter('text', '')
  readonly setText = this.setter<string>('text')

  readonly getTextStyle = this.itemGetter<TextStyleConfig>('textStyle')
  /** Has the defaults of the title's own kind. */
  readonly ensureTextStyle = this.itemMaker<TextStyleConfig>('textStyle', 'textStyle', this.extra)

  protected override readRaw(raw: unknown): JsonRecord | null {
    return isString(raw) ? { text: raw } : super.readRaw(raw)
  }
}
