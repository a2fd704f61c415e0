/*
 * Asks `drawnFont` and `drawnEastAsianFont` for names that the device has, lacks or gets from a
 * file, and checks which font each leads to. The answers are kept in maps that the tests share, so
 * what one test leaves there can count in the next.
 */
import { beforeAll, expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { isLoaded, localSource } from './device-fonts.ts'
import { drawnEastAsianFont, drawnFont, startNextFonts } from './drawn-font.ts'
import { fileFonts } from './file-fonts.ts'
import { provideFittedFonts } from './fitted-fonts.ts'
import { useRareFonts } from './font-table.ts'
import published from './published-fonts.txt?raw'
import { findRareFont } from './rare-fonts.ts'

// Until fonts are fitted, `drawnFont` doesn't keep its answers.
beforeAll(provideFittedFonts)

itInTestFonts('draws text in a font that is at hand, else in one of the same kind', () => {
  const drawn = (...names: string[]) => names.map(drawnFont)
  expect(drawn('Arial', 'Times New Roman', 'Courier New')).toEqual([
    'Arial',
    'Times New Roman',
    'Courier New',
  ])
  // `mono` before `type` doesn't make a name monospaced.
  expect(drawn('Monotype Corsiva')).toEqual(['Times New Roman'])
  expect(drawn('Nowhere Condensed')).toEqual(['Arial Narrow'])
  // Without its last word the first name is Arial, which isn't taken because only the full name is
  // monospaced.
  expect(drawn('Arial Mono', 'Nowhere Typewriter')).toEqual(['Courier New', 'Courier New'])
  expect(drawn('Nowhere Book', 'Nowhere Serif', 'Nowhere Mono', 'Nowhere Sans Serif')).toEqual([
    'Arial',
    'Times New Roman',
    'Courier New',
    'Arial',
  ])
  // With letters as strong and as slanted.
  expect(drawn('Nowhere Black', 'Nowhere Serif Bold Oblique')).toEqual([
    'Arial Bold',
    'Times New Roman Bold Italic',
  ])
})

// Only 500 answers are kept. Names beyond these go straight to `fontLike`, which still finds
// Arial.
it('takes further fonts for missing ones where a document has hundreds', () => {
  const drawn = Array.from({ length: 600 }, (_, index) => drawnFont(`Nowhere${index}`))
  expect(new Set(drawn)).toEqual(new Set(['Arial']))
})

// Names above 200 characters skip the search for their last word, which would start anew at each
// hyphen.
it('takes no time over an endless name', () => {
  expect(drawnFont(`${'-'.repeat(20_000)} x `)).toBe('Arial')
})

itInTestFonts('has room for the fonts of a file, however many those before it had', () => {
  useRareFonts(findRareFont)
  startNextFonts()
  const rare = published.split('\n', 600).map(row => row.split(/[,:]/, 1)[0]!)
  // 600 names are more than the 500 that are kept, so the last one gets a usual font until
  // `startNextFonts` empties the map.
  const drawn = rare.map(drawnFont)
  expect(drawn.at(-1)).not.toBe(rare.at(-1))
  startNextFonts()
  expect(['Georgia', rare.at(-1)!].map(drawnFont)).toEqual(['Georgia', rare.at(-1)])
})

it('has East Asian letters from the font for them where a stand-in has none', () => {
  const isOldDevice = isLoaded(new FontFace('Any', localSource('Droid Sans Fallback')))
  expect(drawnEastAsianFont('Nowhere Serif')).toBe(
    isOldDevice ? 'Droid Sans Fallback' : 'Times New Roman',
  )
  // A font that is drawn under its own name is returned before the fallback is considered.
  expect(drawnEastAsianFont('Arial')).toBe('Arial')
})

it('has East Asian letters from the font for them that the file brings along', () => {
  // Keys are in lower case, as names are looked up that way. Without `seen`, the entry counts as
  // the file's own font.
  fileFonts.set('own signs', { family: 'Font 1-0', ascent: 880, descent: 120 })
  expect(drawnEastAsianFont('Own Signs')).toBe('Font 1-0')
  fileFonts.clear()
})
