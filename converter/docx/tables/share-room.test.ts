import { expect, it } from 'vitest'
import { shareRoom } from './share-room.ts'

const short = { least: 20, most: 30 }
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
