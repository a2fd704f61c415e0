import { flag, plain } from './config-keys.ts'
import { part } from './config-parts.ts'
import { defineConfigItem } from './define-config-item.ts'
import type { TextStyleConfig } from './text-style.ts'
import { DEFAULT, type LegendPosition } from './vocabulary.ts'

export class LegendConfig extends defineConfigItem('legend', {
  parts: { textStyle: part<TextStyleConfig>('textStyle') },
  keys: { hidden: flag(false), position: plain<LegendPosition>(DEFAULT.LEGEND_POSITION) },
}) {}
