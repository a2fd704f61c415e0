import { convertCssUnit } from '#common/css-units.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { ScriptType } from '#office/schema/marks/super-and-subscript.ts'
import { getScriptBaselineOffset, getTextOffsets } from '#office/text/measuring/text-offsets.ts'

/** The size of a text by its marks. */
export interface MarksFontMetrics {
  /** pt */
  readonly fontSize: number
  readonly scriptType: 'super' | 'sub' | undefined
  /** pt; smaller than the font size for superscripts and subscripts */
  readonly finalFontSize: number
}

export function computeFontMetrics(schema: Schema, marks: MarkSet): MarksFontMetrics {
  const sizeType = schema.markType('font_size')
  const fontSize = (sizeType.isInSet(marks) ?? sizeType.create()).getValue<number>()!
  const script = ['superscript', 'subscript']
    .map(name => schema.markType(name).isInSet(marks))
    .find(mark => mark?.getValue() === true)
  const type = script?.type as ScriptType | undefined
  return {
    fontSize,
    scriptType: type?.scriptType,
    finalFontSize: fontSize * (type?.fontSizeRatio ?? 1),
  }
}

/** In px. Both count from the same place as the `baseline` that `computeTextBand` is given. */
export interface TextBand {
  readonly top: number
  readonly bottom: number
}

/**
 * A band around text on the baseline: as high as the font's size, or as many times that, and in the middle of
 * the font's own box.
 */
export function computeTextBand(
  baseline: number,
  { fontSize, scriptType, finalFontSize }: MarksFontMetrics,
  scale: number,
): TextBand {
  const px = convertCssUnit(finalFontSize, 'pt', 'px')
  const height = Math.floor(px * scale)
  const shift = scriptType ? getScriptBaselineOffset({ size: fontSize }, scriptType) : 0
  const { top, bottom } = getTextOffsets({ size: finalFontSize })
  const below = (height - (bottom - top)) / 2
  const end = Math.floor(baseline + shift + bottom + below)
  return { top: end - height, bottom: end }
}
