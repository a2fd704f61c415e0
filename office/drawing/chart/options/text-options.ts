import { fitFont } from '#common/fonts/fitted-fonts.ts'
import { isGenericFamily } from '#common/fonts/generic-families.ts'
import { quoteFontName } from '#common/fonts/quote-font-name.ts'
import { splitFontFamilies } from '#office/model/dom/font-families.ts'
import { colorOr } from '../colors.ts'
import type { TextStyleConfig } from '../config/text-style.ts'
import type { LinearGradient } from '../gradient.ts'

export interface TextOptions {
  readonly fontFamily: string
  readonly fontSize: number
  readonly fontStyle: 'italic' | 'normal'
  readonly fontWeight: 'bold' | 'normal'
  readonly color: string
  /** the line below an underlined text: the library has none of its own */
  readonly backgroundColor?: string
}

/** The texts of a file end up in a font and a style: only a number, a colour and a name get through. */
export function toTextOptions(style: TextStyleConfig): TextOptions {
  const color = colorOr('#000000', style.getColor())
  return {
    fontFamily: prepareFamilies(style.getFontFamily()),
    fontSize: Number(style.getFontSize()) || 0,
    fontStyle: style.getItalic() ? 'italic' : 'normal',
    fontWeight: style.getBold() ? 'bold' : 'normal',
    color,
    ...(style.getUnderline() && { backgroundColor: makeUnderline(color) }),
  }
}

/** Of a text's height. */
const underlineTop = 0.93

/** A ground that is seen at its lower edge alone. */
function makeUnderline(color: string): string {
  const gradient: LinearGradient = {
    type: 'linear',
    x: 0,
    y: 0,
    x2: 0,
    y2: 1,
    colorStops: [
      { offset: 0, color: 'transparent' },
      { offset: underlineTop, color: 'transparent' },
      { offset: underlineTop, color },
      { offset: 1, color },
    ],
  }
  // The library fills the ground of a text with any paint, but its types have plain colours alone.
  return gradient as unknown as string
}

/** Has others stand in for fonts that the device lacks, before a text is measured, and quotes the names. */
export function prepareFamilies(families: string): string {
  // The chart library also writes the font into the tooltip's style: a name must not end its quotes.
  const names = splitFontFamilies(String(families).replace(/[\\\p{Cc}]/gu, ''))
  for (const name of names) fitFont(name)
  return names.map(name => (isGenericFamily(name) ? name : quoteFontName(name))).join(', ')
}
