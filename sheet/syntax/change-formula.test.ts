/*
 * Checks how the references in a formula follow changes to the grid: lines that come, go or move,
 * cells that are moved or discarded, copies and renamed sheets. Rows and columns in the calls
 * count from 0, those in the formulas from 1. A reference that loses all its cells becomes
 * `#REF!`, while a range that keeps some shrinks to them.
 */
import { expect, it } from 'vitest'
import { createMoveSections } from '../range/move-sections.ts'
import { changeFormula, moveFormula } from './change-formula.ts'
import { changeFormulaRange, removeFormulaRange } from './move-cells.ts'
import { getSingleFormulaRange } from './range-text.ts'
import type { CellRangeRef } from './references.ts'
import { renameSheetInFormula } from './rewrite-references.ts'

const cells = (text: string) => getSingleFormulaRange(text) as CellRangeRef

it.each([
  ['A1:A10 + $A$5', 'A1:A12 + $A$7'],
  ['A1:A3+Sheet2!A5+B:B+Total5', 'A1:A3+Sheet2!A5+B:B+Total5'],
  ['Sheet1!A4+#', 'Sheet1!A6+#'],
])('makes room for two rows in %s', (formula, changed) => {
  // Row 3 is the fourth line, so A1:A3 stays and A10 becomes A12. "$" doesn't hold a reference
  // here, because a sheet name is given.
  expect(changeFormula(formula, { start: { row: 3 }, delta: 2 }, 'Sheet1', 'Sheet1')).toBe(changed)
})

it.each([
  ['A3:A10', 'A3:A7'],
  ['A1:A4', 'A1:A2'],
  ['A3:A5+A4', '#REF!+#REF!'],
  ['1:10', '1:7'],
])('loses rows 3 to 5 from %s', (formula, changed) => {
  // In A3:A10 both ends move, so the lost one lands on the start, row 3; in A1:A4 only the end
  // does, and it lands one before, on row 2.
  expect(changeFormula(formula, { start: { row: 2 }, delta: -3 }, 'S', 'S')).toBe(changed)
})

it.each([
  ['A1+$B$2+C$3', { row: 1, col: 2 }, 'C2+$B$2+E$3'],
  ['A1+A1:A5+Sheet2!A2', { row: -1 }, '#REF!+#REF!+Sheet2!A1'],
])('copies %s', (formula, delta, copied) => {
  // Without a sheet name this is a copy: "$" holds its line, references to other sheets shift too,
  // and one end off the grid loses the whole range.
  expect(changeFormula(formula, { delta })).toBe(copied)
})

it('follows moved rows', () => {
  // Rows 1 and 2 change places with rows 3 to 5. A1:A4 is expected to keep to its rows 3 and 4,
  // which are now 1 and 2.
  const sections = createMoveSections(0, 2, 3, false)
  const moved = moveFormula('row', 'A1:A2+A1:A4+A3:A5+A:A+T!A1', sections, 'S', 'S')
  expect(moved).toBe('A4:A5+A1:A2+A1:A3+A:A+T!A1')
})

it('loses discarded cells', () => {
  expect(removeFormulaRange('A1:A10+A1:A2+A2+B1:B10', cells('A1:A2'))).toBe(
    'A3:A10+#REF!+#REF!+B1:B10',
  )
})

// Cells at the target are overwritten, so references to them alone are lost, and a range whose end
// is moved away or overwritten shrinks.
it.each([
  ['A1:A2', 'C5:C6', 'A1+SUM(A1:A2)+B1', 'C5+SUM(C5:C6)+B1'],
  ['A1:A2', 'Other!C5:C6', 'A1+Other!C5:C9+Other!C6', 'Other!C5+Other!C5:C9+#REF!'],
  ['A1:A2', 'A4:A5', 'A1:A10', 'A3:A10'],
  ['A9:A10', 'A1:A2', 'A1:A10', 'A1:A8'],
  ['A1:A2', 'A12:A13', 'A$1:A$10', 'A$3:A$10'],
  ['A5:A6', 'A2:A3', 'A5:A9', 'A2:A9'],
  ['A1:B1', 'D1:E1', 'E1:G1', 'F1:G1'],
])('moves %s to %s under %s', (source, target, formula, changed) => {
  expect(changeFormulaRange(formula, cells(source), cells(target), 'S')).toBe(changed)
})

it('follows the moved part when asked to', () => {
  // The last flag makes the difference: the same move without it gives A3:A10 in the table above.
  const move = [cells('A1:A2'), cells('A4:A5'), 'S', false, true] as const
  expect(changeFormulaRange('A1:A10', ...move)).toBe('A4:A10')
})

it('keeps the meaning of a formula that comes to another sheet', () => {
  // B1 stays behind on S and needs its sheet's name now, while A1 comes along to T and needs none.
  const move = [cells('S!A1:A2'), cells('T!A1:A2'), 'S', true] as const
  expect(changeFormulaRange('A1+B1+T!C1', ...move)).toBe('A1+S!B1+T!C1')
})

it('renames sheets', () => {
  const formula = "SUM(Old!A1:B2)+'Old'!C3+Other!D4+Old!Total"
  expect(renameSheetInFormula(formula, 'Old', 'New Name')).toBe(
    "SUM('New Name'!A1:B2)+'New Name'!C3+Other!D4+'New Name'!Total",
  )
})
