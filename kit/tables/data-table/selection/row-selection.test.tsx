/*
 * Draws whole tables with `showTable`, clicks their rows or changes their props, and compares the
 * selection that comes of it with the expected one. `settle` has to come before a look at what the
 * table does later than the click, such as redrawn rows, "selected-change" or sorted rows. The set
 * in `selectIndexes` can be read straight after a click.
 */
import { expect, it } from 'vitest'
import { click, named, settle, showTable } from '../testing/show-table.tsx'

const ten = () => named(...Array.from({ length: 10 }, (_, i) => `row ${i}`))
const columns = () => [{ field: 'name' }]
const shift = { shiftKey: true }
const ctrl = { ctrlKey: true, metaKey: true }

type Click = readonly [index: number, keys?: MouseEventInit]

// A case gives its title, the selection mode, the clicks and the indexes left selected. Where a
// range is taken away, 1 to 4 are selected first; the last click then removes 2 to 4, as the range
// runs back from its former end at 4.
it.each<[string, string, Click[], number[]]>([
  ['selects one row at a time', 'none', [[1], [3, ctrl]], [3]],
  ['toggles rows by plain clicks', 'checkbox', [[1], [3], [5], [3]], [1, 5]],
  ['begins a range anew at its anchor', 'file-list', [[2], [5, shift], [4, shift]], [2, 3, 4]],
  [
    'adds a range to the others',
    'file-list',
    [[1], [4, ctrl], [6, { ...shift, ...ctrl }]],
    [1, 4, 5, 6],
  ],
  [
    'takes a range away that ends on a selected row',
    'file-list',
    [[1], [4, shift], [2, { ...shift, ...ctrl }]],
    [1],
  ],
  ['passes over rows that cannot be selected', 'file-list', [[6], [8, shift]], [6, 8]],
  ['has one radio button on', 'radio', [[2], [4]], [4]],
])('%s', async (_, selectionMode, clicks, selected) => {
  const rows = ten()
  // Only the case that goes from 6 to 8 crosses this row, so the same rows serve the others.
  Object.assign(rows[7]!, { _rowInfo: { unselectable: true } })
  const { table, row } = await showTable({ columns: columns(), currentData: rows, selectionMode })
  for (const [index, keys] of clicks) click(row(index), keys)
  await settle()
  // Without a comparator, `sort` goes by text, which agrees with the numbers while indexes have
  // one digit.
  expect([...table.selectIndexes].sort()).toEqual(selected)
  const shown = [...table.$el.querySelectorAll('.row-selected')].map(element =>
    Number(element.getAttribute('index')),
  )
  expect(shown).toEqual(selected)
})

it('reports a change once, with its rows', async () => {
  const { row, emitted } = await showTable(
    { columns: columns(), currentData: ten(), selectionMode: 'file-list' },
    { heard: ['selected-change', 'rowclick'] },
  )
  click(row(1))
  click(row(3), shift)
  await settle()
  // Each click reports at once, but the watcher runs after both, so two changes make a single
  // "selected-change". The ids below are one above the indexes.
  expect(emitted.map(([name]) => name)).toEqual(['rowclick', 'rowclick', 'selected-change'])
  expect(emitted[2]).toMatchObject([
    'selected-change',
    { indexes: [1, 2, 3], rows: [{ id: 2 }, { id: 3 }, { id: 4 }] },
  ])
})

it('selects the rows that say so themselves, and keeps those that no click may change', async () => {
  const rows = ten()
  Object.assign(rows[2]!, { _rowInfo: { defaultSelected: true } })
  Object.assign(rows[4]!, { _rowInfo: { defaultSelected: true, unselectable: true } })
  const { table } = await showTable({
    columns: columns(),
    currentData: rows,
    selectionMode: 'checkbox',
    defaultSelected: true,
  })
  expect([...table.selectIndexes]).toEqual([2, 4])
  table.clearSelectedRows()
  // Being unselectable, row 4 was put into `forceSelectedItems` by `selectByDefault`; row 2 was
  // not, and goes.
  expect([...table.selectIndexes]).toEqual([4])
})

it('selects the clicked row alone when the other end of the range is not to be seen', async () => {
  const { table, row } = await showTable({
    columns: columns(),
    currentData: ten(),
    selectionMode: 'file-list',
    pagination: { data: 'pagination' },
    pageSize: 5,
  })
  click(row(1))
  table.setCurrentPageNum(2)
  await settle()
  click(row(7), shift)
  expect([...table.selectIndexes]).toEqual([7])
})

it('keeps rows that no click may change, wherever sorting and new rows put them', async () => {
  const rows = () => [
    { id: 1, name: 'b', _rowInfo: { defaultSelected: true, unselectable: true } },
    { id: 2, name: 'a' },
  ]
  const { table, header, props } = await showTable({
    columns: [{ field: 'name', title: 'Name' }],
    currentData: rows(),
    selectionMode: 'checkbox',
    defaultSelected: true,
  })
  const selected = () => table.getRows([...table.selectIndexes]).map(row => Reflect.get(row!, 'id'))
  click(header('Name'))
  await settle()
  table.clearSelectedRows()
  // The first 1 is an id, the second an index: sorted by name, "a" comes first, which moves the
  // row with id 1 from index 0 to 1.
  expect([selected(), [...table.selectIndexes]]).toEqual([[1], [1]])
  // With false, `selectDefaultAfterRender` returns at once, so a row that is selected below was
  // carried over, not selected afresh.
  props.defaultSelected = false
  props.currentData = [{ id: 3, name: '0' }, ...rows()]
  await settle()
  table.clearSelectedRows()
  expect(selected()).toEqual([1])
  props.currentData = [{ id: 3, name: '0' }]
  await settle()
  expect(selected()).toEqual([])
})

it('extends a range as the categories stand, not as the rows came', async () => {
  const rows = ['a', 'b', 'c'].map((kind, id) => ({ id, name: kind, kind }))
  const { table, host } = await showTable({
    columns: columns(),
    currentData: rows,
    groupTable: true,
    groupInfo: {
      category: 'kind',
      sortCategoryFn: (a: { key: string }, b: { key: string }) =>
        'bac'.indexOf(a.key) - 'bac'.indexOf(b.key),
    },
    selectionMode: 'file-list',
  })
  const [first, second] = host.querySelectorAll('tbody tr')
  click(first!)
  click(second!, shift)
  // Left unsorted on purpose of the check: the range starts in "b", which the comparator puts
  // before "a".
  expect([...table.selectIndexes]).toEqual(['b:0', 'a:0'])
})

it('reports each row that is selected from the start as if it had been clicked', async () => {
  const { emitted } = await showTable(
    { columns: columns(), currentData: ten(), selectionMode: 'checkbox', defaultSelected: [4, 2] },
    { heard: ['rowclick'] },
  )
  // The lists of a report are getters; the spread reads them into plain members that can be
  // compared.
  const reports = emitted.map(([, report]) => ({ ...(report as object) }))
  const rowAt = (index: number) => expect.objectContaining({ name: `row ${index}` })
  expect(reports).toEqual([
    { indexes: [4], rows: [rowAt(4)] },
    { indexes: [4, 2], rows: [rowAt(4), rowAt(2)] },
  ])
})
