/*
 * Checks that references with a sheet become areas counted from 0, whole columns included, and
 * that names give nothing.
 */
import { expect, it } from 'vitest'
import { readSheetArea } from './area.ts'

it.each([
  ['One!$B$2', { top: 1, left: 1, bottom: 1, right: 1 }],
  ["'My sheet'!B:C", { top: 0, left: 1, bottom: 1_048_575, right: 2 }],
  ['One!Jan', undefined],
])('reads the cells of %s, but no names', (reference, area) => {
  expect(readSheetArea(reference)?.area).toEqual(area)
})
