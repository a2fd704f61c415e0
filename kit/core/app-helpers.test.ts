/*
 * Checks isEqual on pairs that differ in kind, keys or content, and on records that refer to
 * themselves.
 */
import { expect, it } from 'vitest'
import { isEqual } from './app-helpers.ts'

it('compares by kind and content', () => {
  const noon = () => new Date(Date.UTC(2024, 2, 10, 12))
  const cases: [unknown, unknown, boolean][] = [
    [noon(), noon(), true],
    [noon(), noon().getTime(), false],
    [{ a: 1, b: [noon()] }, { b: [noon()], a: 1 }, true],
    [{ a: 1 }, { a: 1, b: undefined }, false],
    [{ a: undefined }, { b: undefined }, false],
    [[], {}, false],
    [null, {}, false],
    ['1', 1, false],
  ]
  for (const [first, second, equal] of cases) expect(isEqual(first, second)).toBe(equal)
})

it('compares records that contain themselves', () => {
  // Each call builds a new record whose self points back at it, so a comparison that simply
  // followed every reference would never come to an end.
  const endless = () => {
    const record: Record<string, unknown> = { id: 1 }
    record.self = record
    return record
  }
  expect(isEqual(endless(), endless())).toBe(true)
})
