import { beforeAll, expect, it } from 'vitest'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { loadOtherLetters } from '#common/fonts/load-other-letters.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import '#common/fonts/script-fonts.ts'
import { namedCssFont } from '#common/fonts/css-font.ts'
import { measuringContext } from '#common/measuring-context.ts'
import { arabicFont } from './arabic-font.ts'

beforeAll(async () => {
  await provideFittedFonts()
  await loadOtherLetters()
})

const width = (text: string, font: string) => {
  const context = measuringContext()!
  context.font = namedCssFont(20, font)
  return context.measureText(text).width
}

itInTestFonts.each(['Arial', 'Times New Roman'])(
  'has Arabic words in %s as wide as their author saw them, and leaves spaces, numbers and other letters as they are',
  name => {
    const words = 'التطبيقات والمستخدمين في هذه السنة'
    // Only on devices whose own letters are wider.
    if (width(words, name) < 250) return
    const font = arabicFont(name)
    // Two lines of a real text hold what takes 2.6 of them in DejaVu Sans, where these words take 320 px.
    expect(width(words, font) / (320 * (2 / 2.6))).toBeCloseTo(1, 1)
    expect(width('12 (3) Report שלום', font)).toBeCloseTo(width('12 (3) Report שלום', name), 0)
  },
)

it('leaves other fonts alone', () => {
  expect(arabicFont('Courier New')).toBe('Courier New')
})
