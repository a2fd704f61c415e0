/*
 * Checks that a set of places reaches past 32 bits, intersects with a shorter set, and allocates
 * no words when empty.
 */
import { expect, it, vi } from 'vitest'
import { indicesToBitmask } from './bitmask.ts'

it('has places beyond the bits of a number', () => {
  // 31 and 32 lie on either side of a word's end.
  const places = [0, 31, 32, 1000]
  const mask = indicesToBitmask(places)
  const has = (one: typeof mask) => [0, 1, 31, 32, 33, 1000, 5000].filter(at => one.has(at))
  expect(has(mask)).toEqual(places)
  expect(has(mask.and(indicesToBitmask([1, 31, 5000])))).toEqual([31])
})

it('takes no memory where there is nothing in it', () => {
  const created = vi.spyOn(globalThis, 'Uint32Array')
  indicesToBitmask([])
  expect(created).toHaveBeenCalledExactlyOnceWith(0)
  created.mockRestore()
})
