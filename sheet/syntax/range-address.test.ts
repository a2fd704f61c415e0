/*
 * Looks up ranges by text on a stub sheet of 100 rows and 30 columns, whose last cell is therefore
 * AD100. `workbook` and `sheet` refer to each other, which works because they do so only inside
 * functions that run later.
 */
import { expect, it } from 'vitest'
import { RangeType } from '../range/range-place.ts'
import { type AddressSheet, type AddressWorkbook, RangeAddress } from './range-address.ts'

const names = new Map([['Total', 'Data!$A$1:$B$2']])
const workbook: AddressWorkbook = {
  getSheetById: id => (id === 'sh_1' ? sheet : null),
  getIdByName: name => (name === 'Data' ? 'sh_1' : undefined),
  getNameManager: () => names,
}
const sheet: AddressSheet = {
  sheetId: 'sh_1',
  getName: () => 'Data',
  countRows: () => 100,
  countCols: () => 30,
  getWorkbook: () => workbook,
}

// Ends are cut to the sheet, as `B:ZZ` is to AD. `C5:AD500` stays a range of cells because it
// starts at C, while `A5:AD6` spans the full width and becomes rows.
it.each([
  ['Total', 'Data!A1:B2', RangeType.cell],
  ['A1:AD100', 'Data!1:100', RangeType.all],
  ['B:ZZ', 'Data!B:AD', RangeType.col],
  ['C5:AD500', 'Data!C5:AD100', RangeType.cell],
  ['A5:AD6', 'Data!5:6', RangeType.row],
])('finds %s', (text, label, type) => {
  const address = RangeAddress.create(text, sheet)
  expect([address?.toLabel(), address?.type]).toEqual([label, type])
})

it.each(['Unknown', 'A101', 'AE1', 'A0', 'Gone!A1', 'A1+1', ''])('finds nothing for "%s"', text => {
  expect(RangeAddress.create(text, sheet)).toBeNull()
})

// `Total` is known to the workbook, but this path looks up no names, so it drops out.
it('reads lists, without names', () => {
  const ranges = RangeAddress.textToMultiRanges('A1, Total, Data!C:C', sheet)
  expect(ranges.map(range => range.toArray())).toEqual([
    [0, 0, 0, 0],
    [0, 2, 99, 2],
  ])
})

it('goes on with the next row when the callback has enough of one', () => {
  const visited: string[] = []
  RangeAddress.eachCell('B2:D3', sheet, (row, col) => {
    visited.push(`${row},${col}`)
    return false
  })
  expect(visited).toEqual(['1,1', '2,1'])
})
