/*
 * Runs `readPivots` on a small package made in memory, with one sheet, one complete pivot table
 * and one cache. `read` builds it anew for each test, and its options change a single aspect: the
 * range, extra fields or lines, how values are shown, or whether the table has a value. That last
 * one decides if the settings are read at all, so tests of settings pass `isFilled: false`.
 */
import { expect, it } from 'vitest'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { createFormulaContext } from '../formulas/workbook-names.ts'
import { readPivots } from './read-pivots.ts'

const field = (items: string, attributes = '') =>
  `<s:pivotField ${attributes}><s:items>${items}</s:items></s:pivotField>`

/** Regions and products in rows, the year above. The prices aren't placed. */
function read({
  ref = 'B5:C9',
  location = '',
  moreFields = '',
  moreLines = '',
  isFilled = true,
  display = '',
} = {}) {
  // The sheet refers to two tables, but `lonely.xml` has no relationship to a cache and has to be
  // dropped.
  const file = makePackage({
    'xl/workbook.xml': '<s:workbook/>',
    'xl/_rels/one.xml.rels': relationshipsXml({
      a: ['pivotTable', 'table.xml'],
      b: ['pivotTable', 'lonely.xml'],
    }),
    'xl/_rels/table.xml.rels': relationshipsXml({ a: ['pivotCacheDefinition', 'cache.xml'] }),
    'xl/lonely.xml': '<s:pivotTableDefinition/>',
    'xl/table.xml': `<s:pivotTableDefinition>
      <s:location ref="${ref}" firstDataRow="1" ${location}/>
      <s:pivotFields>
        ${field('<s:item x="1" sd="0"/><s:item x="0"/><s:item t="default"/>', 'outline="0"')}
        ${field('<s:item x="0"/><s:item x="1" h="1"/>')}
        ${field('<s:item x="1"/><s:item x="0"/>', 'sortType="ascending"')}
        <s:pivotField sortType="descending"><s:autoSortScope><s:pivotArea><s:references>
          <s:reference field="4294967294"><s:x v="0"/></s:reference>
        </s:references></s:pivotArea></s:autoSortScope></s:pivotField>
      </s:pivotFields>
      <s:rowFields><s:field x="0"/><s:field x="1"/>${moreFields}</s:rowFields>
      <s:rowItems><s:i><s:x/><s:x/></s:i><s:i r="1"><s:x v="1"/></s:i><s:i t="default"><s:x v="1"/></s:i><s:i t="grand"><s:x/></s:i>${moreLines}</s:rowItems>
      <s:colItems><s:i/></s:colItems>
      <s:pageFields><s:pageField fld="2" item="1"/></s:pageFields>
      <s:dataFields><s:dataField name="Top price" fld="3" subtotal="max" numFmtId="4" ${display}/></s:dataFields>
    </s:pivotTableDefinition>`,
    'xl/cache.xml': `<s:pivotCacheDefinition>
      <s:cacheSource><s:worksheetSource ref="A1:D9" sheet="One"/></s:cacheSource><s:cacheFields>
      <s:cacheField name="Region"><s:sharedItems><s:s v="East"/><s:m/></s:sharedItems></s:cacheField>
      <s:cacheField><s:sharedItems><s:b v="1"/><s:n v="2.5"/></s:sharedItems></s:cacheField>
      <s:cacheField><s:sharedItems><s:d v="2024-02-01T12:00:00"/><s:e v="#N/A"/></s:sharedItems></s:cacheField>
      <s:cacheField><s:sharedItems><s:n v="1"/></s:sharedItems></s:cacheField>
    </s:cacheFields></s:pivotCacheDefinition>`,
  })
  // Row 4, column 1 is B5, the table's first cell. Without `v` the cell is still there with its
  // style, yet counts as empty.
  const cells = { 4: { 1: { s: 0, ...(isFilled && { v: 5 }) } } }
  return readPivots(
    file,
    [{ id: 'sh_1', number: 1, name: 'One', isHidden: false, part: 'xl/one.xml' }],
    {
      formulas: createFormulaContext([], [], []),
      cells: new Map([['sh_1', cells]]),
      codeOf: id => `format ${id}`,
      font: { name: 'Calibri' },
    },
  )
}

it('reads what the rows of a pivot table stand for', () => {
  const { pivotTables, pivotCaches } = read()
  expect(pivotTables).toHaveLength(1)
  const [table] = pivotTables
  // Lines name places in a field's list, and the result has shared indexes. The first field lists
  // 1, 0 and a subtotal, the second 0 and 1. An `x` without `v` is place 0, which gives [1, 0].
  // The next line keeps one item and adds place 1 of the second field: [1, 1]. The subtotal keeps
  // nothing and takes place 1 of the first field: [0].
  expect(table!.rowItems).toEqual([
    { type: 'data', items: [1, 0] },
    { type: 'data', items: [1, 1] },
    { type: 'default', items: [0] },
    { type: 'grand', items: [] },
  ])
  // The subtotal has no index and so isn't among the items. Without an outline, the first field
  // isn't compact either.
  expect(table!.pivotFields!.slice(0, 3)).toEqual([
    { compact: false, items: [{ sharedIndex: 1, folded: true }, { sharedIndex: 0 }] },
    { compact: true, items: [{ sharedIndex: 0 }, { sharedIndex: 1, hidden: true }] },
    // The page shows its second item alone.
    { compact: true, items: [{ sharedIndex: 1, hidden: true }, { sharedIndex: 0 }] },
  ])
  // Dates become serial days, and noon adds the half. The last field is on no axis, so its values
  // are left out.
  expect(
    pivotCaches[0]!.fields!.map(one => one.sharedItems?.items?.map(({ value }) => value)),
  ).toEqual([['East', null], [true, 2.5], [45323.5, '#N/A'], undefined])
})

// Counts below 1 are treated like a missing one. Taken as they are, they would give a height of 0
// or less, and the loop over the page fields wouldn't end.
it.each(['', 'rowPageCount="-1"', 'rowPageCount="0.001"'])(
  'finds the page field above its table (%s)',
  location => {
    // The table starts at row 4. One row for the field and an empty one between lead to row 4 - 1
    // - 1 = 2.
    expect(read({ location }).pivotTables[0]!.location.pageRanges).toEqual([
      { from: { row: 2, col: 1 }, to: { row: 2, col: 2 } },
    ])
  },
)

// 4004 lines of 4002 fields make about 16 million numbers, above the limit of 10 million. The
// range has to be this tall, or the lines would be cut to its rows before they are counted.
it('leaves out lines that would fill the memory', () => {
  const count = 4000
  const moreFields = '<s:field x="1"/>'.repeat(count)
  const moreLines = `<s:i r="${count}"/>`.repeat(count)
  const ref = 'B5:C9999'
  expect(read({ ref, moreFields, moreLines }).pivotTables[0]!.rowItems).toEqual([])
})

// The file has 13 lines here, and B5:C9 has five rows.
it('reads no more lines than the table has rows', () => {
  const moreLines = '<s:i/>'.repeat(9)
  expect(read({ moreLines }).pivotTables[0]!.rowItems).toHaveLength(5)
})

it('says of a table without values how they are worked out', () => {
  const { pivotTables, pivotCaches } = read({ isFilled: false })
  // The outermost row field gets its `subtotals` from the grand totals, which are on unless the
  // file says otherwise. A sorting without a scope has null for its field; the other one names the
  // first data field.
  expect(pivotTables[0]).toMatchObject({
    isUnfilled: true,
    pivotFields: [
      { outline: false, subtotals: 'default' },
      {},
      { sorting: { type: 'asc', fieldId: null } },
      { sorting: { type: 'desc', fieldId: 'data-0' } },
    ],
    fields: { data: [{ name: 'Top price', aggregation: 'max', numFmt: 'format 4' }] },
  })
  expect(pivotCaches[0]).toMatchObject({
    source: { sheetId: 'sh_1', range: { from: { row: 0, col: 0 }, to: { row: 8, col: 3 } } },
    fields: [{ name: 'Region' }, {}, {}, {}],
  })
  // A single value is enough, and the flag is then missing, not false.
  expect(read().pivotTables[0]!.isUnfilled).toBeUndefined()
})

// `baseItem` is a place too: the second item of the first field has the shared index 0.
it.each([
  [
    'showDataAs="percent" baseField="0" baseItem="1"',
    { displayType: 'percent', baseField: 'f0', baseItem: 0, numFmt: 'format 4' },
  ],
  // A running total with the format of a share would be wrong by far.
  ['showDataAs="runTotal" baseField="0"', { displayType: 'normal', numFmt: null }],
])('reads what the values are compared with: %s', (display, expected) => {
  const { pivotTables } = read({ isFilled: false, display })
  expect(pivotTables[0]!.fields!.data![0]).toMatchObject(expected)
})
