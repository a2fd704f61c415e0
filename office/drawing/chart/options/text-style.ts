import { colorOr } from '../colors.ts'
import type { TextStyleConfig } from '../config/text-style.ts'

export interface TextOptions {
  readonly fontFamily: string
  readonly fontSize: number
  readonly fontStyle: 'italic' | 'normal'
  readonly fontWeight: 'bold' | 'normal'
  readonly color: string
}

/** The texts of a file end up in a font and a style: only a number, a colour and a name get through. */
export function toTextOptions(style: TextStyleConfig): TextOptions {
  return {
    fontFamily: quoteFamily(style.getFontFamily()),
    fontSize: Number(style.getFontSize()) || 0,
    fontStyle: style.getItalic() ? 'italic' : 'normal',
    fontWeight: style.getBold() ? 'bold' : 'normal',
    color: colorOr('#000000', style.getColor()),
  }
}

/** The chart library also writes the font into the tooltip's style: the family must not end its quotes. */
function quoteFamily(family: string): string {
  return `"${String(family).replace(/["\\\p{Cc}]/gu, '')}"`
}
