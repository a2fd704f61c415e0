/*
 * Checks how `shareRoom` splits a width among columns, and how `keepWords` moves px between them
 * without changing their sum.
 */
import { expect, it } from 'vitest'
import { keepWords, shareRoom } from './share-room.ts'

const short = { least: 20, most: 30 }
/**
 * With `short` at 370 px, 290 px are left beyond the words, half of the 580 wanted: 20 + 5 and 60
 * + 285.
 */
const long = { least: 60, most: 630 }

it.each([
  ['equally where all lines fit', [short, short], 200, [100, 100]],
  [
    'equally but for lines that need more',
    [short, { least: 60, most: 120 }, short],
    200,
    [40, 120, 40],
  ],
  ['by the length of their lines beyond their words', [short, long], 370, [25, 345]],
  [
    'from the widest where words don’t fit',
    [short, long, { least: 500, most: 500 }],
    140,
    [20, 60, 60],
  ],
])('gives columns room %s', (_fact, columns, width, shares) => {
  expect(shareRoom(columns, width)).toEqual(shares)
})

it('leaves the columns of a narrowed table the room of their words', () => {
  const columns = [10, 30, 20].map(least => ({ least, most: 100 }))
  // The second lacks 10 of the 50 px that the others can spare, so they give a fifth: 8 of 40 and
  // 2 of 10.
  expect(keepWords([50, 20, 30], columns)).toEqual([42, 30, 28])
  expect(keepWords([50, 30, 20], columns)).toEqual([50, 30, 20])
})
