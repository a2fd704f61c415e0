/*
 * Filters mixed lists through both predicates, so that a wrongly accepted or refused value shows
 * up by itself in the failed comparison.
 */
import { expect, it } from 'vitest'
import { isNumberLike, isNumberUnit } from './lengths.ts'

it('knows texts that write numbers', () => {
  const numbers = [3, '12', '-7', '.5', '1.25']
  const others = ['', '-', '1e3', ' 1', '0x10', Number.NaN, null, '12px']
  expect(numbers.filter(isNumberLike)).toEqual(numbers)
  expect(others.filter(isNumberLike)).toEqual([])
  expect(['12px', '50%', '-1.5em', '12', 'px'].filter(isNumberUnit)).toEqual([
    '12px',
    '50%',
    '-1.5em',
  ])
})
