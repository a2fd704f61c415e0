/*
 * Of two equal items only the first goes, and no copy is made.
 */
import { expect, it } from 'vitest'
import { removeItems } from './remove-items.ts'

it('removes one item from the list itself', () => {
  const list = ['a', 'b', 'a']
  expect(removeItems(list, 'a')).toBe(list)
  expect(list).toEqual(['b', 'a'])
})
