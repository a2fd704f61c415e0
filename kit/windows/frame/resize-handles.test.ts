/*
 * Checks the arithmetic of a dragged edge or corner against limits and the container's left and
 * top.
 */
import { expect, it } from 'vitest'
import { resizePlace } from './resize-handles.tsx'

const start = { top: 50, left: 100, width: 300, height: 200 }

// In the third case 300 - 400 is clamped to 120, and left becomes 100 + 300 - 120 = 280, so the
// right edge stays at 400.
it.each([
  { handle: 'e', by: [150, 0], limits: { maxWidth: 400 }, place: { width: 400 } },
  { handle: 'w', by: [-50, 0], limits: {}, place: { left: 50, width: 350 } },
  { handle: 'w', by: [400, 0], limits: { minWidth: 120 }, place: { left: 280, width: 120 } },
  {
    handle: 'nw',
    by: [-500, -500],
    limits: {},
    place: { left: 0, top: 0, width: 400, height: 250 },
  },
  { handle: 's', by: [30, 30], limits: {}, place: { height: 230 } },
] as const)('drags $handle by $by to $place', ({ handle, by, limits, place }) => {
  expect(resizePlace(start, handle, by, limits)).toEqual({ ...start, ...place })
})

it('leaves an edge where it is that is beyond the container already', () => {
  const outside = { ...start, left: -20 }
  expect(resizePlace(outside, 'w', [0, 0], {})).toEqual(outside)
})
