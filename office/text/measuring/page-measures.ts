import type { TextMeasures } from '#common/text/measuring/text-measures.ts'
import { measureFontMetrics } from './font-metrics.ts'
import { getSharedTextRuler } from './text-metrics.ts'

/** Fonts as the page lays them out. */
export const pageMeasures: TextMeasures = {
  measureFont: measureFontMetrics,
  getRuler: getSharedTextRuler,
}
