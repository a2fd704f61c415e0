/*
 * Checks the names and counts of bins for given sizes, given counts and outer bins, and then the
 * lists that leave no usual width to compute.
 */
import { expect, it } from 'vitest'
import { xml } from '../../../drawing/testing/drawing-fixtures.ts'
import { countBins } from './histogram-bins.ts'

/**
 * They reach from 1 to 10, which is 9, so a size of 3 and a count of 3 both put the ends at 4, 7
 * and 10.
 */
const values = [1, 2, 2, 3, 5, 8, 9, 10]

it.each([
  ['<cx:binning><cx:binSize val="3"/></cx:binning>', ['[1, 4] 4', '(4, 7] 1', '(7, 10] 3']],
  ['<cx:binning><cx:binCount val="3"/></cx:binning>', ['[1, 4] 4', '(4, 7] 1', '(7, 10] 3']],
  [
    '<cx:binning intervalClosed="l"><cx:binSize val="4"/></cx:binning>',
    ['[1, 5) 4', '[5, 9) 2', '[9, 13] 2'],
  ],
  [
    '<cx:binning underflow="2" overflow="8"><cx:binSize val="3"/></cx:binning>',
    ['≤ 2 3', '(2, 5] 2', '(5, 8] 1', '> 8 2'],
  ],
  [
    '<cx:binning intervalClosed="l" underflow="2"><cx:binSize val="4"/></cx:binning>',
    ['≤ 2 3', '(2, 6) 2', '[6, 10] 3'],
  ],
  ['<cx:binning underflow="3" overflow="3"/>', ['≤ 3 4', '> 3 4']],
  // There would be too many: they are as wide as a thousand allow.
  [
    '<cx:binning overflow="1.027"><cx:binSize val="1e-300"/></cx:binning>',
    expect.arrayContaining(['[1, 1.000027] 1', '> 1.027 7']),
  ],
  // The width follows from how far the values lie apart.
  ['<cx:binning/>', ['[1, 7.2] 5', '(7.2, 13.4] 3']],
])('counts values between the ends that a histogram has: %s', (binning, bins) => {
  expect(countBins(values, xml(binning)).map(({ name, count }) => `${name} ${count}`)).toEqual(bins)
})

it('has one bin for values that are all the same, and none without any', () => {
  const counts = (...list: number[]) => countBins(list, xml('<cx:binning/>')).map(bin => bin.count)
  expect(counts(4, 4, 4)).toEqual([3])
  expect(counts()).toEqual([])
  // The distance and the squares overflow here, so one bin as wide as the largest number is left.
  // Its end lies below 1e308, yet the last bin takes whatever remains.
  expect(counts(-1e308, 1e308).reduce((sum, count) => sum + count)).toBe(2)
})
