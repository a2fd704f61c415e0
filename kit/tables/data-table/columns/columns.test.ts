/*
 * Checks the arithmetic of column widths and the layout of a two-row header by plain function
 * calls, then one width in a table that is really mounted. The width cases are rows of name,
 * columns, container width and expected widths, in whole px.
 */
import { expect, it } from 'vitest'
import { named, showTable } from '../testing/show-table.tsx'
import { fitWidths } from './fit-widths.ts'
import { buildHeadingRows } from './heading-rows.ts'

const column = (width: number, minWidth = 10, more = {}) => ({
  width,
  minWidth,
  isFixed: false,
  isOmitted: false,
  ...more,
})

// In the shrinking case the ratio starts at -0.5. 100 would become 50, so it is raised to 90 and
// the others shrink harder, to 74 and 110. The 26 px then left over are shared out as 9, 9 and 8.
it.each([
  ['stretches', [column(100), column(200), column(300)], 1200, [200, 400, 600]],
  ['shrinks down to the least', [column(100, 90), column(200), column(300)], 300, [99, 83, 118]],
  ['spreads what is left over', [column(100), column(100), column(100)], 310, [104, 103, 103]],
  ['leaves fixed ones', [column(50, 10, { isFixed: true }), column(100)], 250, [50, 200]],
  ['gives up where nothing fits', [column(300, 10, { isFixed: true }), column(9)], 200, [300, 9]],
  [
    'makes room for a new one',
    [column(100, 20, { isOmitted: true }), column(200)],
    200,
    [100, 100],
  ],
] as const)('%s', (_, columns, containerWidth, widths) => {
  expect(fitWidths(columns, containerWidth)).toEqual(widths)
})

it('puts the columns of a group below its heading, wherever they stood', () => {
  const columns = [
    { _id: 1, field: 'a', groupKey: 'g' },
    { _id: 2, field: 'b' },
    { _id: 3, field: 'g', type: 'group' },
    { _id: 4, field: 'c', groupKey: 'g' },
    { _id: 5, field: 'nothing', type: 'group' },
  ]
  const rows = buildHeadingRows(columns)
  const spans = rows.firstColumnRow.map(({ _id, _colSpan, _rowSpan }) => [_id, _colSpan, _rowSpan])
  expect(spans).toEqual([
    [2, 1, 2],
    [3, 2, 1],
  ])
  expect(rows.secondColumnRow.map(({ _id }) => _id)).toEqual([1, 4])
  expect(rows.flattenColumns.map(({ _id }) => _id)).toEqual([2, 1, 4])
})

// `Number('60px')` is NaN, so `leastColumnWidth` falls back to what the parts of the header cell
// need.
it('keeps the width of a column whose least width is no number', async () => {
  const { table } = await showTable({
    columns: [
      { _id: 'a', field: 'id', width: 150, minWidth: '60px' },
      { _id: 'b', field: 'name' },
    ],
    currentData: named('x'),
  })
  expect(table.colsData.a).toBe('150')
})
