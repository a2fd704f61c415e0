/*
 * Checks functions that sum up the records of a table, picked by conditions that stand below
 * headers in other cells of the same sheet.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator(
  {
    ...{ A1: 'Region', B1: 'Item', C1: 'Sold' },
    ...{ A2: 'North', B2: 'Pen', C2: 10, A3: 'South', B3: 'Ink', C3: 4 },
    ...{ A4: 'North', B4: 'Pencil', C4: 7, A5: 'East', B5: 'Pad' },
    ...{ E1: 'region', F1: 'Sold', E2: 'North', F2: '>8', E3: 'south', E4: 'x' },
    ...{ G1: 'Item', G2: 'Pen', G3: '=""', H1: 'Item', H2: '=Pen', I1: 'None', I2: 1 },
    ...{ J1: 'Sold', J2: '="12"', J3: 9 },
  },
  { fileFormulas: { isDayFirst: true } },
)

// In "344", the empty text in G3 sets no condition, so its row lets all four records through:
// three numbers sold, four items, four records.
it.each([
  ['DSUM(A1:C5,"sold",E1:F3)', 14],
  ['DSUM(A1:C5,3,E1:E2)', 17],
  ['DSUM(A1:C5,3.9,E1:E2)', 17],
  ['DAVERAGE(A1:C5,"Sold",G1:G2)', 8.5],
  ['DGET(A1:C5,"Sold",E1:F2)', 10],
  ['DGET(A1:C5,"Sold",G1:G2)', '#NUM!'],
  ['DGET(A1:C5,"Sold",E3:E4)', '#VALUE!'],
  ['DCOUNT(A1:C5,"Sold",G1:G3)&DCOUNTA(A1:C5,"Item",G1:G3)&DCOUNT(A1:C5,,G1:G3)', '344'],
  ['DMAX(A1:C5,4,E1:E2)', '#VALUE!'],
  ['DSUM(A1:C5,3,I1:I2)', '#VALUE!'],
  ['DSUM(A1:C5)', '#N/A'],
  // The text "12" isn't above 8.
  ['DCOUNTA(J1:J3,"Sold",F1:F2)&COUNTIF(J1:J3,">8")', '11'],
])('computes %s as %s', (formula, expected) => {
  expect(calculate(formula)).toEqual(expected)
})
