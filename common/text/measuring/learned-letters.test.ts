/*
 * Checks that letter widths learned from a file replace the drawn ones in a ruler that has already
 * measured the font, and that startNextFonts brings the drawn ones back.
 */
import { expect, it } from 'vitest'
import { startNextFonts } from '#common/fonts/drawn-font.ts'
import { learnLetters } from '#common/fonts/letters-of-fonts.ts'
import { toCanvasTextStyle } from './canvas-text-style.ts'
import { TextRuler } from './text-ruler.ts'

it('measures by the letters that a file brings along, also in a font that was measured before it, until the next file', () => {
  const ruler = new TextRuler(document.createElement('canvas').getContext('2d')!)
  const style = toCanvasTextStyle({ fontFamily: 'Georgia', fontSize: '100px' })
  ruler.setStyle(style)
  const { width } = ruler.measure('mm')
  expect(width).not.toBeCloseTo(246)
  // Widths are in thousandths of the font's size: at 100px each m takes 123 px, so two take 246.
  learnLetters(['georgia: normal 1230=m'])
  ruler.setStyle(style)
  expect(ruler.measure('mm').width).toBeCloseTo(246)
  startNextFonts()
  ruler.setStyle(style)
  expect(ruler.measure('mm').width).toBe(width)
})
