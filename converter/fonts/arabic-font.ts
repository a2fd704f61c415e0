import { drawnFont } from '#common/fonts/drawn-font.ts'
import { fitFont } from '#common/fonts/fitted-fonts.ts'
import { fontKey } from '#common/fonts/font-table.ts'
import { arialArabic, timesArabic } from '#common/fonts/usual-letters.ts'
import { cssFont, measuringContext } from '#common/measuring-context.ts'

const sample = 'التطبيقاتوالمستخدمينفيهذهالسنة'

/** Of `sample` in Arial and Times New Roman, in terms of their size: estimated by where the lines of texts end. */
const usualWidth = 10.1
const tolerance = 1.06

const ownLetters: ReadonlyMap<string, string> = new Map([
  [fontKey('Arial'), arialArabic],
  [fontKey('Times New Roman'), timesArabic],
])

const drawnFonts = new Map<string, string>()

/**
 * The font that this device draws words of `font` in that are written from right to left. Most phones have Arabic letters
 * that are much wider than those of usual fonts: texts would be a tenth longer, and so would rows of tables.
 */
export function arabicFont(font: string): string {
  const letters = ownLetters.get(fontKey(font))
  if (!letters) return drawnFont(font)
  let drawn = drawnFonts.get(letters)
  if (drawn === undefined) {
    drawn = isWide(font) && fitFont(letters) ? letters : drawnFont(font)
    drawnFonts.set(letters, drawn)
  }
  return drawn
}

function isWide(font: string): boolean {
  const context = measuringContext()
  if (!context) return false
  context.font = cssFont(100, font)
  return context.measureText(sample).width / 100 > tolerance * usualWidth
}
