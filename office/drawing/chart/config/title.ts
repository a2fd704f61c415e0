import { isString, type JsonRecord } from '../values.ts'
import { flag, plain } from './config-keys.ts'
import { part } from './config-parts.ts'
import { defineConfigItem } from './define-config-item.ts'
import type { TextStyleConfig } from './text-style.ts'

/** A title of the chart or of an axis. Older charts store no more than its text. */
export class TitleConfig extends defineConfigItem('title', {
  parts: { textStyle: part<TextStyleConfig>('textStyle') },
  keys: { hidden: flag(false), text: plain('') },
}) {
  protected override readRaw(raw: unknown): JsonRecord | null {
    return isString(raw) ? { text: raw } : super.readRaw(raw)
  }

  /** Its text takes the defaults of the title's own kind. */
  protected override styleKeyOf(): unknown {
    return this.extra
  }
}
