import type { Theme, ThemeFonts } from '../../drawing/theme.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'

/** By language, the script for which themes name a font. */
const scripts: readonly (readonly [language: RegExp, script: string])[] = [
  [/^(?:ar|fa|ur|ps|ug)\b/, 'Arab'],
  [/^(?:he|yi)\b/, 'Hebr'],
  [/^(?:hi|mr|ne)\b/, 'Deva'],
  [/^th\b/, 'Thai'],
]

/** A theme may leave the font for complex scripts to the language that the document is written in. */
export function completeTheme(theme: Theme, settings: XmlElement | undefined): Theme {
  const language = childElement(settings, 'w:themeFontLang')?.attributes['w:bidi'] ?? ''
  const script = scripts.find(([languages]) => languages.test(language))?.[1]
  if (script === undefined) return theme
  const complete = (fonts: ThemeFonts): ThemeFonts => ({
    ...fonts,
    complexScript: fonts.complexScript ?? fonts.scripts?.get(script),
  })
  return {
    ...theme,
    majorFonts: complete(theme.majorFonts),
    minorFonts: complete(theme.minorFonts),
  }
}
