/*
 * Checks on small workbooks that formulas, names and links still mean the same cells after lines
 * come, go or move, cells change sheet, or a sheet is renamed. Each test changes the structure
 * through hooks or a direct call on the sheet's formula object, then compares texts, values or the
 * collected changes. Indexes count from 0 but labels from 1, so index 4 is row 5.
 */
import { expect, it } from 'vitest'
import type { Axis } from '../../range/coord.ts'
import { createMoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createFormulaWorkbook, type FormulaWorkbook } from './testing/formula-workbook.ts'

/** In the order in which an editor changes a sheet. */
function alterGrid({ sheet }: FormulaWorkbook, axis: Axis, index: number, delta: number): void {
  const name = axis === 'row' ? 'Row' : 'Col'
  const action = delta > 0 ? 'create' : 'remove'
  sheet.runHooks(`before${delta > 0 ? 'Create' : 'Remove'}${name}`, index, Math.abs(delta))
  sheet[`${action}${name}`](index, Math.abs(delta))
  sheet.runHooks(`after${delta > 0 ? 'Create' : 'Remove'}${name}`, index, Math.abs(delta))
}

it('rewrites formulas for new rows, then moves them along', () => {
  const book = createFormulaWorkbook(
    { A10: 7, B20: '=A10', C1: '=SUM(A1:A4)' },
    { Other: { A1: '=Sheet1!A10*2' } },
  )
  book.read('B20', 'Other!A1')
  alterGrid(book, 'row', 4, 2)
  expect(book.sheet.getDataAtCell(21, 1)).toBe('=A12')
  expect(book.read('B20', 'B22', 'Other!A1')).toEqual([null, 7, 14])
  // Shows that the rewritten formulas also follow the new place: 8 at A12 gives 8 and 8*2 = 16.
  book.write('A12', 8)
  expect(book.read('B22', 'Other!A1')).toEqual([8, 16])
})

it('drops removed formulas, and keeps for the undo what the others were', () => {
  const book = createFormulaWorkbook({ A6: '=A1', A7: 3, B9: '=A7+A1', C9: '=SUM(A1:A9)' })
  // Rows 5 to 7 go, and with them the formula in A6 and the 3 in A7. Row 9 becomes row 6, so the
  // sum shrinks to A1:A6, where nothing is left to add.
  alterGrid(book, 'row', 4, -3)
  expect(book.read('B6', 'C6')).toEqual(['#REF!', 0])
  expect(book.sheet.formula!.matrix.getCount()).toBe(2)
  // Places are those from before the removal: row index 8 is the old row 9, though the formulas
  // now stand in row 6.
  expect(book.sheet.formula!.getCrossInfo()).toEqual({
    sh_1: {
      orliFormula: [
        [8, 1, '=A7+A1', '=#REF!+A1'],
        [8, 2, '=SUM(A1:A9)', '=SUM(A1:A6)'],
      ],
    },
  })
})

it('takes the room of a result away with its formula', async () => {
  const book = createFormulaWorkbook({ A3: '=SEQUENCE(3)', C1: '=A4' })
  await book.settle()
  expect(book.read('C1')).toEqual([2])
  // The list moves from A3:A5 to A4:A6, and C1 now reads A5, which still holds the 2.
  alterGrid(book, 'row', 1, 1)
  await book.settle()
  expect(book.read('A3', 'A4', 'A5', 'A6', 'C1')).toEqual([null, 1, 2, 3, 2])
  // Row 4 holds the formula itself, so the 2 and 3 below it must vanish too, though their own rows
  // stay.
  alterGrid(book, 'row', 3, -1)
  await book.settle()
  expect(book.read('A4', 'A5', 'C1')).toEqual([null, null, ''])
})

it('fills the cells beside a formula once what stood there is removed', async () => {
  const book = createFormulaWorkbook({ A1: '=SEQUENCE(1,3)', B1: 'x' })
  await book.settle()
  expect(book.read('A1')).toEqual(['#SPILL!'])
  alterGrid(book, 'col', 1, -1)
  await book.settle()
  expect(book.read('A1', 'B1', 'C1')).toEqual([1, 2, 3])
})

it('sees below the last row what an inserted one brings there', async () => {
  const book = createFormulaWorkbook({ A8: 7, C1: '=A9', C2: '=SUM(A9:A12)' }, {}, { rowCount: 8 })
  expect(book.read('C2')).toEqual([0])
  // The 7 moves from A8 to A9, a row that didn't exist when C1 and C2 were first evaluated. Their
  // texts stay as they are, so only a fresh evaluation can find it.
  alterGrid(book, 'row', 6, 1)
  await book.settle()
  expect(book.read('C1', 'C2')).toEqual([7, 7])
})

it('finds more of a result when the sheet grows', async () => {
  const book = createFormulaWorkbook({ A1: '=SEQUENCE(6)', B1: '=SUM(A:A)' }, {}, { rowCount: 4 })
  await book.settle()
  expect(book.read('B1')).toEqual([10])
  // Four rows had room for 1 to 4, which add up to 10. With seven rows all six numbers fit and
  // give 21.
  alterGrid(book, 'row', 4, 3)
  expect(book.read('B1')).toEqual([21])
})

it('follows moved rows', () => {
  const book = createFormulaWorkbook({ A2: 5, B3: '=A2', B9: '=A2+1' })
  // Rows 2 and 3 go down by four, so A2 becomes A6 and B3 becomes B7, while B9 stays in its place.
  const sections = createMoveSections(1, 2, 4, false)
  const out = {}
  book.sheet.runHooks('beforeMoveRow', sections, undefined, out)
  book.sheet.getDataModel().moveRow(1, 2, 4)
  book.sheet.runHooks('afterMoveRow', sections)
  expect(book.sheet.getDataAtCell(6, 1)).toBe('=A6')
  expect(book.read('B7', 'B9')).toEqual([5, 6])
  expect(out).toMatchObject({
    cross: {
      sh_1: {
        orliFormula: [
          [2, 1, '=A2'],
          [8, 1, '=A2+1'],
        ],
      },
    },
  })
})

it('brings later changes of a name to its users that were moved', () => {
  const book = createFormulaWorkbook({ A2: 5, B3: '=price+1' })
  book.workbook.getNameManager().set('price', 'Sheet1!$A$2', 'global')
  const sections = createMoveSections(1, 2, 4, false)
  book.sheet.runHooks('beforeMoveRow', sections, undefined, {})
  book.sheet.getDataModel().moveRow(1, 2, 4)
  book.sheet.runHooks('afterMoveRow', sections)
  expect(book.read('B7')).toEqual([6])
  const names = book.workbook.getController().nameController
  // The text "=price+1" holds no reference to rewrite, so the new value gets to B7 only if the
  // moved formula still counts as a user of the name: 7+1 = 8.
  names.modify('price', { name: 'price', value: '7' })
  expect(book.read('B7')).toEqual([8])
})

it('follows cells that were moved to another sheet', () => {
  const book = createFormulaWorkbook({ A1: 5, B1: '=A1', B2: '=SUM(A1:A3)' }, { Other: {} })
  const out = {}
  const cell = (row: number, col: number) => new SheetRange(row, col, row, col)
  // The value is put at the target by hand, as the next call is there for the references. B2 keeps
  // its text, because only one cell of its range A1:A3 moves.
  book.write('Other!C3', 5)
  book.sheet.formula!.moveFormulaRange(cell(0, 0), 'sh_2', cell(2, 2), false, out)
  expect(book.sheet.getDataAtCell(0, 1)).toBe('=Other!C3')
  expect(book.read('B1')).toEqual([5])
  expect(out).toEqual({ crossInfo: { sh_1: { orliFormula: [[0, 1, '=A1']] } }, define: [] })
})

it('renames a sheet in the formulas that read it', () => {
  const other = { A1: '=Sheet1!A1+1', A2: '=INDIRECT("Sheet1!A1")' }
  const book = createFormulaWorkbook({ A1: 5, B1: '=A1' }, { Other: other })
  expect(book.read('Other!A1', 'Other!A2')).toEqual([6, 5])
  book.workbook.rename('sh_1', 'My data')
  // The new name has a space and so needs quotes in the formula. INDIRECT has the old name inside
  // a string, which stays, and thus no longer finds a sheet.
  const changes = book.sheet.formula!.renameFormulaItems('Sheet1', 'My data')
  expect(changes).toEqual({ sh_2: { cells: [[0, 0, "='My data'!A1+1"]] } })
  expect(book.read('Other!A2').map(String)).toEqual(['#REF!'])
  book.write('My data!A1', 7)
  expect(book.read('Other!A1', 'My data!B1')).toEqual([8, 7])
})

it('tells links of what happens to their targets', () => {
  const book = createFormulaWorkbook({ A1: 5 }, { Other: {} })
  const links = book.workbook.getSheetByName('Other')!.getHyperlinkModel()
  links.addHyperlink({ id: 'l1', row: 0, col: 0, display: 'There', location: 'Sheet1!A10:B12' })
  alterGrid(book, 'row', 4, 2)
  expect(links.toJSON()).toMatchObject([{ location: 'Sheet1!A12:B14' }])
})
