/*
 * Checks which font `hebrewFont` picks for Hebrew words, by measured widths and by the mark that a
 * converted paragraph gets. The fitted fonts and the figures of other letters have to be loaded
 * first.
 */
import { beforeAll, expect, it } from 'vitest'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { loadOtherLetters } from '#common/fonts/load-other-letters.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import '#common/fonts/script-fonts.ts'
import { namedCssFont } from '#common/fonts/css-font.ts'
import { measuringContext } from '#common/measuring-context.ts'
import { bodyOf, p } from '../docx/testing/convert-body.ts'
import { hebrewFont } from './hebrew-font.ts'

// `hebrewFont` remembers its first answer for each set of letters, so one given before these are
// loaded would stay.
beforeAll(async () => {
  await provideFittedFonts()
  await loadOtherLetters()
})

/**
 * 18 pt are 24 px.
 */
const width = (text: string, font: string, weight = '') => {
  const context = measuringContext()!
  context.font = `${weight} ${namedCssFont(18 / 0.75, font)}`
  return context.measureText(text).width
}

itInTestFonts(
  'has Hebrew words in Arial fit the line that they had, and leaves spaces and numbers as they are',
  () => {
    const font = hebrewFont('Arial')
    // Only on devices that have Hebrew letters of this kind.
    if (font === 'Arial') return
    // px in a box of a real slide, which was as high as four lines
    const lineWidth = 302
    // The same words are too long for the line in plain Arial and fit in the chosen font.
    expect(width('כמו הניסוי לבדיקת השפעת ריכוז', 'Arial')).toBeGreaterThan(lineWidth)
    expect(width('כמו הניסוי לבדיקת השפעת ריכוז', font)).toBeLessThan(lineWidth)
    const [drawn, usual] = [width('12 (3)', font, 'bold'), width('12 (3)', 'Arial', 'bold')]
    // Digits, spaces and brackets may differ by less than three percent.
    expect(Math.abs(drawn / usual - 1)).toBeLessThan(0.03)
  },
)

it('leaves other fonts alone', () => {
  expect(hebrewFont('Times New Roman')).toBe('Times New Roman')
})

it('has Hebrew words of texts as wide as on slides', () => {
  const look = '<w:rtl/><w:rFonts w:ascii="Arial" w:hAnsi="Arial" w:cs="Arial"/>'
  const [paragraph] = bodyOf(p('ריכוז', '', look))
  const family = paragraph!.content![0]!.marks!.find(({ _ }) => _ === 'font_family')
  expect(family?.value).toBe(hebrewFont('Arial'))
})
