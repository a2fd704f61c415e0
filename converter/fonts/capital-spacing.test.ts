/*
 * Checks the letter spacing that `closeCapitals` gives to text nodes at 20 pt.
 */
import { beforeAll, expect, it } from 'vitest'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import type { NodeJson } from '../document-json.ts'
import { closeCapitals } from './capital-spacing.ts'

beforeAll(provideFittedFonts)

/** No machine for tests has Century Gothic, whose capitals are narrow. */
const spacingOf = (...texts: string[]) => {
  const marks = [{ _: 'font_family', value: 'Century Gothic' } as const]
  const content: NodeJson[] = texts.map(text => ({ type: 'text', text, marks }))
  // This replaces `marks` on the nodes themselves, so the result is read from `content`.
  closeCapitals(content, { family: 'Arial', size: 20 })
  return content[0]!.marks!.find(({ _ }) => _ === 'letter_spacing')?.value
}

it('sets the capitals of a missing font closer, in paragraphs of nothing else', () => {
  // Differences up to 0.01 of the size are ignored, which is 0.2 at 20 pt.
  expect(spacingOf('SUMMARY 2026')).toBeLessThan(-0.2)
  expect(spacingOf('SUMMARY', ' of the year')).toBeUndefined()
})
