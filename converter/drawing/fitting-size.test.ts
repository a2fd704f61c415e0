import { expect, it } from 'vitest'
import { fittingSize } from './fitting-size.ts'

it.each([
  // px and pt: the lowest of what the width and the height allow
  ['wide letters', 'WWWW', { width: 400, height: 400 }, 80],
  ['narrow ones', 'iiii', { width: 400, height: 1000 }, 338],
  ['two lines', 'i\ni', { width: 400, height: 100 }, 31],
])('has %s fill their box', (_fact, words, box, size) => {
  expect(Math.abs(fittingSize(words, box) / size - 1)).toBeLessThan(0.03)
})
