/*
 * Converts a small workbook with a pivot table, built in memory, loads it into an editing workbook
 * and checks what the pivot sheet shows after changes. The `open` helper builds the package from
 * the shared rows and hands back the action, the manager and a reader of the shown lines; its
 * settings vary one trait of the file at a time. The tests cover tables that can be changed at
 * once, those that have to be converted or refreshed first, and one whose cells were stored empty.
 */
import { expect, it } from 'vitest'
import { WorkbookAction } from '#sheet/editing/action/workbook-action.ts'
import { EditingDataBridge } from '#sheet/editing/bridge/editing-data-bridge.ts'
import { PivotTableManager } from '#sheet/editing/pivot/pivot-table-manager.ts'
import { editingPlugins } from '#sheet/editing/plugins/editing-plugins.ts'
import { SHEET_PLUGINS } from '#sheet/features/sheet-plugins.ts'
import { createWorkbook } from '#sheet/model/workbook/testing/create-workbook.ts'
import { UIBridge } from '#sheet/model/workbook/ui-bridge.ts'
import { FileImages } from '../../images/file-images.ts'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { convertEditableXlsx } from '../convert-editable-xlsx.ts'

/**
 * Stands in for the user interface: the user may organize, and messages go nowhere.
 */
class Person extends UIBridge {
  getUserInfo() {
    return { uid: 1, gids: [], canOrganize: true }
  }

  onMessage(): void {}
}

/** Regions, days from 1 January 2024 on, and crates */
const rows = [
  ['East', 45_292, 3],
  ['West', 45_323, 4],
  ['North', 45_689, 5],
  ['East', 45_689, 6],
] as const
/**
 * The order counts: records and groups refer to a region by its place here, so 1 is West.
 */
const regions = ['East', 'West', 'North']
/**
 * The distinct days of the rows: 45,292, 45,323 and 45,689. The last two rows share the third,
 * which is why their records both point to place 2.
 */
const days = ['2024-01-01', '2024-02-01', '2025-02-01']

const texts = (...values: readonly string[]) => values.map(v => `<s:s v="${v}"/>`).join('')
const places = (...values: readonly number[]) => values.map(v => `<s:x v="${v}"/>`).join('')
const cacheField = (name: string, items: string, group = '', attributes = '') =>
  `<s:cacheField name="${name}" ${attributes}><s:sharedItems>${items}</s:sharedItems>${group}</s:cacheField>`
/**
 * The first and last items stand for what lies before and after the range. They take up places
 * too, so twelve months need 14 items in the pivot field and two years need 4.
 */
const byDate = (level: string, groups: readonly string[], attributes: string) => `
  <s:fieldGroup ${attributes}>
    <s:rangePr groupBy="${level}" startDate="2024-01-01T00:00:00" endDate="2025-02-02T00:00:00"/>
    <s:groupItems>${texts('&lt;', ...groups, '&gt;')}</s:groupItems>
  </s:fieldGroup>`
const months = Array.from({ length: 12 }, (_, at) => `M${at + 1}`)
const placed = (axis: string, ...items: readonly string[]) =>
  `<s:pivotField axis="axis${axis}" showAll="0"><s:items>${items.join('')}</s:items></s:pivotField>`
const items = (count: number) => Array.from({ length: count }, (_, x) => `<s:item x="${x}"/>`)
/**
 * Only numbers in the second column get style 1, the date format of the style sheet; the heading
 * "Day" is a string and stays without it.
 */
const rowXml = (values: readonly (string | number)[], row: number) =>
  `<s:row r="${row}">${values
    .map((value, col) => {
      const address = `r="${'ABC'[col]}${row}"`
      return typeof value === 'string'
        ? `<s:c ${address} t="str"><s:v>${value}</s:v></s:c>`
        : `<s:c ${address} ${col === 1 ? 's="1"' : ''}><s:v>${value}</s:v></s:c>`
    })
    .join('')}</s:row>`

/**
 * The numbers in `rowFields` are places among the cache fields: 0 Region, 1 Day, 2 Crates, 3 Area
 * (regions grouped by hand), 4 Years (days grouped). The defaults give a table that can be changed
 * at once; an empty `stored` leaves the pivot sheet without any cells.
 */
function open({
  rowFields = [0],
  regionField = 'showAll="0"',
  dataField = '',
  moreOfTable = '',
  hasRecords = true,
  stored = 'Stored',
} = {}) {
  const file = makePackage({
    '[Content_Types].xml': '<Types/>',
    '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
    'xl/workbook.xml': `<s:workbook><s:sheets>
      <s:sheet name="Data" sheetId="1" r:id="a"/><s:sheet name="Pivot" sheetId="2" r:id="b"/>
    </s:sheets></s:workbook>`,
    'xl/_rels/workbook.xml.rels': relationshipsXml({
      a: ['worksheet', 'data.xml'],
      b: ['worksheet', 'pivot.xml'],
      c: ['styles', 'styles.xml'],
    }),
    'xl/styles.xml': `<s:styleSheet><s:fonts><s:font/></s:fonts>
      <s:cellXfs><s:xf/><s:xf numFmtId="14" applyNumberFormat="1"/></s:cellXfs></s:styleSheet>`,
    'xl/data.xml': `<s:worksheet><s:sheetData>
      ${[['Region', 'Day', 'Crates'], ...rows].map((row, at) => rowXml(row, at + 1)).join('')}
    </s:sheetData></s:worksheet>`,
    'xl/pivot.xml': `<s:worksheet><s:sheetData>${stored && rowXml([stored], 3)}</s:sheetData></s:worksheet>`,
    'xl/_rels/pivot.xml.rels': relationshipsXml({ a: ['pivotTable', 'table.xml'] }),
    'xl/_rels/table.xml.rels': relationshipsXml({ a: ['pivotCacheDefinition', 'cache.xml'] }),
    'xl/_rels/cache.xml.rels': relationshipsXml(
      hasRecords ? { a: ['pivotCacheRecords', 'records.xml'] } : {},
    ),
    'xl/cache.xml': `<s:pivotCacheDefinition>
      <s:cacheSource><s:worksheetSource ref="A1:C5" sheet="Data"/></s:cacheSource>
      <s:cacheFields>
        ${cacheField('Region', texts(...regions), '<s:fieldGroup par="3" base="0"/>')}
        ${cacheField(
          'Day',
          days.map(day => `<s:d v="${day}T00:00:00"/>`).join(''),
          byDate('months', months, 'par="4" base="1"'),
          'numFmtId="14"',
        )}
        ${cacheField('Crates', '')}
        ${cacheField(
          'Area',
          '',
          `<s:fieldGroup base="0"><s:discretePr>${places(0, 1, 1)}</s:discretePr>
            <s:groupItems>${texts('Sea', 'Hills')}</s:groupItems></s:fieldGroup>`,
          'databaseField="0"',
        )}
        ${cacheField('Years', '', byDate('years', ['2024', '2025'], 'base="1"'), 'databaseField="0"')}
      </s:cacheFields></s:pivotCacheDefinition>`,
    'xl/records.xml': `<s:pivotCacheRecords>${rows
      .map(([region, , crates], at) => {
        const day = Math.min(at, 2)
        return `<s:r>${places(regions.indexOf(region), day)}<s:n v="${crates}"/></s:r>`
      })
      .join('')}</s:pivotCacheRecords>`,
    'xl/table.xml': `<s:pivotTableDefinition dataCaption="Values">
      <s:location ref="A3:B9" firstDataRow="1" firstDataCol="1"/>
      <s:pivotFields>
        ${placed('Row', ...items(3)).replace('showAll="0"', regionField)}${placed('Row', ...items(14))}<s:pivotField dataField="1"/>
        ${placed('Row', '<s:item x="0" n="Coast"/>', '<s:item x="1"/>')}${placed('Row', ...items(4))}
      </s:pivotFields>
      <s:rowFields>${rowFields.map(x => `<s:field x="${x}"/>`).join('')}</s:rowFields>
      <s:rowItems/><s:colItems><s:i/></s:colItems>
      <s:dataFields><s:dataField name="Most" fld="2" subtotal="max" ${dataField}/></s:dataFields>
      ${moreOfTable}
    </s:pivotTableDefinition>`,
  })
  const workbook = createWorkbook(
    {},
    {
      plugins: [...SHEET_PLUGINS, ...editingPlugins],
      maxCellCount: 100_000,
      createPivotTables: one => new PivotTableManager(one),
    },
  )
  const dataBridge = new EditingDataBridge(workbook)
  const { content } = convertEditableXlsx(file, new FileImages(file))
  // The content goes through JSON, so nothing that JSON can't carry, such as a `Map` or an
  // undefined property, reaches the workbook. The sheets asked for below come from this content,
  // so it has to be loaded first.
  dataBridge.syncInit(JSON.parse(JSON.stringify(content)))
  const sheet = workbook.getSheetByName('Pivot')!
  return {
    tableId: 'xl/table.xml',
    manager: workbook.getPivotTableManager() as PivotTableManager,
    data: workbook.getSheetByName('Data')!,
    action: new WorkbookAction({ dataBridge, uiBridge: new Person() }),
    // Reads A3:B10, where the table starts at A3, and drops blank lines. An empty second cell
    // still leaves the space of the join, hence "Stored " in the tests.
    show: () =>
      Array.from({ length: 8 }, (_, row) =>
        [0, 1].map(col => sheet.getDataAtCell(row + 2, col) ?? '').join(' '),
      ).filter(line => line.trim()),
  }
}

// Values are summed up by their maximum. East has 3 and 6, so it shows 6. Coast is the table's own
// caption for the group Sea, which holds only East; Hills holds West with 4 and North with 5 and
// shows 5. By date, 2024 has 3 in January and 4 in February, and 2025 has 5 and 6 in February.
it.each([
  ['plain values', [0], ['East 6', 'West 4', 'North 5', 'Grand Total 6']],
  [
    'groups made by hand',
    [3, 0],
    ['Coast 6', 'East 6', 'Hills 5', 'West 4', 'North 5', 'Grand Total 6'],
  ],
  [
    'groups by years and months',
    [4, 1],
    ['2024 4', 'January 3', 'February 4', '2025 6', 'February 6', 'Grand Total 6'],
  ],
])(
  'a pivot table of an Excel file with %s can be changed and refreshed',
  async (_, rowFields, lines) => {
    const { tableId, action, data, show } = open({ rowFields })
    // Loading keeps the cells that the file stored; the first change replaces them with the table
    // as worked out from the cache.
    expect(show()).toEqual(['Stored '])
    await action.setPivotTableCaption(tableId, 'rowHeader', 'What')
    expect(show()).toEqual(['What Most', ...lines])
    // Row 4 counted from zero is the second East row, whose 6 crates become 60. Each expected line
    // ending in 6 takes its maximum from that row, so exactly those change.
    data.setDataAtCell(4, 2, 60)
    await action.refreshPivotTableData(tableId)
    expect(show()).toEqual(['What Most', ...lines.map(line => line.replace(/6$/, '60'))])
  },
)

// Each setting makes the table incompatible by another way: how a value is displayed, a row field
// whose missing `showAll` counts as on, and filters, which are looked for apart from the other
// checks.
it.each([
  ['values that it can only show', { dataField: 'showDataAs="runTotal"' }],
  ['rows for items without data', { regionField: '' }],
  ['filters', { moreOfTable: '<s:filters><s:filter/></s:filters>' }],
])('a pivot table of an Excel file with %s has to be converted first', async (_, settings) => {
  const { tableId, manager, action, show } = open(settings)
  expect(manager.isIncompatibleTable(tableId)).toBe(true)
  await action.convertPivotTableToCompatible(tableId)
  expect(manager.isIncompatibleTable(tableId)).toBe(false)
  // Converting drops the setting but keeps the maximum as the function, and writes the cells anew
  // over the stored one.
  expect(show()).toEqual(['Row Labels Most', 'East 6', 'West 4', 'North 5', 'Grand Total 6'])
})

// The cache has no records to work from here, but its source still names A1:C5 of the Data sheet,
// from which refreshing can take the rows.
it('a pivot table of an Excel file without its data can be changed once it is refreshed', async () => {
  const { tableId, manager, action, show } = open({ hasRecords: false })
  expect(manager.isIncompatibleTable(tableId)).toBe(true)
  await action.refreshPivotTableData(tableId)
  expect(manager.isIncompatibleTable(tableId)).toBe(false)
  await action.setPivotTableCaption(tableId, 'rowHeader', 'What')
  expect(show()[0]).toBe('What Most')
})

it('a pivot table whose cells an Excel file left empty is filled in', async () => {
  // No action is needed here: with nothing stored, loading alone has to bring the lines.
  const { show } = open({ stored: '' })
  expect(show()).toEqual(['Row Labels Most', 'East 6', 'West 4', 'North 5', 'Grand Total 6'])
})
