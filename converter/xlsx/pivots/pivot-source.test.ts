/*
 * Looks up a pivot source by a defined name where neither the name nor the sheet in its formula
 * has the letters of the original.
 */
import { expect, it } from 'vitest'
import { createFormulaContext } from '../formulas/workbook-names.ts'
import { findPivotSource } from './pivot-source.ts'

it('finds the cells of a name that writes its sheet in other letters', () => {
  const sheets = [
    { id: 'sh_1', number: 1, name: 'Data', isHidden: false, part: 'xl/sheet1.xml' },
  ] as const
  // Rows 1 to 9 become 0 to 8 below.
  const names = [{ name: 'Sales', formula: 'DATA!$A$1:$B$9', sheetId: undefined }]
  const source = findPivotSource({ name: 'sales' }, sheets, createFormulaContext(sheets, names, []))
  expect(source).toEqual({
    sheetId: 'sh_1',
    range: { from: { row: 0, col: 0 }, to: { row: 8, col: 1 } },
  })
})
