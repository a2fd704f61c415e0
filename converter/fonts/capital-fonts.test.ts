/*
 * Converts small decks and text bodies and reads back their text nodes, to check which words
 * become capitals and at what size. Sizes depend on measured widths, so the fitted fonts are
 * provided before the tests run.
 */
import { beforeAll, expect, it } from 'vitest'
import { learnFonts } from '#common/fonts/drawn-font.ts'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { findRareFont } from '#common/fonts/rare-fonts.ts'
import { bodyOf, p } from '../docx/testing/convert-body.ts'
import { convertDeck, nodesOfType, place, shape } from '../pptx/testing/convert-deck.ts'
import { markedSize } from './size-mark.ts'

beforeAll(provideFittedFonts)

/** The pieces of a text of 20 pt, with their sizes in whole pt. */
function piecesIn(font: string, text: string) {
  // `sz` counts hundredths of a pt here: 2000 is 20 pt.
  const run = `<a:p><a:r><a:rPr sz="2000"><a:latin typeface="${font}"/></a:rPr><a:t>${text}</a:t></a:r></a:p>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 800, 100), run)] })
  return nodesOfType(objects()[0]!, 'text').map(({ text, marks }) => [
    text,
    Math.round(markedSize(marks)!),
  ])
}

it('writes texts in capitals whose fonts have no small letters, where others stand in for these', async () => {
  await learnFonts(['algerian', 'playfairdisplaysc', 'notosanssc'].map(name => findRareFont(name)!))
  const [[words, size] = []] = piecesIn('Bebas Neue', 'Live Music')
  expect(words).toBe('LIVE MUSIC')
  // Capitals of a usual font are wider.
  expect(size).toBeLessThan(20)
  expect(piecesIn('Bebas Neue', '音乐会')).toEqual([['音乐会', 20]])
  // At 20 pt, the least share of 0.75 allows no less than 15, so 14 shows that the lower capitals
  // are cut further than the first letter.
  expect(piecesIn('Algerian', 'Live')).toEqual([
    ['L', 17],
    ['IVE', 14],
  ])
  // Both names end in "SC", but `isNamedSmall` leaves out those that start with "noto".
  expect(piecesIn('Playfair Display SC', 'Live')).toHaveLength(2)
  expect(piecesIn('Noto Sans SC', 'Live')).toEqual([['Live', 20]])
})

it('keeps the size of Chinese letters in texts whose Latin font is a narrow one', () => {
  const sizeOf = (text: string) => {
    // `w:sz` counts half points: 40 is 20 pt.
    const look = '<w:rFonts w:ascii="Bebas Neue" w:hAnsi="Bebas Neue"/><w:sz w:val="40"/>'
    return markedSize(bodyOf(p(text, '', look))[0]!.content![0]!.marks)
  }
  expect(sizeOf('Live')).toBeLessThan(20)
  expect(sizeOf('音乐会')).toBe(20)
})
