/*
 * Evaluates formulas of the conditional functions on small sheets and compares their results. The
 * first table shares one sheet that mixes numbers, texts, booleans, errors and dates, while the
 * second builds a sheet of ones for each count.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A4 is left out and so stays empty, whereas B5 holds a formula whose result is an empty text. The
 * 300 letters of E1 meet a pattern with many stars that fails only at its end, which is very slow
 * for a matcher that tries all ways to split the text.
 */
const calculate = createCalculator(
  {
    A1: 1,
    A2: '1',
    A3: true,
    B1: 'abc',
    B2: 'ABC',
    B3: 'abbc',
    B4: 'a?c',
    B5: '=""',
    B6: 7,
    C1: -5,
    C2: -2,
    C3: 'x',
    C4: '=1/0',
    C5: 10,
    D1: 43831,
    D2: 43840,
    D3: '10-12',
    E1: 'a'.repeat(300),
  },
  { sheets: { Long: { A100: 1 } } },
)

it.each([
  ['COUNTIF(A1:A4,1)', 2],
  ['COUNTIF(A1:A4,"=")', 1],
  ['COUNTIF(A1:A4,"<>")', 3],
  ['COUNTIF(A1:A4,TRUE)', 1],
  ['COUNTIF(A1:A4,"TRUE")', 1],
  ['COUNTIF(A1:A4,"<>1")', 3],
  ['COUNTIF(A1:A4,Z9)', 0],
  ['COUNTIF(A1:A4,{1;TRUE;1})', [[2], [1], [2]]],
  ['COUNTIF(B1:B6,"abc")', 2],
  ['COUNTIF(B1:B6,"a?c")', 3],
  ['COUNTIF(B1:B6,"a~?c")', 1],
  ['COUNTIF(B1:B6,"a*")', 4],
  ['COUNTIF(B1:B6,"<>a*")', 2],
  ['COUNTIF(B1:B6,"<>abc")', 4],
  ['COUNTIF(B1:B6,"")', 1],
  ['COUNTIF(B1:B6,">abbc")', 2],
  // Only B6 counts: B5 is a text that shows nothing.
  ['COUNTIF(B1:B6,"<9")', 1],
  ['COUNTIF(E1,"*a*a*a*a*a*a*b")', 0],
  ['COUNTIF(C1:C5,1/0)', 1],
  ['COUNTIF(C1:C5,"#DIV/0!")', 1],
  ['COUNTIF(C1:C5,"<>#div/0!")', 4],
  ['COUNTIF(C1:C5,"<-200%")', 1],
  ['COUNTIF(D1:D3,">2020/1/5")', 1],
  ['COUNTIF(D1:D3,">05-Jan-2020")', 1],
  ['COUNTIF(D1:D3,D3)', 1],
  // The sheet ends at row 100.
  ['COUNTIF(A1:A1000,"")', 997],
  ['COUNTIF(A200:A1000,1)', 0],
  ['COUNTIF(Gone!A1:A2,1)', '#REF!'],
  ['COUNTIF({1,2,2},2)', 2],

  ['COUNTIFS(C1:C5,"<0",B1:B5,"abc")', 2],
  ['COUNTIFS(C1:C5,"<0",B1:B4,"abc")', '#VALUE!'],
  ['COUNTIFS(A1:A5,1,B1:B5)', '#N/A'],

  ['SUMIF(C1:C5,">-3")', 8],
  ['SUMIF(C1:C5,">-3",)', 8],
  ['SUMIF(B1:B6,"abc",C1)', -7],
  ['SUMIF(A1:A4,TRUE,C3:C6)', 10],
  ['SUMIF(A1:A5,Z9,C1:C5)', 10],
  ['SUMIF(B1:B2,"none",C1:C2)', 0],
  [
    'SUMIF(INDIRECT({"B1:B2","Long!A1:A100"}),{"abc";1},INDIRECT({"C1:C2","Long!A1:A100"}))',
    [
      [-7, 0],
      [0, 1],
    ],
  ],
  ['SUMIFS(C1:C5,B1:B5,"abc",C1:C5,">-3")', -2],
  ['SUMIFS(C1:C5,B1:B4,"abc")', '#VALUE!'],
  ['AVERAGEIF(C1:C5,"<0")', -3.5],
  ['AVERAGEIF(B1:B2,"none")', '#DIV/0!'],
  ['AVERAGEIFS(C1:C5,C1:C5,">0")', 10],
  ['MAXIFS(C1:C5,C1:C5,"<0")', -2],
  ['MAXIFS(C1:C5,C1:C5,">99")', 0],
  ['MINIFS(C1:C5,B1:B5,"a*")', -5],
])('%s', (formula, value) => {
  expect(calculate(formula)).toEqual(value)
})

// The ones fill column B from the first row, so the sum must equal their count. The ranges differ
// only in width, with 26, 30 and 702 columns, and that must not change which cells are found.
it.each([3, 100])(
  'finds the %i ones of a range, however far that reaches beyond the sheet',
  count => {
    const ones = Array.from({ length: count }, (_, row) => [`B${row + 1}`, 1] as const)
    const sum = createCalculator(Object.fromEntries(ones))
    expect(['SUMIF(A1:Z100,1)', 'SUMIF(A1:AD100,1)', 'SUMIF(A1:ZZ100,1)'].map(sum)).toEqual([
      count,
      count,
      count,
    ])
  },
)
