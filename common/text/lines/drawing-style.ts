import { isList } from '#common/is-list.ts'
import { toCssFont } from '../../fonts/css-font.ts'
import type { TextStyle } from '../measuring/canvas-text-style.ts'

/** What a piece of a paragraph is measured in. */
export interface DrawingStyle extends TextStyle {
  /** "super" and "sub" shift the piece, anything else doesn't */
  readonly verticalAlign?: string
  /** the full-size text that a shifted piece stands against; its own style when absent */
  readonly verticalAlignReferenceStyle?: DrawingStyle
  /** fonts whose line boxes the piece's line has to hold as well */
  readonly additionalLineStyles?: DrawingStyle | readonly DrawingStyle[]
}

export function listAdditionalLineStyles(style: DrawingStyle): readonly DrawingStyle[] {
  const styles = style.additionalLineStyles
  if (!styles) return []
  return isList(styles) ? styles : [styles]
}

/** The style over the defaults, each inner style over them too; its font is one CSS value then. */
export function mergeDrawingStyle(
  style: DrawingStyle | null | undefined,
  defaults?: DrawingStyle | null,
): DrawingStyle | undefined {
  if (!style) return defaults ? applyFontShorthand(defaults) : undefined

  const { verticalAlignReferenceStyle: reference, additionalLineStyles: additional } = style
  return applyFontShorthand({
    ...defaults,
    ...style,
    ...(reference && { verticalAlignReferenceStyle: { ...defaults, ...reference } }),
    ...(additional && {
      additionalLineStyles: isList(additional)
        ? additional.map(item => ({ ...defaults, ...item }))
        : { ...defaults, ...additional },
    }),
  })
}

const withFont = (style: DrawingStyle): DrawingStyle => ({ ...style, font: toCssFont(style) })

/** Gives the style and those in it their `font`. All are copies, as others may share them. */
function applyFontShorthand(style: DrawingStyle): DrawingStyle {
  const { verticalAlignReferenceStyle: reference, additionalLineStyles: additional } = style
  return {
    ...withFont(style),
    ...(reference && { verticalAlignReferenceStyle: withFont(reference) }),
    ...(additional && {
      additionalLineStyles: isList(additional) ? additional.map(withFont) : withFont(additional),
    }),
  }
}

/** For the default style of a paragraph: what raises or lowers text is up to each piece. */
export function stripVerticalAlign<S extends DrawingStyle | null | undefined>(style: S): S {
  if (!style) return style
  const isPlain = !(
    'verticalAlign' in style ||
    'verticalAlignReferenceStyle' in style ||
    'additionalLineStyles' in style
  )
  if (isPlain) return style
  const { verticalAlign, verticalAlignReferenceStyle, additionalLineStyles, ...rest } = style
  return rest as S
}
