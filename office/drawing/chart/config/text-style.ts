import { own } from '#common/own.ts'
import { isString, type JsonRecord } from '../values.ts'
import { flag, plain } from './config-keys.ts'
import { defineConfigItem } from './define-config-item.ts'

/** By style key; what a row lacks comes from the chart's own text style, "global". */
export const chartTextStyleDefaults: Readonly<Record<string, JsonRecord>> = {
  title: { fontSize: 16, bold: true },
  subtitle: { fontSize: 13, color: '#7E8082' },
  axisTitle: { bold: true },
  global: { fontFamily: 'Arial', fontSize: 12, italic: false, bold: false, color: '#000000' },
}

export class TextStyleConfig extends defineConfigItem('textStyle', {
  keys: {
    fontFamily: plain(''),
    fontSize: plain(0),
    italic: flag(false),
    bold: flag(false),
    color: plain(''),
  },
}) {
  protected override defaultOf(key: string): unknown {
    const defaults = isString(this.extra) && own(chartTextStyleDefaults, this.extra)
    if (defaults && Object.hasOwn(defaults, key)) return defaults[key]
    return this.getChartInfo().ensureGlobalTextStyle().getValue(key)
  }
}
