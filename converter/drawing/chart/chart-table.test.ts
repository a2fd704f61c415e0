/*
 * Checks that `toTable` and `findColumns` agree on where a wide table ends, as both take their
 * limit from the same widest row.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import { findColumns, toTable } from './chart-table.ts'
import type { ReadSeries } from './read-series.ts'

it('finds no column for categories that are cut off, as a table with so many series has no room for them', () => {
  const one: ReadSeries = {
    group: { kind: 'bar', element: makeElement('c:barChart'), axis2: false, axes: [] },
    name: 'Sales',
    hasOwnName: true,
    categories: [],
    values: new Array<number>(1990).fill(1),
    trends: [],
    errors: [],
    config: { label: {} },
  }
  const series = new Array<ReadSeries>(255).fill(one)
  // A row has 1953 cells here, the first of which is the name, so columns run from 0 to 1951.
  const lastColumn = toTable(series, false)[0]!.length - 2
  const columnOf = findColumns(series, place => place)
  expect([lastColumn, columnOf(1951), columnOf(1952)]).toEqual([1951, 1951, undefined])
})
