/*
 * Checks that storing a block's result repeatedly leaves its values counted once.
 */
import { expect, it } from 'vitest'
import { FormulaItem } from './formula-item.ts'
import { ResultStore } from './result-store.ts'
import { createFormulaWorkbook } from './testing/formula-workbook.ts'

it('has the same room for lists however often the formula of a block is evaluated', () => {
  const { sheet } = createFormulaWorkbook({})
  const results = new ResultStore()
  const block = new FormulaItem(sheet, 0, 0, '1')
  block.block = { height: 1000, width: 100 }
  for (let time = 0; time < 5; time++) results.store(block, { error: null, result: 1 })
  const list = new FormulaItem(sheet, 0, 0, 'A:D')
  // A million rows of 4 values are exactly the limit, so they would fit in an empty store. The
  // block's 1000 * 100 values make it 4,100,000.
  results.store(list, { error: null, result: new Array(4_000_000 / 4).fill([1, 2, 3, 4]) })
  expect(list.getValue()).toMatchObject({ message: '#CALC!' })
})
