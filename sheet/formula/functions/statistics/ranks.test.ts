/*
 * Checks picking values by rank, percentiles and ranks within inline lists, including places and
 * shares out of range.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

it.each([
  ['LARGE({3,5,4},1.8)', 5],
  ['SMALL({3,5,4},1.8)', 3],
  ['SMALL({3,5,4},{1,4})', [[3, '#NUM!']]],
  ['LARGE({3,5,4},0)', '#NUM!'],
  ['PERCENTILE({1,3,2,4},0.3)', 1.9],
  ['PERCENTILE({1,3},1.1)', '#NUM!'],
  ['PERCENTILE.EXC({1,2,3,6,6,6,7,8,9},0.25)', 2.5],
  ['PERCENTILE.EXC({7},0.99)', 7],
  ['PERCENTILE.EXC({1,2},0.1)', '#NUM!'],
  ['QUARTILE({1,2,4,7,8,9,10,12},1.9)', 3.5],
  ['QUARTILE({1,2},5)', '#NUM!'],
  ['QUARTILE.EXC({6,7,15,36,39,40,41,42,43,47,49},1)', 15],
  ['PERCENTRANK({1,2,3,4},2.5,2)', 0.5],
  ['PERCENTRANK({1,2,3,4},5)', '#N/A'],
  ['PERCENTRANK({1,1E17},1E17)', 1],
  ['PERCENTRANK({13,12,11,8,4,3,2,1,1,1},5)', 0.583],
  ['PERCENTRANK.EXC({1,2,3,6,6,6,7,8,9},5.43)', 0.381],
  ['RANK(2,{1,2,2,3})', 2],
  ['RANK(3,{1,2,2,3},1)', 4],
  ['RANK(9,{1,2,2,3})', '#N/A'],
  ['RANK.AVG(2,{1,2,2,3})', 2.5],
  ['RANK.AVG(3,{1,2,2,3})', 1],
])('%s', (formula, value) => {
  // An array of places gives rows of results, as in [[3, '#NUM!']], so the comparison is by
  // content. Numbers must match exactly: 0.583 holds only because PERCENTRANK cuts its result to
  // three digits.
  expect(calculate(formula)).toEqual(value)
})
