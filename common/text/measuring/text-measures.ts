import type { FontStyle } from '../../fonts/css-font.ts'
import { type TextStyle, toCanvasTextStyle } from './canvas-text-style.ts'
import { TextMetricsInfo } from './text-metrics-info.ts'
import type { TextRuler } from './text-ruler.ts'

/** How a font stands in a line. All in px. */
export interface FontMetrics {
  /** of a line box with this font alone */
  readonly height: number
  /** from the line's top down to the baseline */
  readonly lineBoundingBoxAscent: number
  readonly lineBoundingBoxDescent: number
  /** what of the descent only keeps lines apart, where that is known */
  readonly spacing?: number
  /** by how much superscripts reach above the ascent, where that is known */
  readonly rise?: number
  /** how far the baseline of superscripts lies above the usual one */
  readonly superBaselineAscent: number
  /** how far that of subscripts lies above it: negative, as it lies below */
  readonly subBaselineAscent: number
}

/** What breaking lines has to know of fonts. A page asks its own layout, a worker has none (`canvas-measures.ts`). */
export interface TextMeasures {
  measureFont(style?: FontStyle | null): FontMetrics
  /** Null where there are no canvases. Whoever uses it sets its style first. */
  getRuler(): TextRuler | null
}

export function measureTextIn(
  measures: TextMeasures,
  text: string,
  style?: TextStyle | null,
): TextMetricsInfo {
  const ruler = measures.getRuler()
  if (!ruler) return new TextMetricsInfo()
  ruler.setStyle(toCanvasTextStyle(style))
  return ruler.measure(text)
}
