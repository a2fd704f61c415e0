/*
 * Checks `resizeRect` by dragging the south-east handle, far from the sheet's bounds.
 */
import { expect, it } from 'vitest'
import { resizeRect } from './resize-rect.ts'

const bounds = { top: 0, left: 0, bottom: 1000, right: 1000 }

it('keeps the proportions at a corner', () => {
  const rect = { top: 100, left: 100, width: 100, height: 50 }
  // The width grows by 150 / 100 = 1.5, the height by 1, and the larger scale wins: 50 * 1.5 = 75.
  const resized = { top: 100, left: 100, width: 150, height: 75 }
  expect(resizeRect(rect, 'se', { dx: 50, dy: 0 }, bounds)).toEqual(resized)
})

it('lets a corner of a straight line follow the mouse', () => {
  // Height 0 skips the scaling, which would divide by it.
  const line = { top: 100, left: 100, width: 100, height: 0 }
  const resized = { top: 100, left: 100, width: 150, height: 30 }
  expect(resizeRect(line, 'se', { dx: 50, dy: 30 }, bounds)).toEqual(resized)
})
