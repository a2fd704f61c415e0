import { familyAfter, fitFont } from './fitted-fonts.ts'
import { quoteFontName } from './quote-font-name.ts'
import { arialArabic, calibriHebrew, timesArabic } from './usual-letters.ts'

/** What stands in for a font that isn't everywhere, by its name in lower case. */
const fallbacks: ReadonlyMap<string, string> = new Map([
  ['helvetica', 'Arial'],
  [arialArabic.toLowerCase(), 'Arial'],
  [timesArabic.toLowerCase(), 'Times New Roman'],
  [calibriHebrew.toLowerCase(), 'Calibri'],
])

/** The CSS families in which documents draw text of this font. */
export function cssFamilies(name: string): string {
  // First, as `familyAfter` only knows fonts that are fitted.
  fitFont(name)
  const fallback = fallbacks.get(name.toLowerCase())
  const families = fallback
    ? `${quoteFontName(name)},${quoteFontName(fallback)}`
    : quoteFontName(name)
  const other = familyAfter(name)
  return other ? `${families},${other}` : families
}
