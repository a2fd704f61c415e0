/*
 * Tests the background work on formulas: when there is any, how it is cut into slices, and what
 * cells show until it is done. Formulas get there by lack of time, forced with a turn of 0 ms, or
 * by a result marked with `delayCalc`. The tests then wait for `start` or `settle` and compare
 * values.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { asComputing } from '../computing.ts'
import { createFormulaWorkbook } from '../depend/testing/formula-workbook.ts'

it('has nothing to wait for in a workbook without formulas', () => {
  const { workbook } = createFormulaWorkbook({ A1: 1 })
  expect(asComputing(workbook).getAsyncCalculator().start()).toBeUndefined()
})

it('leaves the page free between short slices', async () => {
  const rows = Array.from({ length: 400 }, (_, at) => at + 1)
  const cells = Object.fromEntries(rows.map(row => [`A${row}`, `=SEQUENCE(1,2,${row})`]))
  const { workbook, settle } = createFormulaWorkbook(cells, {}, { rowCount: 500 })
  // However fast the machine is, each look at the clock takes as long.
  let now = 0
  // Time moves by 1 with each look, so a slice of 4 ms ends after five steps at most, and 400
  // formulas need many turns.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => ++now)
  onTestFinished(() => clock.mockRestore())
  let turns = 0
  const calculator = asComputing(workbook).getAsyncCalculator()
  const { calculate } = calculator
  // `#runSlices` calls `this.calculate`, so a replacement on the object is enough to count. The
  // original needs `call`, as it uses private fields.
  calculator.calculate = () => {
    turns++
    calculate.call(calculator)
  }
  await settle()
  expect(turns).toBeGreaterThan(10)
  expect(workbook.getSheetById('sh_1')!.getFormulaDimensions()).toHaveLength(400)
})

it('evaluates again what had no room, once', async () => {
  const { workbook, sheet, read } = createFormulaWorkbook({ A1: 1, B1: '=A1+1' })
  const calculator = asComputing(workbook).getAsyncCalculator()
  await calculator.start()
  read('B1')
  const item = sheet.formula!.matrix.get(0, 1)!
  // Puts the formula back among the waiting ones by hand, though its value was known.
  item.setResult({ error: null, result: null, delayCalc: true })
  expect(calculator.needCalculate()).toBe(true)
  await calculator.start()
  expect(item.value).toBe(2)
  item.setResult({ error: null, result: null, delayCalc: true })
  // A formula that is gone must leave the queue too, or work would seem to remain.
  sheet.formula!.matrix.removeAt(0, 1)
  expect(calculator.needCalculate()).toBe(false)
})

it('finishes the formulas for which there was no time, with those that they read', async () => {
  const { workbook, read, write, settle } = createFormulaWorkbook({
    A1: 1,
    B1: '=A1+1',
    C1: '=B1+1',
  })
  const { clock } = asComputing(workbook).getFormulaParser().context
  const readLate = () => clock.runTurn(0, () => read('C1'))
  // With no time at all there isn't even an old value to show.
  expect(readLate()).toEqual([undefined])
  await settle()
  expect(readLate()).toEqual([3])
  write('A1', 5)
  // Until the new value is there, the cell keeps the one that it had.
  expect(readLate()).toEqual([3])
  expect(read('C1')).toEqual([7])
})

it('works slow formulas that read one another out once each', async () => {
  const rows = Array.from({ length: 12 }, (_, at) => at + 1)
  // Costs time but adds 0, so each cell equals the one below it, down to the 1 in A13.
  const slow = '0*SUM(SQRT(SEQUENCE(20000)))'
  const cells = Object.fromEntries(rows.map(row => [`A${row}`, `=A${row + 1}+${slow}`]))
  const { workbook, sheet, read, settle } = createFormulaWorkbook({ ...cells, A13: 1 })
  const labels = rows.map(row => `A${row}`)
  const { clock } = asComputing(workbook).getFormulaParser().context
  clock.runTurn(0, () => read(...labels))
  await settle()
  // Looked at before the next `read`, which could itself evaluate what the background had left.
  expect(rows.filter(row => sheet.formula!.matrix.get(row - 1, 0)!.needUpdate)).toEqual([])
  expect(read(...labels)).toEqual(rows.map(() => 1))
})
