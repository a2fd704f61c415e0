/*
 * Turns the items of a paragraph into boxes measured from the baseline. An item's style is first
 * merged over the defaults, and the result is what it is measured in: an object without a text of
 * its own takes the box of its size, while breaks, tabs and other objects take that of a text.
 * Both ways end in one step that shifts raised or lowered pieces. The text box is the piece
 * itself, the line box what its line has to hold.
 */
import { type FontMetrics, measureTextIn, type TextMeasures } from '../measuring/text-measures.ts'
import type { TextMetricsInfo } from '../measuring/text-metrics-info.ts'
import { type DrawingStyle, listAdditionalLineStyles, mergeDrawingStyle } from './drawing-style.ts'
import { getInlineBorder, type InlineItem, type InlineObjectSize } from './inline-items.ts'
import type { LineBoxMetrics } from './line-box-metrics.ts'

export function resolveInlineStyle(
  item: InlineItem,
  options: { readonly defaultStyle?: DrawingStyle | null },
): DrawingStyle | undefined {
  return mergeDrawingStyle(item.style, options.defaultStyle)
}

export function measureTextAndLine(
  measures: TextMeasures,
  text: string,
  style?: DrawingStyle,
): { readonly text: TextMetricsInfo; readonly font: FontMetrics } {
  return { text: measureTextIn(measures, text, style), font: measures.measureFont(style) }
}

/** The box of an item; undefined for texts, which are measured as lines are filled. */
export function measureItem(
  measures: TextMeasures,
  item: InlineItem,
  style?: DrawingStyle,
): LineBoxMetrics | undefined {
  // `GainedRoom` relies on this too: an item with metrics is more than text to it, and gains no
  // room.
  if (item.type === 'text') return undefined
  // The empty text leaves the font's heights, so that a line with nothing but a break still has
  // some.
  if (item.type !== 'object') return measureInlineBox(measures, '', style, item)
  // Compared with undefined, as an empty `inlineText` also counts as a text. Where there is one,
  // `size` is ignored.
  if (item.inlineText === undefined) return measureObjectBox(measures, item.size, style, item)
  return measureInlineBox(measures, item.inlineText, style, item)
}

/** The box of a text that is one piece, with the item's border around it. */
export function measureInlineBox(
  measures: TextMeasures,
  text: string,
  style?: DrawingStyle,
  item?: InlineItem,
): LineBoxMetrics {
  const measured = measureTextAndLine(measures, text, style)
  const border = getInlineBorder(item)
  const textBoxAscent = measured.text.fontBoundingBoxAscent + border.top
  const textBoxDescent = measured.text.fontBoundingBoxDescent + border.bottom
  const box = {
    width: measured.text.width + border.left + border.right,
    height: textBoxAscent + textBoxDescent,
    textBoxAscent,
    textBoxDescent,
    lineBoxAscent: measured.font.lineBoundingBoxAscent + border.top,
    lineBoxDescent: measured.font.lineBoundingBoxDescent + border.bottom,
  }
  return applyVerticalAlignMetrics(measures, box, style)
}

/** An object stands on the baseline and grows upwards, but for its depth. */
export function measureObjectBox(
  measures: TextMeasures,
  size: InlineObjectSize | undefined,
  style?: DrawingStyle,
  item?: InlineItem,
): LineBoxMetrics {
  const measured = measureTextAndLine(measures, '', style)
  const border = getInlineBorder(item)
  // Both borders count above the baseline: a height of 20 with borders of 2 and 2 reaches up 24,
  // and the descent gets none of it.
  const height = (size?.height ?? 0) + border.top + border.bottom
  const textBoxAscent = Math.max(measured.text.fontBoundingBoxAscent, height)
  const depth = size?.depth ?? 0
  // A depth of 5 with a spacing of 3 needs 8 below the baseline in the line box, but 5 in the text
  // box.
  const { lineBoundingBoxAscent, lineBoundingBoxDescent, spacing = 0 } = measured.font
  const textBoxDescent = Math.max(measured.text.fontBoundingBoxDescent, depth)
  // What reaches below the baseline is as far from the next line as letters are.
  const box = {
    width: (size?.width ?? 0) + border.left + border.right,
    height: textBoxAscent + textBoxDescent,
    textBoxAscent,
    textBoxDescent,
    lineBoxAscent: Math.max(lineBoundingBoxAscent, height),
    lineBoxDescent: Math.max(lineBoundingBoxDescent, depth > 0 ? depth + spacing : 0),
  }
  return applyVerticalAlignMetrics(measures, box, style)
}

/** Shifts superscripts and subscripts, and makes room for the additional line styles. */
export function applyVerticalAlignMetrics(
  measures: TextMeasures,
  metrics: LineBoxMetrics,
  style?: DrawingStyle,
): LineBoxMetrics {
  const verticalAlign = style?.verticalAlign
  const isShifted = verticalAlign === 'super' || verticalAlign === 'sub'
  if (!style || (!isShifted && !style.additionalLineStyles)) return metrics

  let { textBoxAscent, textBoxDescent, lineBoxAscent, lineBoxDescent } = metrics
  if (isShifted) {
    const reference = measures.measureFont(style.verticalAlignReferenceStyle ?? style)
    // Positive is upwards. A shift of 5 turns an ascent of 10 and a descent of 3 into 15 and -2.
    const shift =
      verticalAlign === 'super' ? reference.superBaselineAscent : reference.subBaselineAscent
    textBoxAscent += shift
    textBoxDescent -= shift
    const rise = verticalAlign === 'super' ? (reference.rise ?? 0) : 0
    // The line holds the full-size text as well, so a shift never makes it lower than that. `rise`
    // comes on top of whichever is larger.
    lineBoxAscent = Math.max(lineBoxAscent + shift, reference.lineBoundingBoxAscent) + rise
    lineBoxDescent = Math.max(lineBoxDescent - shift, reference.lineBoundingBoxDescent)
  }
  // These come after the shift, since they stand on the line's own baseline. The text box stays as
  // it is.
  for (const additional of listAdditionalLineStyles(style)) {
    const font = measures.measureFont(additional)
    lineBoxAscent = Math.max(lineBoxAscent, font.lineBoundingBoxAscent)
    lineBoxDescent = Math.max(lineBoxDescent, font.lineBoundingBoxDescent)
  }
  // `height` needs no update: the shift adds to one side what it takes from the other.
  return { ...metrics, textBoxAscent, textBoxDescent, lineBoxAscent, lineBoxDescent }
}
