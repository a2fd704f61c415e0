/*
 * Checks that `deepMerge` lays several changes over a base in turn and leaves both that base and
 * prototypes untouched.
 */
import { expect, it } from 'vitest'
import { deepMerge } from './deep-merge.ts'

it('merges records member by member, keeps what is absent and takes lists whole', () => {
  const base = { at: { x: 1, y: 2 }, sizes: [1, 2, 3], label: 'a' }
  expect(deepMerge(base, { at: { y: 5 }, label: null }, null, { sizes: [9] })).toEqual({
    at: { x: 1, y: 5 },
    sizes: [9],
    label: 'a',
  })
  expect(base).toEqual({ at: { x: 1, y: 2 }, sizes: [1, 2, 3], label: 'a' })
})

it('leaves prototypes alone', () => {
  // Unlike an object literal, `JSON.parse` makes `__proto__` an own member, so `Object.entries`
  // lists it.
  const merged = deepMerge<object>({}, JSON.parse('{"__proto__":{"evil":1}}'))
  expect('evil' in merged).toBe(false)
})
