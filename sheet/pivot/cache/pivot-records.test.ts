/*
 * Checks how record rows become columns of places, and that the size limit holds.
 */
import { expect, it } from 'vitest'
import { readRecords } from './pivot-records.ts'
import { SharedItems } from './shared-items.ts'

it('fills in what records leave out, but not without end', () => {
  const fields = Array.from({ length: 3000 }, () => new SharedItems())
  const { columns } = readRecords([[{ type: 'number', value: 4 }], []], fields.slice(0, 2))
  // The empty row adds a missing value: place 1 after the 4, but place 0 where nothing else is
  // stored.
  expect(columns.map(places => [...places])).toEqual([
    [0, 1],
    [0, 0],
  ])
  // 10,000 × 3,000 is 30 million, above the limit of 20 million, though no row stores anything.
  expect(() =>
    readRecords(
      Array.from({ length: 10_000 }, () => []),
      fields,
    ),
  ).toThrow('too much data')
})
