/*
 * Runs money formulas through a calculator over a few fixed cells and compares each result, number
 * or error text, with the expected one.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A3 stays empty yet takes up a period: NPV(0.1,A2:A4) is 110/1.1 + 143/1.1^3 = 207.44. C1 and C2
 * lie 365 days apart, one year exactly.
 */
const calculate = createCalculator({ A1: -100, A2: 110, A4: 143, C1: 44197, C2: 44562, C3: 44563 })

describe('cash flows', () => {
  it.each([
    ['ROUND(IRR({-100,110}),9)', 0.1],
    ['IRR({100,50})', '#NUM!'],
    ['IRR(A1:A4)', '#VALUE!'],
    ['ROUND(NPV(0.1,100,100),2)', 173.55],
    ['ROUND(NPV(0.1,A2:A4),2)', 207.44],
    ['NPV(0.1,"x")', '#VALUE!'],
    ['ROUND(XIRR({-1000,1100},C1:C2),9)', 0.1],
    ['XIRR({-1000,1100},C1:C3)', '#NUM!'],
    ['ROUND(XIRR({-1000,110,107,115},{45292,45657,46022,46387}),4)', -0.3967],
    ['ROUND(XNPV(0.1,{-1000,1100},C1:C2),9)', 0],
    ['XNPV(0.1,{1,2,3},C1:C2)', '#NUM!'],
    ['ROUND(MIRR({-100,50,60},0.1,0.12),3)', 0.077],
    ['MIRR({1,2},0.1,0.12)', '#DIV/0!'],
    ['FVSCHEDULE(1000,{0.1,0.2})', 1320],
    ['FVSCHEDULE(1000,A1:A4)', '#VALUE!'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
