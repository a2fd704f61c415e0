import { complexFontOf } from '../../drawing/font-of-language.ts'
import type { Theme, ThemeFonts } from '../../drawing/theme.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'

/** A theme may leave the font for complex scripts to the language that the document is written in. */
export function completeTheme(theme: Theme, settings: XmlElement | undefined): Theme {
  const language = childElement(settings, 'w:themeFontLang')?.attributes['w:bidi']
  if (!language) return theme
  const complete = (fonts: ThemeFonts): ThemeFonts => ({
    ...fonts,
    complexScript: fonts.complexScript ?? complexFontOf(fonts, language),
  })
  return {
    ...theme,
    majorFonts: complete(theme.majorFonts),
    minorFonts: complete(theme.minorFonts),
  }
}
