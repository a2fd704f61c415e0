import { expect, it } from 'vitest'
import { getPropByString, isEqual, isNumberLike, isNumberUnit, removeItems } from './values.ts'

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
  const endless = () => {
    const record: Record<string, unknown> = { id: 1 }
    record.self = record
    return record
  }
  expect(isEqual(endless(), endless())).toBe(true)
})

it('removes one item from the list itself', () => {
  const list = ['a', 'b', 'a']
  expect(removeItems(list, 'a')).toBe(list)
  expect(list).toEqual(['b', 'a'])
})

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

it('finds members by path, and only own ones', () => {
  const row = { owner: { name: 'Ada' }, 'a.b': 1, tags: ['x'] }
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
