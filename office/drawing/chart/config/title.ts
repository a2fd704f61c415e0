import type { ChartTitleJson } from '../chart-json.ts'
import { isEmpty, isString, type JsonRecord } from '../values.ts'
import { GroundConfig } from './ground.ts'
import type { TextStyleConfig } from './text-style.ts'

export const showsTitle = (title: TitleConfig): boolean =>
  !title.getHidden() && !isEmpty(title.getText())

/** A title of the chart or of an axis. Older charts store no more than its text. */
export class TitleConfig extends GroundConfig<ChartTitleJson> {
  static override readonly configName = 'title'
  static override readonly configList = [
    'hidden',
    'text',
    'isLevel',
    'top',
    'left',
    ...GroundConfig.configList,
  ]
  static override readonly subConfigList = ['textStyle']

  readonly getHidden = this.getter('hidden', false)
  readonly setHidden = this.flagSetter('hidden')
  readonly getText = this.getter('text', '')
  readonly setText = this.setter<string>('text')
  /** It isn't turned with its axis. */
  readonly getIsLevel = this.getter('isLevel', false)
  /** where a title begins that the file has moved, in shares of the chart's height: the chart's own, or a level one */
  readonly getTop = this.getter<number | null>('top', null)
  /** where a title above or below the plot area begins that the file has moved, in shares of the chart's width */
  readonly getLeft = this.getter<number | null>('left', null)

  readonly getTextStyle = this.itemGetter<TextStyleConfig>('textStyle')
  /** Has the defaults of the title's own kind. */
  readonly ensureTextStyle = this.itemMaker<TextStyleConfig>('textStyle', 'textStyle', this.extra)

  protected override readRaw(raw: unknown): JsonRecord | null {
    return isString(raw) ? { text: raw } : super.readRaw(raw)
  }
}
