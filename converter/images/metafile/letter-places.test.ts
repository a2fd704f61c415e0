import { expect, it } from 'vitest'
import { measuringContext } from '#common/measuring-context.ts'
import { rowOfLetters } from './letter-places.ts'

const usualWidths = (text: string) => {
  const context = measuringContext()!
  context.font = '100px sans-serif'
  return Array.from(text, letter => context.measureText(letter).width / 100)
}
const placesOf = (text: string, advances: readonly number[]) =>
  rowOfLetters(text, advances, 'sans-serif').places

it('places letters one by one in columns, but not for a font with other widths', () => {
  const text = 'This is an embedded document!'
  const usual = usualWidths(text)
  const otherFont = usual.map((width, at) => (at < 14 ? width + 0.05 : width - 0.05))
  const columns = usual.map((width, at) => (at === 10 ? width + 2 : width))
  expect(placesOf(text, otherFont)).toBeUndefined()
  expect(placesOf(text, columns)).toHaveLength(text.length)
  expect(placesOf('DiseaseMapper', new Array(13).fill(0.55))).toBeUndefined()
})

it('keeps letters apart that the author’s font joined', () => {
  const usual = usualWidths('Testing')
  const joined = usual.map((width, at) => (at === 4 ? 0 : at === 3 ? width + usual[4]! : width))
  expect(placesOf('Testing', joined)).toBeUndefined()
})
