/*
 * Checks the edges of the list helpers: repeated and absent values, an early stop, ranges that
 * touch, and text that merely contains an address.
 */
import { expect, it } from 'vitest'
import { SheetRange } from '../range/sheet-range.ts'
import { mergeAxisSpans, RunBuilder } from './line-runs.ts'
import { forEachUntil, spliceCopy } from './list-steps.ts'
import { findSegmentIndex, lowerBound, sortedIndexOf, upperBound } from './sorted-search.ts'
import { isUrlText } from './url-text.ts'

it('finds places in a sorted list', () => {
  const list = [0, 20, 20, 40]
  expect([lowerBound(list, 20), upperBound(list, 20), sortedIndexOf(list, 30)]).toEqual([1, 3, -1])
  // For 100 the upper bound is 3, and 3 - 1 = 2 is capped at 1, the last segment; -3 gives -1,
  // raised to 0.
  expect([5, 20, 100, -3].map(value => findSegmentIndex([0, 20, 40], value))).toEqual([0, 1, 1, 0])
})

it('goes through a list as far as it is wanted, and changes a copy', () => {
  const list = [1, 2, 3]
  const seen: number[] = []
  // `push` answers the new length, so the second item gives 2 < 2, which is false, and 3 is never
  // visited.
  expect(forEachUntil(list, item => seen.push(item) < 2)).toBe(list)
  expect(seen).toEqual([1, 2])
  expect([spliceCopy(list, 1, 1, 7, 8), list]).toEqual([
    [1, 7, 8, 3],
    [1, 2, 3],
  ])
})

it('joins neighbouring lines', () => {
  expect(new RunBuilder([3, 4, 5, 9, 10]).getResult()).toEqual([
    { from: 3, to: 5 },
    { from: 9, to: 10 },
  ])
  // The last range has its corners reversed; its rows 4 to 5 touch 1 to 3 and join them.
  const rows = [new SheetRange(8, 0, 9, 1), new SheetRange(1, 0, 3, 1), new SheetRange(5, 2, 4, 2)]
  expect(mergeAxisSpans(rows, 'row')).toEqual([
    { from: 1, to: 5 },
    { from: 8, to: 9 },
  ])
})

it.each([
  ['example.de/path/to?a=1&b=2', true],
  ['https://www.example.com', true],
  ['word', false],
  ['see example.com', false],
  [12.5, false],
])('tells whether %s is an address', (value, isUrl) => {
  expect(isUrlText(value)).toBe(isUrl)
})
