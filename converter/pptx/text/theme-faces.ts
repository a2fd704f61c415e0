import { complexFontOf, eastAsianFontOf } from '../../drawing/font-of-language.ts'
import type { Theme, ThemeFonts } from '../../drawing/theme.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** The fonts of a text, by the letters that they are for */
interface Faces {
  readonly latin?: string
  readonly eastAsia?: string
  readonly complexScript?: string
}

/** The name of a theme's font, such as "+mj-lt": see `resolveFace`. */
export const themeFace = /^\+(mj|mn)-(lt|ea|cs)$/

/**
 * "+mj-lt" is the theme's font for headings in Latin letters, "+mn-ea" the East Asian one for texts. Such a name stays
 * where the theme has a font for each language instead.
 */
export function resolveFace(typeface: string, theme: Theme): string | undefined {
  const named = themeFace.exec(typeface)
  if (!named) return typeface
  const fonts = fontsFor(named, theme)
  if (named[2] === 'lt') return fonts.latin
  return (named[2] === 'ea' ? fonts.eastAsia : fonts.complexScript) ?? typeface
}

const fontsFor = ([, use]: RegExpExecArray, theme: Theme): ThemeFonts =>
  use === 'mj' ? theme.majorFonts : theme.minorFonts

/**
 * The look of a run whose `a:rPr` says in which languages it is: only these tell some fonts of the theme. Programs note
 * single words as Chinese in a Japanese deck, so that for East Asian letters `deckLanguage` comes first.
 */
export function inLanguage<Look extends Faces>(
  look: Look,
  languages: XmlElement['attributes'],
  theme: Theme,
  deckLanguage = '',
): Look {
  const { latin = '', eastAsia = '', complexScript = '' } = look
  if (![latin, eastAsia, complexScript].some(face => themeFace.test(face))) return look
  const { lang = '', altLang = '' } = languages
  const find = (face: string, fontOf: typeof eastAsianFontOf, tags: readonly string[]) => {
    const named = themeFace.exec(face)
    if (!named) return face || undefined
    const fonts = fontsFor(named, theme)
    return tags.map(tag => fontOf(fonts, tag)).find(Boolean)
  }
  const eastAsianTags = [deckLanguage, lang, altLang]
  const latinNamed = themeFace.exec(latin)
  return {
    ...look,
    latin:
      find(latin, eastAsianFontOf, eastAsianTags) ??
      (latinNamed ? fontsFor(latinNamed, theme).latin : undefined),
    eastAsia: find(eastAsia, eastAsianFontOf, eastAsianTags),
    complexScript: find(complexScript, complexFontOf, [lang, altLang]),
  }
}
