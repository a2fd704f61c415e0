/*
 * Checks which paths lead to a value and which end in undefined.
 */
import { expect, it } from 'vitest'
import { getPropByString } from './prop-by-string.ts'

it('finds members by path, and only own ones', () => {
  const row = { owner: { name: 'Ada' }, 'a.b': 1, tags: ['x'] }
  // "a.b" is a member's whole name. "length" is asked of a string, not an object, and
  // "constructor" is inherited.
  const paths = ['owner.name', 'a.b', 'tags.0', 'owner.name.length', 'constructor.name', 'gone.on']
  expect(paths.map(path => getPropByString(row, path))).toEqual([
    'Ada',
    1,
    'x',
    undefined,
    undefined,
    undefined,
  ])
})
