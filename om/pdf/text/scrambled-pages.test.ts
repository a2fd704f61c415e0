/*
 * Checks which pages `unscramble` sorts into lines and which it hands back as they are. `read`
 * gives every piece a line end, so an untouched page shows a "|" behind each word, and a sorted
 * one only at the ends of its rows.
 */
import { expect, it } from 'vitest'
import { unscramble } from './scrambled-pages.ts'

type Piece = readonly [x: number, y: number, text: string]

const read = (pieces: readonly Piece[]) => {
  const parts = pieces.map(([x, y, str]) => ({
    str,
    dir: 'ltr',
    transform: [10, 0, 0, 10, x, y],
    width: 5 * str.length,
    height: 10,
    fontName: 'f',
    hasEOL: true,
  }))
  return unscramble(parts).map(part => ('str' in part ? part.str + (part.hasEOL ? '|' : '') : ''))
}

/** Four rows of words, a row every 20 units */
const words = ['Rope 2 28', 'Chain 1 89', 'Jacket 4 180', 'Pump 1 130'].map(row => row.split(' '))
/**
 * The middle word is 1 higher than its row, within the 5 that a line allows at this height.
 */
const pieces = words.flatMap((row, line) =>
  row.map((word, at): Piece => [50 + 100 * at, 700 - 20 * line + (at % 2), word]),
)

it('puts the pieces of a page in lines that are drawn in any order', () => {
  // Steps up the page go three times to the left and three times to the right, just above the two
  // that are usual.
  const drawn = [7, 2, 9, 4, 11, 0, 10, 3, 8, 1, 6, 5].map(at => pieces[at]!)
  expect(read(drawn).join('')).toBe('Rope 2 28|Chain 1 89|Jacket 4 180|Pump 1 130|')
})

it('leaves columns as they are drawn, from the left or from the right', () => {
  const columns = [0, 1, 2].map(at => pieces.filter((_, index) => index % 3 === at))
  // Both steps up go to the same side, so neither order counts as scrambled.
  for (const drawn of [columns.flat(), columns.toReversed().flat()]) {
    expect(read(drawn)).toEqual(drawn.map(([, , word]) => `${word}|`))
  }
})

it('leaves a table with merged cells as it is drawn', () => {
  const drawn = [0, 1, 2, 3].flatMap((group): Piece[] => {
    const row = (at: number) => 700 - 80 * group - 20 * at
    const cells = (at: number): Piece[] => [
      [150, row(at), 'Item'],
      [250, row(at), `${at}`],
    ]
    // Halfway between two rows, so steps up go to both sides; yet each column is drawn from the
    // top down, without a turn.
    const [region, contact]: Piece[] = [
      [50, row(1.5), 'North'],
      [350, row(1.5), 'Alice'],
    ]
    return [region!, ...cells(0), contact!, ...cells(1), ...cells(2), ...cells(3)]
  })
  expect(read(drawn)).toEqual(drawn.map(([, , word]) => `${word}|`))
})

it('leaves the text beside a chart as it is drawn, whichever way the names of its parts go', () => {
  // Longer numbers start further left while the bars go right, but each axis only goes up.
  const axes = [300, 400].flatMap(x =>
    ['0', '50', '100', '150'].map((tick, at): Piece => [x - 5 * tick.length, 600 + 30 * at, tick]),
  )
  const bars = [1, 4, 6, 9].map((value, at): Piece => [310 + 20 * at, 600 + 10 * value, `${value}`])
  const drawn = [...pieces.slice(0, 6), ...axes, ...bars, ...pieces.slice(6)]
  expect(read(drawn)).toEqual(drawn.map(([, , word]) => `${word}|`))
})
