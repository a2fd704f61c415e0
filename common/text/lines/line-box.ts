import { pxFromPt } from '#common/css-units.ts'
import { type FontStyle, fontSizeInPx } from '#common/fonts/css-font.ts'
import { isRecord } from '#common/is-record.ts'
import type { FontMetrics, TextMeasures } from '../measuring/text-measures.ts'

/**
 * How high the lines of a paragraph are, and where their letters stand, whatever the fonts of this device are like.
 * Who reads a file says so by the attribute `lineBox` of a paragraph or of its style. The page draws exactly that, and
 * the converter measures by it. Without it, or where a paragraph has a `lineHeight` of its own, the fonts decide.
 */
export interface LineBox {
  /** px, also parts of one */
  readonly height: number
  /** px from a line's top to its baseline, on which the letters stand */
  readonly baseline: number
  /**
   * pt of the letters that make lines so high: one with larger letters is higher, and one with only smaller ones lower,
   * in proportion. Without it, all lines are alike.
   */
  readonly size?: number
  /** Lines with only smaller letters are as high as the others. */
  readonly isLeast?: boolean
  /** px at the bottom that only keep lines apart: at the end of a page, they may stand beyond it */
  readonly spacing?: number
  /** px that raised letters, such as the numbers of notes, make a line higher */
  readonly rise?: number
}

/** Undefined for what no line can be. */
export function readLineBox(value: unknown): LineBox | undefined {
  if (!isRecord(value)) return undefined
  const { height, baseline, size, isLeast, spacing, rise } = value
  if (!isLength(height) || height === 0 || !isLength(baseline)) return undefined
  return {
    height,
    baseline,
    ...(isLength(size) && size > 0 && { size }),
    ...(isLeast === true && { isLeast }),
    ...(isLength(spacing) && spacing > 0 && { spacing: Math.min(spacing, height) }),
    ...(isLength(rise) && rise > 0 && { rise }),
  }
}

/** px; no page is higher */
const mostHeight = 10_000

const isLength = (value: unknown): value is number =>
  typeof value === 'number' && value >= 0 && value <= mostHeight

const letterOrDigit = /[\p{L}\p{N}]/u

/**
 * The box of a list's marker, from that of its paragraph. Markers with letters or digits ("1.") make a line higher where they are
 * larger than its text. Mere signs ("•") don't: they may stand in for those of a missing font, and are drawn larger to look
 * like them. `rise` are the px by which the font that the author saw makes the line higher, where that is known.
 */
export function markerLineBox(
  box: LineBox | undefined,
  marker: string,
  rise = 0,
): LineBox | undefined {
  if (!box || (rise === 0 && (!box.size || letterOrDigit.test(marker)))) return box
  return { height: box.height + rise, baseline: box.baseline + rise }
}

/** px; `letters` is how large those of the line are */
export function lineHeightFor(box: LineBox, letters: number): number {
  return box.height * shareFor(box, letters)
}

/** The same measures, but lines are as high as `box` has them. */
export function measuresInBox(measures: TextMeasures, box: LineBox): TextMeasures {
  const known = new Map<FontStyle['fontSize'], FontMetrics>()
  return {
    measureFont(style) {
      const fontSize = style?.fontSize
      let metrics = known.get(fontSize)
      if (!metrics) {
        metrics = metricsIn(box, fontSize === undefined ? Number.NaN : fontSizeInPx(fontSize))
        known.set(fontSize, metrics)
      }
      return metrics
    },
    getRuler: () => measures.getRuler(),
  }
}

function metricsIn(box: LineBox, letters: number): FontMetrics {
  const { height, baseline, spacing = 0, rise = 0 } = box
  const share = shareFor(box, letters)
  return {
    height: height * share,
    lineBoundingBoxAscent: baseline * share,
    lineBoundingBoxDescent: (height - baseline) * share,
    spacing: spacing * share,
    rise: rise * share,
    // Raised and lowered letters make a line higher by `rise` alone.
    superBaselineAscent: 0,
    subBaselineAscent: 0,
  }
}

/** How high a line is with letters of so many px, in terms of the box. Those of an unknown size (NaN) are what it is made for. */
function shareFor({ size, isLeast }: LineBox, letters: number): number {
  if (!size || Number.isNaN(letters)) return 1
  const share = letters / pxFromPt(size)
  return isLeast ? Math.max(1, share) : share
}
