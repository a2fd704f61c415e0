import { expect, it } from 'vitest'
import { FormatHint } from '../evaluate/number-format-hint.ts'
import { functionNames } from './function-names.ts'
import { functionTable } from './function-table.ts'
import { TestWorkbook } from './testing/test-workbook.ts'

const workbook = new TestWorkbook({ A1: 1.5 }, { formats: { A1: '0.000' } })
const { hint: cellFormat } = workbook.calculate('A1')

it.each([
  ['TODAY()', FormatHint.DATE],
  ['EDATE(1,1)', FormatHint.DATE],
  ['NOW(1)', FormatHint.DATETIME],
  ['TIME(1,1,1)', FormatHint.TIME],
  ['PMT(0,1,1)', FormatHint.CURRENCY],
  ['IRR({-1,2})', FormatHint.PERCENTAGE],
  ['SUM(A1)', cellFormat],
  ['SUBTOTAL(9,A1)', cellFormat],
  ['DAYS(TODAY(),1)', undefined],
])('%s asks for the number format that suits its result', (formula, hint) => {
  expect(workbook.calculate(formula).hint).toBe(hint)
})

it('tells its names to those who only need these', () => {
  expect(new Set(functionTable.keys())).toEqual(functionNames)
})
