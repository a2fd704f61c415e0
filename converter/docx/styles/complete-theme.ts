import { complexFontOf, eastAsianFontOf } from '../../drawing/font-of-language.ts'
import type { Theme, ThemeFonts } from '../../drawing/theme.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'

/** A theme may leave the fonts for other scripts than Latin to the languages that the document is written in. */
export function completeTheme(theme: Theme, settings: XmlElement | undefined): Theme {
  const languages = childElement(settings, 'w:themeFontLang')?.attributes
  if (!languages) return theme
  const complete = (fonts: ThemeFonts): ThemeFonts => ({
    ...fonts,
    eastAsia: fonts.eastAsia ?? eastAsianFontOf(fonts, languages['w:eastAsia'] ?? ''),
    complexScript: fonts.complexScript ?? complexFontOf(fonts, languages['w:bidi'] ?? ''),
  })
  return {
    ...theme,
    majorFonts: complete(theme.majorFonts),
    minorFonts: complete(theme.minorFonts),
  }
}
