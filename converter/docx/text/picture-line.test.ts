import { expect, it } from 'vitest'
import { pictureLineHeight } from './picture-line.ts'

const heightWith = (height: number, grid?: number) =>
  pictureLineHeight([[{ type: 'picture', attrs: { config: { height } } }]], 16, undefined, grid)!

it('takes whole lines of the page’s grid', () => {
  // The engine puts half of what a line is higher below its picture.
  const lines = [45, 59, 60, 61].map(
    height => (height + (heightWith(height, 20) - heightWith(height)) / 2) / 20,
  )
  expect(lines).toEqual([3, 3, 3, 4])
  // Low ones stand in the middle of theirs.
  expect(heightWith(21, 20)).toBe(40)
})
