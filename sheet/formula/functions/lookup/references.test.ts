/*
 * Runs formulas that look up, move, measure or number references against one small workbook and
 * compares each result with a fixed value. Errors are expected results too, not thrown. All rows
 * share the calculator, so changing a cell or name can shift the expected values of several
 * functions.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * `area` names a single range, which INDIRECT can follow; `sum` holds an expression, so INDIRECT
 * gives #REF! for it.
 */
const calculate = createCalculator(
  { A1: 1, B1: 2, A2: 3, B2: 4, C2: 5, B3: 6, C3: 7 },
  { names: { area: 'Sheet1!$A$1:$B$1', sum: 'A1+B1' }, sheets: { 'My Sheet': { B2: 'there' } } },
)

// ROW() and COLUMN() show that the formulas stand in row 100, column 26, so R[-98]C[-24] leads to
// row 2, column 2: B2, which holds 4. Moving 200 rows down passes the sheet's present end but not
// its limit; 1048576 rows pass both.
it.each([
  ['OFFSET(A1,1,1)', 4],
  [
    'OFFSET(A1,1,1,2,2)',
    [
      [4, 5],
      [6, 7],
    ],
  ],
  ['SUM(OFFSET(A1:B1,1,0))', 7],
  ['OFFSET(A1,,1)', 2],
  ['OFFSET(A1,-1,0)', '#REF!'],
  // The sheet ends at row 100, and would go on.
  ['OFFSET(A1,200,0)=""', true],
  ['SUM(OFFSET(A1,0,0,200,2))', 16],
  ['OFFSET(A1,1048576,0)', '#REF!'],
  ['OFFSET(A1,0,0,0)', '#VALUE!'],
  ['OFFSET(5,0,0)', '#N/A'],
  ['OFFSET(Gone!A1,0,0)', '#REF!'],

  ['INDEX({1,2;3,4},2,0)', [[3, 4]]],
  ['INDEX({1,2;3,4},3,1)', '#REF!'],
  ['INDEX({1,2;3,4},1,2)', [[2]]],
  ['INDEX(A1:B2,2,1)', 3],
  [
    'INDEX(A1:B2,0,0)',
    [
      [1, 2],
      [3, 4],
    ],
  ],
  ['INDEX(A1:B2,,2)', [[2], [4]]],
  ['INDEX(A2:C2,3)', 5],
  ['INDEX({1,2},1)', [[1]]],
  ['INDEX(A1:B2,3,1)', '#REF!'],
  ['INDEX(A:A,200)=""', true],
  ['INDEX(A1:B2,-1,1)', '#VALUE!'],
  ['SUM(A1:INDEX(A:B,2,2))', 10],
  ['ROWS(A1:OFFSET(A1,1,1,3,1))', 4],

  ['INDIRECT("B2")', 4],
  ['INDIRECT("\'My Sheet\'!B2")', 'there'],
  ['INDIRECT("R2C2",FALSE)', 4],
  ['INDIRECT("R2C2",)', 4],
  ['SUM(INDIRECT("C2",0))', 12],
  ['INDIRECT("B2",FALSE)', '#REF!'],
  ['INDIRECT("R[-98]C[-24]",FALSE)', 4],
  ['INDIRECT(" B2")', '#REF!'],
  ['INDIRECT("1:0")', '#REF!'],
  ['INDIRECT("A0")', '#REF!'],
  ['SUM(INDIRECT({"A1:B1","C2"}))', 8],
  ['INDIRECT("B2+1")', '#REF!'],
  ['SUM(INDIRECT("area"))', 3],
  ['INDIRECT("sum")', '#REF!'],
  ['INDIRECT("none")', '#REF!'],

  ['ADDRESS(2,3)', '$C$2'],
  ['ADDRESS(2,3,2)', 'C$2'],
  ['ADDRESS(2,3,4,FALSE)', 'R[2]C[3]'],
  ['ADDRESS(1,1,1,TRUE,"My Sheet")', "'My Sheet'!$A$1"],
  ['ADDRESS(0,1)', '#VALUE!'],

  ['ROW()', 100],
  ['COLUMN()', 26],
  ['ROW(B3:B5)', [[3], [4], [5]]],
  ['COLUMN(C1:E1)', [[3, 4, 5]]],
  ['ROW(B700)', 700],
  ['ROW(5)', '#NUM!'],
  ['ROW(A1:A9999999)', '#NUM!'],
  ['ROWS(A:A)', 100],
  ['ROWS(1:200)', 100],
  ['ROWS(B3:D7)', 5],
  ['COLUMNS({1,2,3})', 3],
  ['ROWS(5)', 1],
  ['ROWS(Gone!A1)', '#REF!'],

  ['CHOOSE(2,A1,B1:B3)', [[2], [4], [6]]],
  ['CHOOSE(2.9,1/0,"b")', 'b'],
  ['CHOOSE(0,1)', '#VALUE!'],
  ['CHOOSE(3,1,2)', '#VALUE!'],
  ['CHOOSE({1,2},"a","b")', [['a', 'b']]],
])('%s', (formula, value) => {
  // Nesting counts here: INDEX keeps a value cut from an array as [[2]], but gives a plain 3 for a
  // single cell.
  expect(calculate(formula)).toEqual(value)
})
