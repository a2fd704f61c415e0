/*
 * Runs `computeScrollDelta` on bare rectangles, so that the expected amounts can be worked out by
 * hand from a single frame.
 */
import { expect, it } from 'vitest'
import { computeScrollDelta, type ScrollOptions } from './scroll-delta.ts'

const frame = {
  rect: { left: 0, top: 100, right: 500, bottom: 600 },
  threshold: 0,
  margin: 10,
}

// Targets are left, top, right and bottom. 3 px above gives 97 - 100 - 10 = -13, margin included.
// The larger target is out of sight at both ends, and its start wins: 90 - 100 - 10 = -20.
it.each<[string, readonly [number, number, number, number], ScrollOptions, object]>([
  ['a target in sight', [10, 120, 20, 140], {}, { x: 0, y: 0 }],
  ['a target 3 px above', [10, 97, 20, 140], {}, { x: 0, y: -13 }],
  ['a target below', [10, 590, 20, 640], {}, { x: 0, y: 50 }],
  ['a target larger than the scroller', [10, 90, 20, 900], {}, { x: 0, y: -20 }],
  [
    'a target in sight that is to start the view',
    [30, 150, 40, 160],
    { edge: 'left-top', force: true },
    { x: 20, y: 40 },
  ],
  ['only sideways', [-5, 0, 20, 20], { side: 1 }, { x: -15, y: 0 }],
  ['only up and down', [-5, 0, 20, 20], { side: -1 }, { x: 0, y: -110 }],
])('scrolls for %s', (_case, [left, top, right, bottom], options, delta) => {
  expect(computeScrollDelta({ left, top, right, bottom }, frame, options)).toEqual(delta)
})
