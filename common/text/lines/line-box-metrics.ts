import type { FontMetrics } from '../measuring/text-measures.ts'
import type { TextMetricsInfo } from '../measuring/text-metrics-info.ts'

/** px: the least that a web view's layout tells apart. Widths that are added up may miss a place that they reach by less. */
export const tolerance = 1 / 64

/** A placed piece of a line, or the whole line. All in px. */
export interface LineBoxMetrics {
  readonly width: number
  /** the text box's height for a piece, the line box's for a finished line */
  readonly height: number
  /** of the font, above and below the baseline */
  readonly textBoxAscent: number
  readonly textBoxDescent: number
  /** of the font's line box, line height included */
  readonly lineBoxAscent: number
  readonly lineBoxDescent: number
}

/**
 * For a line without a least height, which is only as high as what stands in it. Where all of that is raised, the line ends above its
 * baseline.
 */
export const noLeast: LineBoxMetrics = {
  width: 0,
  height: 0,
  textBoxAscent: 0,
  textBoxDescent: 0,
  lineBoxAscent: Number.NEGATIVE_INFINITY,
  lineBoxDescent: Number.NEGATIVE_INFINITY,
}

export function toInlineMetrics(text: TextMetricsInfo, font: FontMetrics): LineBoxMetrics {
  return {
    width: text.width,
    height: text.height,
    textBoxAscent: text.fontBoundingBoxAscent,
    textBoxDescent: text.fontBoundingBoxDescent,
    lineBoxAscent: font.lineBoundingBoxAscent,
    lineBoxDescent: font.lineBoundingBoxDescent,
  }
}

export function normalizeLineBoxMetrics(
  metrics?: Partial<Omit<LineBoxMetrics, 'height'>> | null,
): LineBoxMetrics {
  const textBoxAscent = metrics?.textBoxAscent ?? 0
  const textBoxDescent = metrics?.textBoxDescent ?? 0
  return {
    width: metrics?.width ?? 0,
    height: textBoxAscent + textBoxDescent,
    textBoxAscent,
    textBoxDescent,
    lineBoxAscent: metrics?.lineBoxAscent ?? 0,
    lineBoxDescent: metrics?.lineBoxDescent ?? 0,
  }
}

/** Two pieces side by side. */
export function mergeLineBoxMetrics(a: LineBoxMetrics, b: LineBoxMetrics): LineBoxMetrics {
  const textBoxAscent = Math.max(a.textBoxAscent, b.textBoxAscent)
  const textBoxDescent = Math.max(a.textBoxDescent, b.textBoxDescent)
  return {
    width: a.width + b.width,
    height: textBoxAscent + textBoxDescent,
    textBoxAscent,
    textBoxDescent,
    lineBoxAscent: Math.max(a.lineBoxAscent, b.lineBoxAscent),
    lineBoxDescent: Math.max(a.lineBoxDescent, b.lineBoxDescent),
  }
}
