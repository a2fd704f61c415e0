/*
 * Checks how far `pictureLine` fills up the grid's lines below a picture.
 */
import { expect, it } from 'vitest'
import { pictureLine } from './picture-line.ts'

it('takes whole lines of the page’s grid', () => {
  const heightWith = (height: number) => {
    const picture = { type: 'picture', attrs: { config: { height } } } as const
    const line = pictureLine([[picture]], { height: 16, baseline: 12 }, undefined, 20)!
    // For 21 px the line is 31 high, 19 of them below its baseline, so 40 together.
    return height + line.height - line.baseline
  }
  expect([21, 45, 59, 60, 61].map(heightWith)).toEqual([40, 60, 60, 60, 80])
})
