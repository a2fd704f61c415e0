/*
 * Holds the font settings of one text in a chart, such as a title or a label. Each getter but the
 * one for underline comes with a fallback that goes through `#getDefault`: first the row that
 * `extra` names in `chartTextStyleDefaults`, then the chart's global text style.
 */
import { own } from '#common/own.ts'
import type { ChartTextStyle } from '../chart-json.ts'
import { isDefined, isString } from '../values.ts'
import { ChartConfigItem } from './config-item.ts'

/**
 * Without underline, `#getDefault` can't be asked for it, and no row can hold it.
 */
type TextStyle = Readonly<Required<Omit<ChartTextStyle, 'underline'>>>

/** By style key; what a row lacks comes from the chart's own text style, "global". */
export const chartTextStyleDefaults: Readonly<Record<string, Partial<TextStyle>>> = {
  title: { fontSize: 16, bold: true },
  subtitle: { fontSize: 13, color: '#7E8082' },
  axisTitle: { bold: true },
  global: { fontFamily: 'Arial', fontSize: 12, italic: false, bold: false, color: '#000000' },
}

export class TextStyleConfig extends ChartConfigItem<ChartTextStyle> {
  static override readonly configName = 'textStyle'
  static override readonly configList = [
    'fontFamily',
    'fontSize',
    'italic',
    'bold',
    'underline',
    'color',
  ]

  readonly getFontFamily = this.getter('fontFamily', () => this.#getDefault('fontFamily'))
  readonly setFontFamily = this.setter<string>('fontFamily')
  readonly getFontSize = this.getter('fontSize', () => this.#getDefault('fontSize'))
  readonly setFontSize = this.setter<number>('fontSize')
  readonly getItalic = this.getter('italic', () => this.#getDefault('italic'))
  readonly setItalic = this.flagSetter('italic')
  readonly getBold = this.getter('bold', () => this.#getDefault('bold'))
  readonly setBold = this.flagSetter('bold')
  /**
   * Null, not false, tells that nothing is stored.
   */
  readonly getUnderline = this.getter<boolean | null>('underline', null)
  readonly getColor = this.getter('color', () => this.#getDefault('color'))
  readonly setColor = this.setter<string>('color')

  /**
   * With `extra` "title", `fontSize` gives 16 from the row, while `color` isn't there and comes
   * from the global style. The "global" row must keep all five keys: a style with that `extra`
   * then ends here and doesn't ask the global style, which may be itself.
   */
  #getDefault<Key extends keyof TextStyle>(key: Key): TextStyle[Key] {
    const defaults = isString(this.extra) ? own(chartTextStyleDefaults, this.extra) : undefined
    const value = defaults?.[key]
    if (isDefined(value)) return value
    return this.getChartInfo().ensureGlobalTextStyle().getValue(key) as TextStyle[Key]
  }
}
