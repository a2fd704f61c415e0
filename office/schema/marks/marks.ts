import type { MarkSpecs } from '#office/model/schema/schema-spec.ts'
import { DirectionType, LineHeightType, TextAlignType, TextIndentType } from './block-marks.ts'
import { EmType, StrongType } from './bold-italic.ts'
import { BackgroundColorType, ColorType } from './colors.ts'
import { EmphasisMarksType } from './emphasis-marks.ts'
import { FontFamilyType } from './font-family.ts'
import { FontSizeType } from './font-size.ts'
import { LetterSpacingType } from './letter-spacing.ts'
import { LinkType } from './link.ts'
import { SubscriptType, SuperscriptType } from './super-and-subscript.ts'
import { StrikeType, UnderlineType } from './text-decorations.ts'
import { TextDirectionType } from './text-direction.ts'
import { TextFrameType } from './text-frame.ts'
import { TextGradientType } from './text-gradient.ts'
import { TextOutlineType } from './text-outline.ts'
import { TextRaiseType } from './text-raise.ts'
import { TextShadowType } from './text-shadow.ts'

/**
 * The place in the list is the rank, by which the marks of a text are sorted. Each mark's element lies inside that of the
 * mark before it.
 */
export const characterMarks = [
  ['text_direction', TextDirectionType],
  ['font_size', FontSizeType],
  ['font_family', FontFamilyType],
  // Inside the font's size, as the frame is as high as the letters.
  ['text_frame', TextFrameType],
  ['em', EmType],
  ['strong', StrongType],
  ['link', LinkType],
  ['color', ColorType],
  ['background_color', BackgroundColorType],
  ['superscript', SuperscriptType],
  ['subscript', SubscriptType],
  ['underline', UnderlineType],
  ['strike', StrikeType],
  ['letter_spacing', LetterSpacingType],
  ['emphasis_marks', EmphasisMarksType],
  ['text_outline', TextOutlineType],
  ['text_gradient', TextGradientType],
  ['text_shadow', TextShadowType],
  ['text_raise', TextRaiseType],
] as const satisfies MarkSpecs

export const blockMarks: MarkSpecs = [
  ['direction', DirectionType],
  ['text_align', TextAlignType],
  ['line_height', LineHeightType],
  ['text_indent', TextIndentType],
]
