/*
 * Checks what becomes of the items, names and axes of a pivot table when its columns, its groups
 * or its layout change. The first two tests hand small lists straight to the item functions. The
 * others build a table from rows of cells, headers first, change it or its cache, and read back
 * names, axes, labels or items. Tests share no state, but the steps within one build on each
 * other, so their order matters.
 */
import { expect, it } from 'vitest'
import { noGroups } from '../cache/pivot-group.ts'
import { createPivotTable } from '../testing/create-pivot-table.ts'
import { buildPivotFieldsFromCache } from './build-pivot-fields.ts'
import { makeItem, mergePivotItems, readFieldItems } from './field-items.ts'

const texts = (...values: string[]) => values.map(value => ({ type: 'string' as const, value }))

it('keeps the order and the looks of items while their column changes', () => {
  const [banana, cherry, capital] = texts('banana', 'cherry', 'BANANA').map(makeItem)
  // "Banana" takes over the hidden item by its case-folded key and gets index 1. That key is then
  // used up, so "BANANA" finds nothing and is dropped, as is "cherry". "apple" had no item and
  // comes last.
  const merged = mergePivotItems(texts('apple', 'Banana'), [
    { ...banana!, hidden: true },
    cherry!,
    capital!,
  ])
  expect(merged.map(({ value, sharedIndex, hidden }) => [value, sharedIndex, hidden])).toEqual([
    ['Banana', 1, true],
    ['apple', 0, false],
  ])
})

it('reads the items that a file has, and adds the others', () => {
  // Index 9 lies beyond the three values, so that entry is dropped.
  const stored = [{ sharedIndex: 2, caption: 'Top' }, { sharedIndex: 9 }]
  const items = readFieldItems(texts('a', 'b', 'c'), stored)
  expect(items.map(({ value, caption }) => [value, caption])).toEqual([
    ['c', 'Top'],
    ['a', null],
    ['b', null],
  ])
})

it('names columns apart that have the same header', () => {
  const { cache } = createPivotTable([
    ['Amount', 'amount', 'Date'],
    [1, 2, 3],
  ])
  // The source starts at column index 2, hence C1 and D1 in the names. Null leaves a field with
  // the name from the cache.
  const { pivotFields } = buildPivotFieldsFromCache(cache.fields, { row: 0, col: 2 })
  expect(pivotFields.map(({ name }) => name)).toEqual(['Amount (C1)', 'amount (D1)', null])
})

it('forgets what stood on a column that is gone', () => {
  const table = createPivotTable(
    [
      ['Item', 'Sales', 'Tax'],
      ['a', 1, 2],
    ],
    {
      row: ['Item'],
      data: [
        { of: 'Sales', id: 's' },
        { of: 'Tax', id: 't' },
      ],
      looks: { Item: { sorting: { type: 'asc', fieldId: 't' } } },
    },
  )
  // Without the third column, data field "t" goes, and with it the sorting that refers to it.
  const { pivotFields, fields } = buildPivotFieldsFromCache(
    table.cache.fields.slice(0, 2),
    { row: 0, col: 0 },
    table,
  )
  expect([fields.data.map(({ id }) => id), fields.col]).toEqual([['s'], []])
  expect(pivotFields[0]!.sorting).toEqual({ type: 'manual', fieldId: null })
})

it('keeps the values field last, and only while there are several data fields', () => {
  const table = createPivotTable(
    [
      ['A', 'B', 'C'],
      ['a', 'b', 1],
    ],
    { row: ['A'], data: ['C'] },
  )
  const read = () =>
    (['row', 'col'] as const).map(axis => table.getAxisFields(axis).map(({ fieldId }) => fieldId))
  expect(table.moveAxisField('values_field', 'row', -1)).toBe(false)
  const second = table.addDataField('C')!
  expect(read()).toEqual([['A'], ['values_field']])

  table.moveAxisField('values_field', 'row', 0)
  // Without B, the row holds A and the values field. Position 2 would be after the values, so it
  // becomes 1.
  table.moveAxisField('B', 'row', 2)
  expect(read()).toEqual([['A', 'B', 'values_field'], []])
  expect(table.moveAxisField('values_field', 'page', 0)).toBe(false)
  table.moveAxisField('A', 'row', 3)
  expect(read()).toEqual([['B', 'A', 'values_field'], []])

  table.removeDataField(second.id)
  expect(read()).toEqual([['B', 'A'], []])
})

it('takes off all fields, and places them as listed', () => {
  const table = createPivotTable(
    [
      ['A', 'B', 'C'],
      ['a', 'b', 1],
    ],
    { row: ['A'], page: ['B'], data: ['C', 'C'] },
  )
  // Taken before the reset: lists on the axes are replaced rather than changed, so this copy keeps
  // the old layout.
  const { fields } = table.toJSON()
  table.getPivotFieldById('A')!.items = [{ ...makeItem(texts('a')[0]!, 0), hidden: true }]
  table.resetFields()
  expect(table.getPivotFieldById('A')!.items[0]!.hidden).toBe(false)
  table.resetAllAxis()
  expect(table.hasAxisFields()).toBe(false)
  // Data fields come back under their listed ids and names, as these are passed on as the record.
  // A was on no page axis, so its entry gets the default selection.
  table.applyAllAxis({ ...fields, row: [{ fieldId: 'B' }], page: [{ fieldId: 'A' }] })
  expect(table.toJSON().fields).toEqual({
    ...fields,
    row: [{ fieldId: 'B' }],
    page: [{ fieldId: 'A', selected: null, allowMultiple: true }],
  })
})

it('says what a line shows, also where the source was empty', () => {
  const table = createPivotTable(
    [
      ['A', 'B', 'C'],
      ['a', null, 1],
    ],
    {
      row: ['A', 'B'],
      data: ['C', 'C'],
      looks: {
        A: { items: [{ sharedIndex: 0, caption: 'Top' }] },
        B: { items: [{ sharedIndex: 0, caption: '' }] },
      },
    },
  )
  table.moveAxisField('values_field', 'row', -1)
  // One shared index for each level: A, B, then the values field, where 1 is the second data
  // field. B's empty caption falls through to its null value, and so to the text for missing
  // items.
  const line = { type: 'data', items: [0, 0, 1], dataField: 1 }
  expect(table.getRowColItemLabels('row', line)).toEqual(['Top', '(Blank)', 'Sum of C2'])
  expect(table.getRowColItemLabels('row', { type: 'data', items: [7] })).toEqual([''])
})

it('groups nothing by hand in a column that a damaged file groups by dates', () => {
  const { cache } = createPivotTable([['A'], ['x'], ['y']], { row: ['A'] })
  const group = { ...noGroups, type: 'datetime', grouping: { interval: 'years' } } as const
  cache.getField('A')!.group = group
  const [x, name] = texts('x', 'Group1')
  expect(cache.setManualGroup('g', 'A', [[x!, name!]], null)).toBe(false)
  expect(cache.getField('A')!.group).toBe(group)
})

it('knows what a group by hand gathers, and forgets the looks of items when asked to', () => {
  const table = createPivotTable([['A'], ['x'], ['y'], ['z']], { row: ['A'] })
  const { cache } = table
  const [x, y, z, group] = texts('x', 'y', 'z', 'Group1')
  cache.setManualGroup(
    'g',
    'A',
    [
      [x!, group!],
      [z!, group!],
    ],
    'A',
  )
  expect(cache.getGroupBaseItems('g', group!)).toEqual([x, z])
  expect(cache.getGroupBaseItems('g', y!)).toEqual([y])

  // Looked up anew each time, because an update from the cache replaces the field objects.
  const field = () => table.getPivotFieldById('A')!
  field().sortItems('desc')
  table.updatePivotFieldsByCache()
  expect(field().items[0]!.value).toBe('z')
  // Naming A drops its descending order, so the items return to the order of the data.
  table.updatePivotFieldsByCache(new Set(['A']))
  expect(field().items[0]!.value).toBe('x')
})
