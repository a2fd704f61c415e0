import type { TextStyleConfig } from '../config/text-style.ts'

export interface TextOptions {
  readonly fontFamily: string
  readonly fontSize: number
  readonly fontStyle: 'italic' | 'normal'
  readonly fontWeight: 'bold' | 'normal'
  readonly color: string
}

export function toTextOptions(style: TextStyleConfig): TextOptions {
  return {
    fontFamily: quoteFamily(style.getFontFamily()),
    fontSize: style.getFontSize(),
    fontStyle: style.getItalic() ? 'italic' : 'normal',
    fontWeight: style.getBold() ? 'bold' : 'normal',
    color: style.getColor(),
  }
}

/** The chart library also writes the family into the tooltip's style: it must not end the quotes. */
function quoteFamily(family: string): string {
  return `"${String(family).replace(/["\\\p{Cc}]/gu, '')}"`
}
