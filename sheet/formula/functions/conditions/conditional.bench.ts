/*
 * Measures a thousand SUMIFS formulas over whole columns against a plain loop that works out the
 * same sums from an array.
 */
import { bench, describe } from 'vitest'
import { type TestCells, TestWorkbook } from '../testing/test-workbook.ts'

const rowCount = 100_000
const groupCount = 1000

describe('the sums of 1,000 groups in 100,000 rows', () => {
  const cells: Record<string, TestCells[string]> = {}
  const groups: string[] = []
  for (let row = 1; row <= rowCount; row++) {
    // 7919 shares no factor with 1000, so each group gets 100 rows, scattered over the sheet
    // instead of lying together.
    const group = `Group ${(row * 7919) % groupCount}`
    groups.push(group)
    cells[`A${row}`] = group
    cells[`B${row}`] = row % 2
    cells[`C${row}`] = row
  }

  bench('a plain loop for each', () => {
    for (let group = 0; group < groupCount; group++) {
      const name = `Group ${group}`
      let sum = 0
      // `at` is the row less 1: an even `at` is an odd row, where column B holds 1, and `at + 1`
      // is the value in column C.
      for (let at = 0; at < rowCount; at++) if (groups[at] === name && at % 2 === 0) sum += at + 1
      if (sum < 0) throw new Error('No sum')
    }
  })

  const { engine, workbook } = new TestWorkbook(cells, { rowCount })
  const { itemCache } = workbook.getSheetById('Sheet1')!.formula!
  bench('SUMIFS, each in a formula of its own', () => {
    // As after a change of the cells
    itemCache.clear()
    for (let group = 0; group < groupCount; group++) {
      const formula = `SUMIFS(C:C,A:A,"Group ${group}",B:B,1)`
      const { result } = engine.exec(formula, { sheetId: 'Sheet1' })
      if (typeof result !== 'number') throw new Error(`${formula} gives ${result}`)
    }
  })
})
