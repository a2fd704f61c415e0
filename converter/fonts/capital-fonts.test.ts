import { expect, it } from 'vitest'
import { learnFonts } from '#common/fonts/drawn-font.ts'
import { findRareFont } from '#common/fonts/rare-fonts.ts'
import { convertDeck, nodesOfType, place, shape } from '../pptx/testing/convert-deck.ts'
import { markedSize } from './size-mark.ts'

/** The pieces of a text of 20 pt, with their sizes in whole pt. */
function piecesIn(font: string, text: string) {
  const run = `<a:p><a:r><a:rPr sz="2000"><a:latin typeface="${font}"/></a:rPr><a:t>${text}</a:t></a:r></a:p>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 800, 100), run)] })
  return nodesOfType(objects()[0]!, 'text').map(({ text, marks }) => [
    text,
    Math.round(markedSize(marks)!),
  ])
}

it('writes texts in capitals whose fonts have no small letters, where others stand in for these', () => {
  learnFonts(['algerian', 'playfairdisplaysc', 'notosanssc'].map(name => findRareFont(name)!))
  const [[words, size] = []] = piecesIn('Bebas Neue', 'Live Music')
  expect(words).toBe('LIVE MUSIC')
  // Capitals of a usual font are wider.
  expect(size).toBeLessThan(20)
  expect(piecesIn('Algerian', 'Live')).toEqual([
    ['L', 20],
    ['IVE', 16],
  ])
  expect(piecesIn('Playfair Display SC', 'Live')).toHaveLength(2)
  expect(piecesIn('Noto Sans SC', 'Live')).toEqual([['Live', 20]])
})
