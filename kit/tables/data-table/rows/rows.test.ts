/*
 * Tests the row helpers directly, without a table around them: sorting, pattern filtering,
 * grouping, and telling and undoing changes. The snapshot tests go through `save`, which writes
 * the row keys before it takes the snapshot; the others need no keys.
 */
import { expect, it } from 'vitest'
import type { FieldInfo, TableRow } from '../table-types.ts'
import { categoriesOf } from './categories.ts'
import { passesPatterns } from './field-patterns.ts'
import { RowKeys } from './row-keys.ts'
import { RowSnapshot } from './row-snapshot.ts'
import { sortByKey } from './sort-by-key.ts'

const fields: FieldInfo = {
  columnKey: '_id',
  itemKey: 'id',
  rowInfo: '_rowInfo',
  rowKey: '_key',
  expandableKey: '_expandableKey',
}

function save(rows: readonly TableRow[]) {
  const keys = new RowKeys(fields)
  for (const row of rows) keys.write(row)
  return { keys, snapshot: new RowSnapshot(rows, fields, keys) }
}

it('sorts values of every kind, and the same from any order', () => {
  // Numbers compare as numbers, so 2 precedes 10; strings compare by code unit, so 'B' (66)
  // precedes 'a' (97).
  const sorted = [false, true, 2, 10, 'B', 'a', undefined]
  const sort = (items: readonly unknown[], order: 'ASC' | 'DESC') =>
    sortByKey(items, order, value => ({ value }))
  expect(sort([undefined, 'a', 10, true, 'B', 2, false], 'ASC')).toEqual(sorted)
  expect(sort(['B', undefined, 2, false, 10, 'a', true], 'DESC')).toEqual([...sorted].reverse())
})

it('keeps equal rows in their order, whichever way it sorts', () => {
  const rows = [
    { id: 1, size: 5 },
    { id: 2, size: 3 },
    { id: 3, size: 5 },
  ]
  const ids = (order: 'ASC' | 'DESC') =>
    sortByKey(rows, order, ({ size }) => ({ value: size })).map(({ id }) => id)
  // Descending is not ascending reversed, which would give [3, 1, 2]: rows 1 and 3 compare as 0
  // under either sign, so the stable sort leaves them alone.
  expect([ids('ASC'), ids('DESC')]).toEqual([
    [2, 1, 3],
    [1, 3, 2],
  ])
})

it('filters every row anew by a global expression', () => {
  const rows = [{ name: 'xa' }, { name: 'a' }, { name: 'b', kind: 'b' }, {}]
  const shown = (patterns: Parameters<typeof passesPatterns>[1]) =>
    rows.map(row => passesPatterns(row, patterns))
  // A global expression keeps `lastIndex` after a match: 2 after 'xa', from where a further `test`
  // would miss the 'a' of the next row.
  expect(shown([{ name: /a/g }, { kind: /b/ }])).toEqual([true, true, true, false])
  expect(shown([])).toEqual([false, false, false, false])
})

it('groups by values that are names of objects too, numbers first', () => {
  const rows = ['b', 'a', 10, 'b', 2, 'constructor'].map(kind => ({ kind }))
  // 'constructor' would find an inherited member if groups were looked up in a plain object.
  expect(categoriesOf(rows, 'kind').map(({ key, items }) => [key, items.length])).toEqual([
    ['2', 1],
    ['10', 1],
    ['b', 2],
    ['a', 1],
    ['constructor', 1],
  ])
})

it('brings back one row after it was renamed and moved by sorting', () => {
  const rows = [
    { id: 1, name: 'a', _rowInfo: { disabled: true } },
    { id: 2, name: 'b' },
    { id: 3, name: 'c' },
  ]
  const { snapshot } = save(rows)
  rows[0]!.name = 'z'
  const sorted = [rows[1]!, rows[2]!, rows[0]!]
  // Takes over the new order only; the renamed row still counts as dirty.
  snapshot.follow(sorted)
  expect(snapshot.dirtyRows(sorted)).toEqual([{ id: 1, name: 'z' }])
  expect(snapshot.restoreSome(sorted, [1])).toEqual([
    { id: 2, name: 'b' },
    { id: 3, name: 'c' },
    { id: 1, name: 'a', _rowInfo: { disabled: true } },
  ])
})

it('tells changed rows from sorted ones', () => {
  const rows = [{ name: 'b', tags: ['x'] }, { name: 'a' }]
  const { snapshot, keys } = save(rows)
  const sorted = [...rows].reverse()
  expect(snapshot.isDirty(sorted)).toBe(true)
  snapshot.follow(sorted)
  expect(snapshot.isDirty(sorted)).toBe(false)
  // Changes a nested array in place, which a shallow copy would share and so not notice.
  rows[0]!.tags!.push('y')
  expect(snapshot.isDirty(sorted)).toBe(true)
  // Rows without an id of their own come back as the same rows.
  const restored = snapshot.restore()
  for (const row of restored) keys.write(row)
  // Index 1, as the snapshot followed the reversed order.
  expect(snapshot.dataOf(restored[1]!)).toEqual({ name: 'b', tags: ['x'] })
  expect(snapshot.isDirty(restored)).toBe(false)
})
