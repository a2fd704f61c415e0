/*
 * Checks that `ValueIndex` finds places correctly while it reads each value once and no sooner
 * than needed.
 */
import { expect, it } from 'vitest'
import { ValueIndex } from './value-index.ts'

it('reads a list as far as the values that are sought, and only once', () => {
  const values = ['b', 'a', 'b', 'c', 'b']
  const read: number[] = []
  const list = {
    getLength: () => values.length,
    getValue(at: number) {
      read.push(at)
      return values[at]
    },
  }
  const index = new ValueIndex(value => value as string)
  expect([index.findFirst('a', list), index.findFirst('b', list)]).toEqual([1, 0])
  // Finding "a" took two reads, and "b" at 0 was already noted on the way.
  expect(read).toEqual([0, 1])
  expect(index.findAll('b', list)).toEqual([0, 2, 4])
  expect(index.findFirst('x', list)).toBe(-1)
  expect(read).toEqual([0, 1, 2, 3, 4])
})
