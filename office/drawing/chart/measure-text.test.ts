/*
 * Checks the width given for the sample character: the font's first pixel size, or 12 where there
 * is none.
 */
import { expect, it } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { measureText } from './measure-text.ts'

it('takes the height of a line from the font, in no time from whatever a file says instead', () => {
  expect(measureText('国', 'italic bold 13.5px "Font 2px"').width).toBe(13.5)
  // Digits without "px" match nothing. The search must not start anew at each digit, or the time
  // would grow with the square of the length.
  const measure = (length: number) => expect(measureText('国', '1'.repeat(length)).width).toBe(12)
  expect(timeAtOnce(60_000, measure)).toBeLessThan(5)
})
