/*
 * Checks that a table over whole columns ends at the last row with cells, and that cells missing
 * inside it are made.
 */
import { expect, it } from 'vitest'
import type { CellTable } from '../cells/read-cells.ts'
import { CellStyles } from '../styles/cell-styles.ts'
import { StyleBook } from '../styles/style-book.ts'
import { applyTableLooks } from './apply-table-look.ts'
import { TableLook } from './table-look.ts'

it('colours a table over whole columns as far as the sheet has cells', () => {
  const styles = new CellStyles([{ font: {}, alignment: {}, numberFormat: '' }], new StyleBook())
  const cells: CellTable = {
    0: { 0: { s: styles.idOf(), v: 'Name' } },
    2: { 0: { s: styles.idOf(), v: 'Ann' } },
  }
  // 1,048,576 rows of 4 columns are more than `mostCells`, so the bottom moves up to row 2, the
  // last key of `cells`.
  const columns = { top: 0, left: 0, bottom: 1_048_575, right: 3 }
  const options = {
    headerRows: 1,
    totalsRows: 0,
    showsFirstColumn: false,
    showsLastColumn: false,
    showsRowStripes: false,
    showsColumnStripes: false,
  }
  const look = new TableLook('red', columns, { wholeTable: { fill: 'ff0000' } }, options)
  applyTableLooks(cells, [look], styles, Number.POSITIVE_INFINITY)
  // Row 1 had no cells, but lies within the table and so is filled in.
  expect(Object.keys(cells)).toEqual(['0', '1', '2'])
  expect(styles.formatOf(cells[2]![3]!.s!).fill).toBe('ff0000')
})
