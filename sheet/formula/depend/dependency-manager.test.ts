/*
 * Checks how readers of cells are filed and found: rows map to blocks, an area is found from cells
 * inside it, and changed cells or a whole sheet lead to the formulas that read them. The first two
 * tests need no workbook; the others build one and ask a sheet's dependency manager.
 */
import { expect, it } from 'vitest'
import { CellRangeRef } from '../../syntax/references.ts'
import { dependenciesOf } from '../computing.ts'
import { formulaBlockIndex } from './block-index.ts'
import { FormulaRange } from './formula-range.ts'
import { CellRangeContainer } from './range-containers.ts'
import { createFormulaWorkbook } from './testing/formula-workbook.ts'

// Blocks grow down the sheet. Up to row 32767 each has 128 rows; row 32768 opens block 256, and
// row 33024 the next, 256 rows later.
it.each([
  [0, 0],
  [127, 0],
  [128, 1],
  [32767, 255],
  [32768, 256],
  [33024, 257],
  [65535, 383],
  [65536, 384],
  [1048575, 895],
])('puts row %i into block %i', (row, block) => {
  expect(formulaBlockIndex(row)).toBe(block)
})

it.each([
  ['a cell', 40000, 20, 40000, 20],
  ['some blocks', 100, 10, 300, 40],
  ['most of a sheet', 5, 3, 1048575, 16383],
])(
  'finds an area of %s from its corners, and not from beside them',
  (_, top, left, bottom, right) => {
    const container = new CellRangeContainer(ref => new FormulaRange(ref))
    const area = new CellRangeRef({ row: top, col: left }, { row: bottom, col: right })
    const range = container.getOrCreateFormulaRange(area)
    // An equal area must give the same object, or its readers would be split between two ranges.
    expect(container.getOrCreateFormulaRange(area.clone())).toBe(range)
    expect(container.getAllFormulaRanges()).toEqual([range])
    expect(container.matchFormulaRanges(top, left)).toEqual([range])
    expect(container.matchFormulaRanges(bottom, right)).toEqual([range])
    expect(container.matchFormulaRanges(top - 1, left)).toEqual([])
    expect(container.matchFormulaRanges(top, left - 1)).toEqual([])
  },
)

it('lists what must be evaluated, the nearest first, and looks for nothing behind what waits', () => {
  const { workbook, sheet, read } = createFormulaWorkbook({ A1: 1, B1: '=A1', C1: '=B1' })
  const listChanged = () => {
    const cells = [{ row: 0, col: 0 }]
    const { deps } = dependenciesOf(sheet).getDependencies(workbook, sheet, cells)
    return Array.from(deps, item => item.formula)
  }
  // Formulas that still wait for evaluation aren't listed, so C1 is read first, which evaluates B1
  // too.
  read('C1')
  expect(listChanged()).toEqual(['A1', 'B1'])
  // B1 now waits, so the walk from A1 stops there and doesn't reach C1.
  sheet.formula!.resetFormulaItem(0, 1)
  expect(listChanged()).toEqual([])
})

it('lists the formulas of other sheets that read a sheet', () => {
  const { sheet } = createFormulaWorkbook(
    { A1: '=B1', A2: '=Other!B1' },
    { Other: { A1: '=Sheet1!B1', A2: '=SUM(Sheet1!C:C)', A3: '=B1' } },
  )
  // A1 is left out as the sheet's own formula, while A2 and the A3 of Other read Other and are
  // filed there.
  const { items } = dependenciesOf(sheet).getNotMyOwnItems(sheet)
  expect(items.map(item => item.formula)).toEqual(['Sheet1!B1', 'SUM(Sheet1!C:C)'])
})
