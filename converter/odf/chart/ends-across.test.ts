/*
 * Checks the ends and the step that `endsAcross` picks, and that it gives none without two
 * different numbers.
 */
import { expect, it } from 'vitest'
import { endsAcross } from './ends-across.ts'

// From 3 to 17, steps of 1 would be 14, more than 8, so the step is 2.
it.each([
  [
    [1, 2],
    [0.8, 2.2, 0.2],
  ],
  [
    [0, 10],
    [0, 12, 2],
  ],
  [
    [3, 17],
    [2, 18, 2],
  ],
  [
    [-5, 5],
    [-6, 6, 2],
  ],
  [
    [0.5, 0.9],
    [0.45, 0.95, 0.05],
  ],
  [
    [2000, 2020],
    [1995, 2025, 5],
  ],
  [
    [10, 55],
    [0, 60, 10],
  ],
])('has an axis reach beyond the points from %o', (numbers, [min, max, step]) => {
  expect(endsAcross(numbers)).toEqual({ min, max, step })
})

// An empty list and a span of zero both lead to NaN, which no step passes.
it('leaves the axis below a single place as it is', () => {
  expect([[], [3], [3, 3]].map(endsAcross)).toEqual([undefined, undefined, undefined])
})
