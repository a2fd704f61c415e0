/*
 * Checks the ends and tick numbers that `scaleAxis` writes into an axis, for plain scales, powers,
 * stacked values and ends given beforehand. `scaled` turns rows into an extent, scales a new axis
 * with it and returns the two ends and the tick number.
 */
import { expect, it } from 'vitest'
import { scaleAxis } from './auto-scale.ts'
import type { ChartAxisJson } from './chart-json.ts'
import { extentOf } from './value-extent.ts'

const scaled = (rows: number[][], isStacked = false, given: ChartAxisJson['scaling'] = {}) => {
  const axis: ChartAxisJson = { label: {}, majorGridLines: {}, scaling: { ...given } }
  scaleAxis(axis, extentOf(rows, isStacked))
  return [axis.scaling.min, axis.scaling.max, axis.tickNumber]
}

// As office programs draw these values.
it.each([
  ['from 0 in steps of 1', [[8.2, 3.2, 1.4, 1.2]], [0, 9, 9]],
  [
    'to the next full step',
    [
      [94, 3],
      [2, 5],
    ],
    [0, 100, 10],
  ],
  [
    'on both sides of 0',
    [
      [-4.5, 2.4],
      [5, -3],
    ],
    [-6, 6, 6],
  ],
  ['near values that differ little', [[96, 98, 100]], [94, 101, 7]],
  ['near low values that do', [[-100, -90]], [-102, -84, 9]],
  ['at 0 below the others', [[-100, -80]], [-120, 0, 6]],
  ['above equal values', [[100, 100]], [0, 120, 6]],
  ['above nothing', [[0, 0]], [0, 1, undefined]],
])('ends an axis %s', (_, rows, expected) => {
  // For 96 to 100, the spread of 4 is under a sixth of 100, so the axis begins half a spread
  // lower, at 94. With spare room the top is 100.3, which steps of 1 round up to 101.
  expect(scaled(rows)).toEqual(expected)
})

it.each([
  [1e6, 1e6, [1e5, 1e6]],
  [1e5, 1e6, [1e4, 1e6]],
  [1e4, 1e6, [1, 1e6]],
  [1e-6, 1e-4, [1e-6, 1]],
  [1e-6, 1e-5, [1e-6, 1e-4]],
  [1, 1, [1, 10]],
])('ends an axis of powers for %d to %d', (low, high, ends) => {
  // Powers 5 and 6 are close together, so 1e5 to 1e6 begins one lower, at 1e4; powers 4 and 6
  // aren't, so that axis begins at 1.
  expect(scaled([[low, high]], false, { logBase: 10 }).slice(0, 2)).toEqual(ends)
})

it('adds up what is stacked, and keeps the ends that the file gives', () => {
  const rows = [
    [3, 4],
    [3, 5],
  ]
  expect(scaled(rows, true)).toEqual([0, 10, 10])
  expect(scaled(rows, false, { max: 20 })).toEqual([0, 20, 10])
  expect(scaled([[]])).toEqual([undefined, undefined, undefined])
  // Days of a plan that begins on the fourth.
  const days: ChartAxisJson = { label: {}, majorGridLines: {}, scaling: { min: 45_295 } }
  scaleAxis(days, { low: 45_300, high: 45_365 })
  // Spare room takes the top to 45,368.5, and steps of 10 round it up to 45,370. The step is
  // stored because 45,295 is no multiple of 10.
  expect([days.scaling.max, days.step]).toEqual([45_370, 10])
})
