import { expect, it } from 'vitest'
import { measureText } from './measure-text.ts'

it('takes the height of a line from the font, in no time from whatever a file says instead', () => {
  expect(measureText('国', 'italic bold 13.5px "Font 2px"').width).toBe(13.5)
  const began = performance.now()
  expect(measureText('国', '1'.repeat(200_000)).width).toBe(12)
  expect(performance.now() - began).toBeLessThan(1000)
})
