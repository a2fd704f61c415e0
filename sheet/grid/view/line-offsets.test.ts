/*
 * Checks that measured lengths ignore the zoom and stop at the last line.
 */
import { expect, it } from 'vitest'
import { LineOffsets } from './line-offsets.ts'

it('measures lines from the first to the last, at any zoom, as far as there are any', () => {
  const lines = new LineOffsets()
  lines.fill(5, 30, index => 10 * index)
  lines.setZoom(2)
  // The unzoomed offsets are 30, 30, 40, 60, 90 and 130, so 90 - 30 gives 60.
  expect([lines.measure(1, 3), lines.measure(2, 2), lines.measure(3, 99)]).toEqual([60, 20, 70])
})
