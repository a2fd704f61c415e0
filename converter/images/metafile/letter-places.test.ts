import { expect, it } from 'vitest'
import { measuringContext } from '#common/measuring-context.ts'
import { placesOfLetters } from './letter-places.ts'

it('places letters one by one in columns, but not for a font with other widths', () => {
  const text = 'This is an embedded document!'
  const context = measuringContext()!
  context.font = '100px sans-serif'
  const usual = Array.from(text, letter => context.measureText(letter).width / 100)
  const otherFont = usual.map((width, at) => (at < 14 ? width + 0.05 : width - 0.05))
  const columns = usual.map((width, at) => (at === 10 ? width + 2 : width))
  expect(placesOfLetters(text, otherFont, 'sans-serif')).toBeUndefined()
  expect(placesOfLetters(text, columns, 'sans-serif')).toHaveLength(text.length)
})
