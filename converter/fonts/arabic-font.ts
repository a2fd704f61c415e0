import { arabicSample } from '#common/fonts/arabic-sample.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { fitFont } from '#common/fonts/fitted-fonts.ts'
import { findFont, fontKey } from '#common/fonts/font-table.ts'
import { arialArabic, timesArabic } from '#common/fonts/usual-letters.ts'
import '#common/fonts/script-fonts.ts'
import { namedCssFont } from '#common/fonts/css-font.ts'
import { measuringContext } from '#common/measuring-context.ts'

/** Letters that are hardly wider than the author's stay as the device has them. */
const tolerance = 1.06

const ownLetters: ReadonlyMap<string, string> = new Map([
  [fontKey('Arial'), arialArabic],
  [fontKey('Times New Roman'), timesArabic],
])

/** by the name that the table has for such letters: whether those that the device has for the font are wider */
const known = new Map<string, boolean>()

/**
 * The font that this device draws words of `font` in that are written from right to left. Most phones have Arabic letters
 * that are much wider than those of usual fonts: texts would be a tenth longer, and so would rows of tables.
 */
export function arabicFont(font: string): string {
  const letters = ownLetters.get(fontKey(font))
  if (!letters) return drawnFont(font)
  const areWider = known.get(letters) ?? isWider(font, letters)
  known.set(letters, areWider)
  // Asked anew each time, as each file has fonts of its own, and may have made room for them.
  return areWider && fitFont(letters) ? letters : drawnFont(font)
}

/** Whether Arabic words take more room in what the device has for `font` than with the `letters` of the table of fonts. */
function isWider(font: string, letters: string): boolean {
  const context = measuringContext()
  const stored = findFont(letters)?.other
  if (!context || !stored) return false
  const { text, width, letter } = arabicSample
  // The table has the average width of the alphabet's letters. In words, it is taken to change as it does in the sample's
  // font.
  const usualWidth = text.length * width * (stored.width / letter)
  context.font = namedCssFont(1000, font)
  return context.measureText(text).width > tolerance * usualWidth
}
