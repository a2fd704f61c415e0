/*
 * Builds small tables, calculates them and compares what their cells show with expected values.
 * `show` serves tables that are calculated once and turns each row into one string. Tests that
 * change a table after it is made, or need exact numbers, keep it and read its cells themselves.
 */
import { expect, it } from 'vitest'
import type { PivotFieldJson, PivotValue } from '../pivot-json.ts'
import { calcPivotTable } from '../testing/calc-pivot-table.ts'
import { createPivotTable, type TestTable, type TestValue } from '../testing/create-pivot-table.ts'

/**
 * The amounts are powers of two, so that a sum tells which records went into it: 5 can only be 1 +
 * 4, the two of East with product a.
 */
const sales: TestValue[][] = [
  ['Region', 'Product', 'Year', 'Sales'],
  ['East', 'a', 2020, 1],
  ['East', 'b', 2020, 2],
  ['East', 'a', 2021, 4],
  ['West', 'b', 2021, 8],
]

const text = (value: string): PivotValue => ({ type: 'string', value })

/** The values of a table, row by row; "_" stands for an empty cell. */
function show(rows: TestValue[][], table: TestTable): string[] {
  const { cells } = calcPivotTable(createPivotTable(rows, table))
  return cells.map(row => row.map(({ value }) => value ?? '_').join(' | '))
}

it('sums up by rows, and by the items above them', () => {
  const table = { row: ['Region', 'Product'], data: ['Sales'] }
  expect(show(sales, table)).toEqual([
    'Row Labels | Sum of Sales',
    'East | 7',
    'a | 5',
    'b | 2',
    'West | 8',
    'b | 8',
    'Grand Total | 15',
  ])
})

// No record has West together with 2020, so that cell stays empty rather than 0.
it('crosses rows with columns', () => {
  expect(show(sales, { row: ['Region'], col: ['Year'], data: ['Sales'] })).toEqual([
    'Sum of Sales | Column Labels | _ | _',
    'Row Labels | 2020 | 2021 | Grand Total',
    'East | 3 | 4 | 7',
    'West | _ | 8 | 8',
    'Grand Total | 3 | 12 | 15',
  ])
})

// The subtotal settings stand at Product, yet they change the total lines of East and West, the
// Region items above it.
it.each<[string, TestTable['looks'], string[]]>([
  [
    'below its items',
    { Product: { subtotalTop: false } },
    ['East | _', 'a | 5', 'b | 2', 'East Total | 7', 'West | _', 'b | 8', 'West Total | 8'],
  ],
  [
    'by several functions',
    { Product: { subtotals: ['sum', 'max'] } },
    ['East | _', 'a | 5', 'b | 2', 'East Total | 7', 'East Total | 4', 'West | _', 'b | 8'],
  ],
  [
    'in columns of their own',
    { Region: { compact: false, outline: false } },
    ['East | a | 5', '_ | b | 2', 'East Total | _ | 7', 'West | b | 8', 'West Total | _ | 8'],
  ],
  [
    'not at all',
    { Product: { subtotals: 'none' } },
    ['East | _', 'a | 5', 'b | 2', 'West | _', 'b | 8', 'Grand Total | 15'],
  ],
  [
    'with a blank line',
    { Region: { blankRow: true } },
    ['East | 7', 'a | 5', 'b | 2', '_ | _', 'West | 8', 'b | 8', '_ | _'],
  ],
  [
    'with blank lines after each of the innermost ones',
    { Product: { blankRow: true } },
    ['East | 7', 'a | 5', '_ | _', 'b | 2', '_ | _', 'West | 8', 'b | 8', '_ | _'],
  ],
])('shows the totals of an item %s', (_, looks, lines) => {
  const shown = show(sales, { row: ['Region', 'Product'], data: ['Sales'], looks })
  // Leaves out the header and compares only as many lines as a case lists, so a case may stop
  // before the grand total.
  expect(shown.slice(1, lines.length + 1)).toEqual(lines)
})

// A maximum is taken over the records, not summed over the lines: the grand total is 8, not 4 + 8.
it('has a column for each data field, and no total of them', () => {
  const data = ['Sales', { of: 'Sales', aggregation: 'max' }]
  expect(show(sales, { row: ['Region'], data })).toEqual([
    'Row Labels | Sum of Sales | Max of Sales',
    'East | 7 | 4',
    'West | 8 | 8',
    'Grand Total | 15 | 8',
  ])
})

it('keeps a line for each data field of a folded item', () => {
  const table = createPivotTable(sales, {
    row: ['Region'],
    data: ['Sales', { of: 'Sales', aggregation: 'max' }],
  })
  // Puts the data fields on lines of their own below each region. Folding East must not take its
  // two lines away, since they hold its only values.
  table.moveAxisField('values_field', 'row', -1)
  table.setFieldItemAttr('Region', 'folded', [[{ type: 'string', value: 'East' }, true]])
  const { cells } = calcPivotTable(table)
  expect(cells.map(row => row.map(({ value }) => value ?? '_').join(' | '))).toEqual([
    'Row Labels | _',
    'East | _',
    'Sum of Sales | 7',
    'Max of Sales | 4',
    'West | _',
    'Sum of Sales | 8',
    'Max of Sales | 8',
    'Total Sum of Sales | 15',
    'Total Max of Sales | 8',
  ])
})

// Each case gives the result for 1 to 4, then for texts alone. The squared deviations from the
// mean of 2.5 add up to 5, hence 5 / 3 for `var` and 5 / 4 for `varP`. `countA` takes in the text
// but not the gap.
it.each([
  ['sum', 10, 0],
  ['avg', 2.5, '#DIV/0!'],
  ['count', 4, 0],
  ['countA', 5, 2],
  ['max', 4, 0],
  ['min', 1, 0],
  ['product', 24, 0],
  ['var', 5 / 3, '#DIV/0!'],
  ['varP', 1.25, '#DIV/0!'],
  ['stdDev', Math.sqrt(5 / 3), '#DIV/0!'],
  ['stdDevP', Math.sqrt(1.25), '#DIV/0!'],
])('%s of 1, 2, 3, 4, a text and a gap is %s, and of texts %s', (aggregation, numbers, texts) => {
  const rows = [
    ['Kind', 'Value'],
    ...[1, 2, 3, 4, 'x', null].map(value => ['n', value]),
    ['t', 'x'],
    ['t', 'y'],
  ]
  const table = createPivotTable(rows, { row: ['Kind'], data: [{ of: 'Value', aggregation }] })
  const { cells } = calcPivotTable(table)
  const [ofNumbers, ofTexts] = [cells[1]![1]!.value, cells[2]![1]!.value]
  expect(ofNumbers).toBeCloseTo(numbers as number, 12)
  expect(ofTexts).toBe(texts)
})

// 1e200 times 1e201 exceeds the largest double, about 1.8e308. The error spreads to the grand
// total, which includes those records, but not to b.
it('says where a product is larger than any number', () => {
  const rows = [
    ['Kind', 'Value'],
    ['a', 1e200],
    ['a', 1e201],
    ['b', 2],
  ]
  const table = { row: ['Kind'], data: [{ of: 'Value', aggregation: 'product' }] }
  expect(show(rows, table).slice(1)).toEqual(['a | #NUM!', 'b | 2', 'Grand Total | #NUM!'])
})

// The shares are those of East, which has 3 in 2020 and 4 in 2021, 7 in all; the years come to 3
// and 12 and the table to 15. An unknown display type leaves the cells empty.
it.each<[string, (number | null)[]]>([
  ['percentOfTotal', [3 / 15, 4 / 15]],
  ['percentOfRow', [3 / 7, 4 / 7]],
  ['percentOfCol', [3 / 3, 4 / 12]],
  ['index', [(3 * 15) / (7 * 3), (4 * 15) / (7 * 12)]],
  ['unknown', [null, null]],
])('shows values as %s', (displayType, expected) => {
  const data = [{ of: 'Sales', displayType }]
  const table = createPivotTable(sales, { row: ['Region'], col: ['Year'], data })
  const values = calcPivotTable(table).cells[2]!.slice(1, 3)
  expect(values.map(({ value }) => value)).toEqual(expected)
})

// Squares near 1e18 are beyond 2^53, where doubles can't hold each whole number, so a variance
// taken from a plain sum of squares would lose the deviations.
it('tells large numbers apart that are close to each other', () => {
  const rows = [['Value'], ...[1, 2, 3, 4].map(value => [1e9 + value])]
  const data = ['var', 'stdDevP'].map(aggregation => ({ of: 'Value', aggregation }))
  const { cells } = calcPivotTable(createPivotTable(rows, { data }))
  expect(cells[1]!.map(({ value }) => value)).toEqual([5 / 3, Math.sqrt(1.25)])
})

// Text matches regardless of case. Without an operator, a value passes that equals one of those
// listed. In the last case 7 is not among the listed items: it stays visible and follows after
// them.
it.each<[string, PivotFieldJson, string[]]>([
  ['a text', { filter: { type: 'text', operator: ['containsText'], value: ['EA'] } }, ['East 3']],
  [
    'a number',
    { filter: { type: 'custom', operator: ['greaterThan'], value: [5], and: true } },
    ['7 8'],
  ],
  [
    'one of several conditions',
    { filter: { type: 'custom', operator: [], value: ['West', 7] } },
    ['7 8', 'West 4'],
  ],
  [
    'a choice',
    { items: [{ sharedIndex: 0, hidden: true }, { sharedIndex: 1 }] },
    ['West 4', '7 8'],
  ],
])('shows only the items that pass a filter by %s', (_, look, lines) => {
  const rows: TestValue[][] = [
    ['Region', 'Sales'],
    ['East', 1],
    ['West', 4],
    [7, 8],
    ['East', 2],
  ]
  const table = { row: ['Region'], data: ['Sales'], looks: { Region: look } }
  const shown = show(rows, table).slice(1, -1)
  expect(shown).toEqual(lines.map(line => line.replace(' ', ' | ')))
})

it('counts only the records of the item that a page shows, whatever else is hidden', () => {
  const table = createPivotTable(sales, { row: ['Product'], page: ['Region'], data: ['Sales'] })
  // `selected` is the place of an item: 0 is East with 1 + 2 + 4, 1 is West with 8, and null lets
  // both through.
  const totals = [0, 1, null].map(selected => {
    table.setAxes({ page: [{ fieldId: 'Region', selected, allowMultiple: false }] })
    return calcPivotTable(table).cells.at(-1)![1]!.value
  })
  expect(totals).toEqual([7, 8, 15])
})

// Counts of 1, 10, 100 and 1000 show by their digits which fruits are left: hiding small takes
// away fig and lime, 1111 − 101 = 1010, and hiding here takes away pear too, which leaves kiwi's
// 10.
it('lets only the records through that pass the filters of all groups over one field', () => {
  const rows = [
    ['Fruit', 'Count'],
    ...['fig', 'kiwi', 'lime', 'pear'].map((name, at) => [name, 10 ** at]),
  ]
  const table = createPivotTable(rows, { data: ['Count'] })
  const group = (id: string, child: string, members: string[], name: string) => {
    const changes = members.map(value => [text(value), text(name)] as const)
    expect(table.cache.setManualGroup(id, child, changes, null)).toBe(true)
    table.updatePivotFieldsByCache()
    table.addAxisField('row', id)
    return (hidden: string) => table.setFieldItemAttr(id, 'hidden', [[text(hidden), true]])
  }
  const hideInner = group('Size', 'Fruit', ['fig', 'lime'], 'small')
  const hideOuter = group('Place', 'Size', ['fig', 'pear'], 'here')
  const read = () => calcPivotTable(table).cells.at(-1)!.at(-1)!.value
  expect(read()).toBe(1111)
  hideInner('small')
  expect(read()).toBe(1010)
  hideOuter('here')
  expect(read()).toBe(10)
})

// North's one record has the hidden product a, so its 16 is missing from the total of 2 + 8. North
// still gets a line, and b below it, though no record joins the two.
it('shows items without records where that is asked for, and what they could have below them', () => {
  const looks = {
    Region: { showAll: true },
    Product: { items: [{ sharedIndex: 0, hidden: true }] },
  }
  const rows = [...sales, ['North', 'a', 2021, 16]]
  expect(show(rows, { row: ['Region', 'Product'], data: ['Sales'], looks })).toEqual([
    'Row Labels | Sum of Sales',
    'East | 2',
    'b | 2',
    'North | _',
    'b | _',
    'West | 8',
    'b | 8',
    'Grand Total | 10',
  ])
})

// The average of b, which has only a text, is #DIV/0!. It has no place in the order of numbers and
// so stays last when the direction turns.
it('sorts items by their totals, errors last both ways', () => {
  const rows: TestValue[][] = [
    ['Item', 'Value'],
    ['a', 5],
    ['b', 'x'],
    ['c', 9],
  ]
  const orders = (['asc', 'desc'] as const).map(type => {
    const table = createPivotTable(rows, {
      row: ['Item'],
      data: [{ of: 'Value', id: 'd', aggregation: 'avg' }],
      looks: { Item: { sorting: { type, fieldId: 'd' } } },
    })
    return calcPivotTable(table)
      .cells.slice(1, 4)
      .map(([label]) => label!.value)
  })
  expect(orders).toEqual([
    ['a', 'c', 'b'],
    ['c', 'a', 'b'],
  ])
})

// Region has no lines in the body, but hiding East still takes its records out of the grand total.
// With one item left, the page area names it instead of giving a general text.
it('says above the table what its page fields leave out', () => {
  const table = createPivotTable(sales, { row: ['Product'], page: ['Region'], data: ['Sales'] })
  const read = () => calcPivotTable(table).pageArea.map(row => row.map(({ value }) => value))
  expect(read()).toEqual([['Region', '(No selected item)']])
  table.setFieldItemAttr('Region', 'hidden', [[{ type: 'string', value: 'East' }, true]])
  expect(read()).toEqual([['Region', 'West']])
  expect(
    calcPivotTable(table)
      .cells.at(-1)!
      .map(({ value }) => value),
  ).toEqual(['Grand Total', 8])
  expect(table.location.pageRanges).toEqual([{ from: { row: 8, col: 0 }, to: { row: 8, col: 1 } }])
})
