/*
 * Compares the sum that `LetterWidths` makes of a text with its width measured in one piece, for
 * Arabic, Devanagari and Latin letters, allowing under three percent.
 */
import { expect, it } from 'vitest'
import { namedCssFont } from '#common/fonts/css-font.ts'
import { measuringContext } from '#common/measuring-context.ts'
import { LetterWidths } from './letter-widths.ts'

it.each(['الفصل 1', 'अध्याय 1', 'Chapter 1'])('measures %s as wide as it is drawn', text => {
  const context = measuringContext()!
  context.font = namedCssFont(100, 'Arial')
  const drawn = context.measureText(text).width
  const measured = new LetterWidths('Arial', 100, false).ofText(text)
  expect(Math.abs(measured / drawn - 1)).toBeLessThan(0.03)
})
