/*
 * Checks how formulas of files take texts, dates and empty cells as operands. Most cases share one
 * set of cells and days that come first; two tests build workbooks of their own, for the other
 * order of dates and for formulas that hand on an empty cell.
 */
import { expect, it } from 'vitest'
import { createFormulaWorkbook } from '../../depend/testing/formula-workbook.ts'
import { createCalculator } from '../testing/test-workbook.ts'

const cells = {
  ...{ A1: '25/03/2024', A2: '05/03/2024', A3: '10%', A4: '$1,200.50', A5: '(50)', A6: '6:00' },
  ...{ B1: '12', B2: 5, B3: 7, C1: 3, C2: 9, C3: 4 },
}
const options = { fileFormulas: { isDayFirst: true } }

// Many rows join several results with &, which binds more loosely than arithmetic: "302023" is
// month 3, a difference of 0 and the year 2023.
it.each([
  ['A2-DATE(2024,3,1)', 4],
  ['MONTH(A2)&DATEVALUE(A2)-VALUE(A2)&YEAR("1.2.2023")', '302023'],
  ['COUNTIF(A1:A2,A2)&DAYS(A1,A2)', '120'],
  ['A3*10', 1],
  ['A4+A5', 1150.5],
  ['A6*24&"/"&"2024-03-05 12:00"-A2', '6/0.5'],
  [
    'ROUND(A4,0)&ABS(A5)&ROUND("12 %",1)&IFERROR("0x1F"*1,"-")&IFERROR(ABS("0x1F"),"-")',
    '1201500.1--',
  ],
  ['TEXT(VALUE("Jan 15, 2024 3:00 PM"),"d.m. h:mm")&TIMEVALUE("6 PM")', '15.1. 15:000.75'],
  [
    'IFERROR(DATEVALUE("30/2/2024"),"none")&IFERROR(VALUE("30/2/2024"),"none")&DAY("29/2/2024")&DAY("Feb 2024")',
    'nonenone291',
  ],
  ['-B1+Z9', -12],
  ['"x"*1', '#VALUE!'],
  // Long texts of digits are read fast enough for the test not to time out.
  ['SUM(IFERROR((REPT("1",32000)&{"a","b","c","d","f"})*1,1))', 5],
  // An empty cell is 0, an empty text no number.
  ['+Z9', 0],
  ['Z9+1&ROUND(Z9,2)&VALUE(Z9)', '100'],
  ['IFERROR(""+1,"none")&IFERROR(ROUND("",2),"none")', 'nonenone'],
  ['MAX(B1,B2)&MAX(B1,"8")&AVERAGEA(B1:B3)', '584'],
  ['MAX(B1:B3)&MAX(C1:C3)&MAX("8",B3)', '798'],
  ['LARGE(B1:C3,1)&MEDIAN(B:B)', '96'],
  ['MODE({5,3,3,5})', 5],
  ['2^3&2^-1&IFERROR(0^0,"none")', '80.5none'],
])('computes %s as %s', (formula, expected) => {
  expect(calculate(formula)).toEqual(expected)
})

/**
 * May stand below the table, since the tests run only after the whole module is loaded.
 */
const calculate = createCalculator(cells, options)

it('reads a date by the order that the texts of its workbook have', () => {
  // The same "05/03/2024" is now 3 May, two days after 1 May.
  const readMonthFirst = createCalculator(cells, { fileFormulas: { isDayFirst: false } })
  expect(readMonthFirst('A2-DATE(2024,5,1)')).toBe(2)
  expect(readMonthFirst('DATEVALUE("31-Jan-24")-DATE(2024,1,1)')).toBe(30)
})

it('shows 0 for an empty cell that a formula hands on, which is empty no more', () => {
  // CHOOSE may draw either cell, but both are empty, so the result doesn't depend on chance.
  const formulas = ['Z1', 'IFERROR(Z1,"x")', 'CHOOSE(RANDBETWEEN(1,2),Z1,Z2)', 'LEFT(Z1,1)']
  const { workbook, read } = createFormulaWorkbook({
    ...Object.fromEntries(formulas.map((formula, at) => [`A${at + 1}`, `=${formula}`])),
    B1: '=ISBLANK(A1)&ISBLANK(A2)&ISBLANK(Z1)',
  })
  workbook.formulas!.readAsInFiles()
  expect(read('A1', 'A2', 'A3', 'A4', 'B1')).toEqual([0, 0, 0, '', 'FALSEFALSETRUE'])
})
