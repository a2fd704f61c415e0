/*
 * Checks the small value helpers by calling them directly with literal input, mostly edge cases
 * such as null, zero, NaN, repeated values and text that will not parse. Several helpers are
 * passed straight to map over a mixed list, so that one expectation covers several inputs.
 */
import { expect, it } from 'vitest'
import { escapeHtml } from '#common/markup/html-escape.ts'
import { positiveModulo } from '#common/positive-modulo.ts'
import { capitalize } from './capitalize.ts'
import { unionArrays } from './lists.ts'
import { compareFloat, isIntegerLike, signOf, toFiniteNumber } from './numbers.ts'
import { deepCopyJson, extendObject, invertObject, makeEnum } from './records.ts'
import { parseJsonObjectSafe, stringifyJsonSafe } from './safe-json.ts'

it('unites lists', () => {
  expect(unionArrays([1, 2], null, [2, 3, 3])).toEqual([1, 2, 3, 3])
  expect(unionArrays([1], [2, 2], [1, 3])).toEqual([1, 2, 3])
})

it('reads numbers', () => {
  expect(['12', '', 0, Number.POSITIVE_INFINITY, null].map(toFiniteNumber)).toEqual([
    12,
    undefined,
    0,
    undefined,
    undefined,
  ])
  // In JavaScript -8 % 4 is -0, which toEqual tells apart from 0.
  expect([positiveModulo(-1, 4), positiveModulo(-8, 4)]).toEqual([3, 0])
  expect([
    signOf(0, false, 1),
    signOf(0, true),
    signOf('x', false, -5),
    signOf(Number.NaN, true),
    signOf(Number.NaN),
  ]).toEqual([1, 0, -1, 0, 1])
  expect([compareFloat(1, 1 + 1e-7), compareFloat(1, 2)]).toEqual([0, -1])
  expect(['3', 3, '3.5', 'x'].map(isIntegerLike)).toEqual([true, true, false, false])
})

it('makes records without inherited members', () => {
  expect('toString' in makeEnum(['a', 'b'])).toBe(false)
  expect({ ...makeEnum(['a', 'b']) }).toEqual({ a: 0, b: 1 })
  expect({ ...invertObject({ a: 'x', b: 'x' }) }).toEqual({ x: 'b' })
  const target = { list: [1] }
  const copy = extendObject({ b: 2, c: undefined }, target, true, ['b', 'c'])
  expect(copy).toEqual({ list: [1], b: 2 })
  expect(copy.list).not.toBe(target.list)
  // JSON.parse makes __proto__ an own key, where an object literal would set the prototype. Plain
  // assignment onto {} would do that too, and leave Object.keys empty.
  const named = JSON.parse('{ "__proto__": { "a": 1 } }')
  expect(Object.keys(extendObject(named, {}, true))).toEqual(['__proto__'])
  expect(Object.keys(extendObject(named, {}))).toEqual(['__proto__'])
  expect('toString' in deepCopyJson({ inner: {} }).inner).toBe(false)
})

it('writes and reads JSON only where it says something', () => {
  const loop: Record<string, unknown> = {}
  loop.self = loop
  // {}, [] and 12 give two characters each, the loop makes JSON.stringify throw, and undefined has
  // no text.
  expect([{}, [], 12, loop, undefined].map(stringifyJsonSafe)).toEqual(Array(5).fill(undefined))
  expect(stringifyJsonSafe({ a: 1 })).toBe('{"a":1}')
  expect(['[1]', 'null', 'x', ''].map(parseJsonObjectSafe)).toEqual(Array(4).fill(undefined))
})

it('changes texts', () => {
  // U+10428 takes two UTF-16 units, so upper-casing the first unit alone would leave it as it is.
  expect(['border', 'e\u0301a', '\u{10428}x', null].map(capitalize)).toEqual([
    'Border',
    'E\u0301a',
    '\u{10400}x',
    '',
  ])
  expect(escapeHtml('<a href="?b&c">')).toBe('&lt;a href=&quot;?b&amp;c&quot;&gt;')
})
