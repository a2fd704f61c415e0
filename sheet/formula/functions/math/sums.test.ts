/*
 * Checks sums, products and sums over pairs of values. The cases show how constants, cells and
 * arrays differ, when shapes have to match, and what ranges beyond the end of the sheet yield.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A1 and A2 hold a boolean and a text, which count as constants in SUM(TRUE,"2",3) but not as
 * cells in SUM(A1:A3).
 */
const calculate = createCalculator({ A1: true, A2: '2', A3: 3, B1: '=1/0', C1: 4, C2: 5, C3: 6 })

describe('sums and products', () => {
  it.each([
    ['SUM(TRUE,"2",3)', 6],
    ['SUM(A1:A3)', 3],
    ['SUM(A1:B1)', '#DIV/0!'],
    ['SUM({1,2;3,4},C:C)', 25],
    ['PRODUCT(A1:A2)', 0],
    ['PRODUCT(A3:A9,2)', 6],
    ['PRODUCT(LEFT("12kg",2),5)', 60],
    ['SUMSQ(C1:C2,"1")', 42],
    ['SUMPRODUCT({1,2},{3,4})', 11],
    ['SUMPRODUCT({1,2},{3;4})', '#VALUE!'],
    ['SUMPRODUCT(A1:A3,C1:C3)', 18],
    ['SUMPRODUCT((C1:C3>4)*C1:C3)', 11],
    // The sheet ends at row 100.
    ['SUMPRODUCT(A200:A300)', 0],
    ['SUMPRODUCT((C1:C3>4)*(A99:A101=""))', 2],
    ['SUMPRODUCT(C1:C3,A99:A101)', 0],
    ['SUMX2MY2({1,2},{1})', '#N/A'],
    ['SUMX2MY2(C1:C3,A1:A3)', 27],
    ['SUMX2PY2({1,2},{3;4})', 30],
    ['SUMXMY2({1,2},{3,5})', 13],
    ['SERIESSUM(2,1,2,{1,"2",3})', 2 + 16 + 96],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
