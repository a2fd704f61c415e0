import { describe, expect, it } from 'vitest'
import { createMoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { Filter } from './filter.ts'

const condition = { type: 'value', value: ['a'] }

/** A filter over rows 2 to 10, and what it tells from then on. */
function setUp(firstCol = 0, lastCol = 3, conditions: (object | null)[] = []) {
  const filter = new Filter('f1', new SheetRange(2, firstCol, 10, lastCol), conditions, true)
  const events: unknown[] = []
  filter.events.on('*', (name, change) => {
    events.push(change ? [name, ...Object.values(change)] : name)
  })
  return { filter, events }
}

const range = (r1: number, c1: number, r2: number, c2: number) => new SheetRange(r1, c1, r2, c2)

describe('a filter over rows 2 to 10 and columns 0 to 3', () => {
  it.each<[string, (filter: Filter) => unknown, unknown[], number[] | null]>([
    ['inserts above', f => f.afterCreateRow(2, 3), ['rangeChange'], [5, 0, 13, 3]],
    [
      'inserts inside',
      f => f.afterCreateRow(5, 3),
      [['insertRowRange', 3, 3], 'rangeChange'],
      [2, 0, 13, 3],
    ],
    [
      'removals over the header',
      f => f.afterRemoveRow(0, 5),
      [['removeRowRange', 0, 3], 'rangeChange'],
      [0, 0, 5, 3],
    ],
    [
      'the removal of all rows',
      f => f.afterRemoveRow(2, 9),
      [['removeColRange', 0, 4], ['removeRowRange', 0, 9], 'rangeChange'],
      null,
    ],
    [
      'a new range that overlaps the old one',
      f => f.setRange(range(4, 0, 15, 1)),
      [['insertRowRange', 9, 5], ['removeRowRange', 0, 2], ['removeColRange', 2, 2], 'rangeChange'],
      [4, 0, 15, 1],
    ],
    [
      'moves inside',
      f => f.beforeMove('row', createMoveSections(4, 2, 3, false)),
      [['moveRowRange', 2, 2, 3]],
      [2, 0, 10, 3],
    ],
    [
      'removed cells at its top',
      f => f.notifyRemoveRange(range(0, 0, 4, 5)),
      [['removeRowRange', 0, 3], 'rangeChange'],
      [5, 0, 10, 3],
    ],
    [
      'moved cells that hold it',
      f => f.notifyMoveRange(range(0, 0, 12, 5), range(1, 2, 13, 7), false),
      ['rangeChange'],
      [3, 2, 11, 5],
    ],
    [
      'cells that move up over its rows',
      f => f.notifyMoveRange(range(6, 0, 20, 3), range(4, 0, 18, 3), true),
      [['removeRowRange', 2, 2]],
      [2, 0, 8, 3],
    ],
  ])('follows %s', (_, change, expected, corners) => {
    const { filter, events } = setUp()
    change(filter)
    expect(events).toEqual(expected)
    expect(filter.toJSON().range).toEqual(corners)
  })
})

it('keeps each condition with its column', () => {
  const { filter } = setUp(4, 9, [condition, null, null, condition])
  filter.afterCreateCol(6, 2)
  expect([4, 7, 9].map(col => filter.hasCondition(col))).toEqual([true, false, true])
  filter.afterRemoveCol(5, 3)
  expect(filter.toJSON().filters).toEqual([condition, null, condition])
})

it.each([
  { axis: 'rows inside', remove: [4, 3] as const },
  { axis: 'rows at the end', remove: [9, 5] as const },
  { axis: 'all rows', remove: [1, 12] as const },
])('takes back $axis that were removed', ({ remove: [index, count] }) => {
  const { filter } = setUp(0, 3, [null, condition])
  const removal = filter.collectRemovedRowInfo(index, count)!
  filter.afterRemoveRow(index, count)
  filter.afterCreateRow(index, count)
  filter.repairRow(removal, index)
  expect(filter.toJSON()).toMatchObject({ range: [2, 0, 10, 3], filters: [null, condition] })
})

it.each([
  { part: 'top', cells: range(0, 0, 4, 5) },
  { part: 'last column', cells: range(2, 3, 10, 3) },
  { part: 'whole', cells: range(0, 0, 12, 5) },
])('takes back its $part when removed cells return', ({ cells }) => {
  const { filter } = setUp(0, 3, [null, null, null, condition])
  const before = filter.toJSON()
  const removal = filter.notifyRemoveRange(cells)
  expect(filter.toJSON()).not.toEqual(before)
  filter.notifyRemoveRange(cells, removal)
  expect(filter.toJSON()).toEqual(before)
})

it('records the conditions of columns that will be removed', () => {
  const { filter } = setUp(5, 10, [condition])
  expect(filter.collectRemovedColInfo(3, 5)).toEqual({
    filterId: 'f1',
    range: [2, 2, 10, 4],
    index: 3,
    amount: 5,
    dim: 'col',
    filters: [condition, null, null],
  })
})

it('undoes a move that took columns out of it', () => {
  const { filter } = setUp(4, 9, [condition, null, condition])
  const removal = filter.beforeMove('col', createMoveSections(4, 2, 10, false))!
  expect(filter.toJSON().range).toEqual([2, 4, 10, 7])
  filter.beforeMove('col', createMoveSections(4, 10, 2, true), removal)
  expect(filter.toJSON()).toMatchObject({
    range: [2, 4, 10, 9],
    filters: [condition, null, condition],
  })
})

it('refuses conditions outside and moves of its header', () => {
  const { filter, events } = setUp()
  expect(filter.setCondition(4, condition)).toBe(false)
  expect(filter.checkMoveEnable(0, 2, 2, true)).toBe(false)
  expect(filter.checkMoveEnable(1, 1, 2, false)).toBe(true)
  filter.setEnabled(false)
  expect(filter.setCondition(0, condition)).toBe(false)
  expect(events).toEqual([])
})
