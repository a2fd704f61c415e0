import { flag, plain } from './config-keys.ts'
import { part } from './config-parts.ts'
import { defineConfigItem } from './define-config-item.ts'
import type { TextStyleConfig } from './text-style.ts'
import { DEFAULT, type LabelPosition } from './vocabulary.ts'

/** The labels of an axis or of a series' values. What a label shows is asked for pies alone. */
export class LabelConfig extends defineConfigItem('label', {
  parts: { textStyle: part<TextStyleConfig>('textStyle') },
  keys: {
    hidden: flag(false),
    position: plain<LabelPosition>(DEFAULT.LABEL_POSITION),
    rotate: plain(0),
    showVal: flag(false),
    showCat: flag(false),
    showPercent: flag(false),
  },
}) {}
