/*
 * Compares a plain search through an array with VLOOKUP run as 10,000 separate formulas. Both look
 * for the same keys, so the first shows what a search without any index costs.
 */
import { bench, describe } from 'vitest'
import { type TestCells, TestWorkbook } from '../testing/test-workbook.ts'

const rowCount = 10_000

describe('10,000 values sought in 10,000 rows', () => {
  const cells: Record<string, TestCells[string]> = {}
  const keys: number[] = []
  for (let row = 1; row <= rowCount; row++) {
    // 7919 and 10,000 share no factor, so the keys are the numbers from 0 to 9,999, each once and
    // out of order.
    const key = (row * 7919) % rowCount
    keys.push(key)
    cells[`A${row}`] = key
    cells[`B${row}`] = row
  }

  bench('a plain loop', () => {
    let sum = 0
    for (let key = 0; key < rowCount; key++) sum += keys.indexOf(key)
    if (sum < 0) throw new Error('Not found')
  })

  const { engine, workbook } = new TestWorkbook(cells, { rowCount })
  const { itemCache } = workbook.getSheetById('Sheet1')!.formula!
  bench('VLOOKUP, each in a formula of its own', () => {
    // As after a change of the cells
    itemCache.clear()
    for (let key = 0; key < rowCount; key++) {
      const formula = `VLOOKUP(${key},A1:B${rowCount},2,FALSE)`
      // Each key exists, so a result that is no number means a failed lookup.
      const { result } = engine.exec(formula, { sheetId: 'Sheet1' })
      if (typeof result !== 'number') throw new Error(`${formula} gives ${result}`)
    }
  })
})
