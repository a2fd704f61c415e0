import { expect, it } from 'vitest'
import { WholeLines } from './whole-lines.ts'

it('keeps a page as high as it was, in whole pixels', () => {
  const lines = new WholeLines()
  let sum = 0
  for (let i = 0; i < 50; i++) sum += lines.take(19.5, 1)
  expect(Math.abs(sum - 50 * 19.5)).toBeLessThan(8)
})
