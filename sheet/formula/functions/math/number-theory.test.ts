/*
 * Runs formulas through a calculator and compares the results with expected numbers or error
 * values. The cases cover counting, common divisors and multiples, and division, with fractions,
 * negative input, zero divisors and cell ranges among them.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A3 stays empty, so GCD(A1:A3) shows what an empty cell within a range leads to.
 */
const calculate = createCalculator({ A1: 12, A2: 18 })

describe('number theory', () => {
  it.each([
    ['FACT(5.9)', 120],
    ['FACT(170)>1E306', true],
    ['FACT(171)', '#N/A'],
    ['FACT(-1)', '#NUM!'],
    ['FACTDOUBLE(7)', 105],
    ['FACTDOUBLE(0)', 1],
    ['COMBIN(5,2)', 10],
    ['COMBIN(2,5)', '#NUM!'],
    ['COMBIN(1000,3)', 166167000],
    ['COMBINA(0,0)', 1],
    ['COMBINA(4,3)', 20],
    ['MULTINOMIAL(2,3,4)', 1260],
    ['MULTINOMIAL(0)', 1],
    ['GCD(12,18)', 6],
    ['GCD(-2,4)', '#NUM!'],
    ['GCD(A1:A2,30)', 6],
    ['GCD(A1:A3)', '#VALUE!'],
    ['LCM(4,6)', 12],
    ['LCM(4,0)', 0],
    ['LCM(A200:A300)', 0],
    ['LCM(A1:A2)', 36],
    ['MOD(-3,2)', 1],
    ['MOD(3,-2)', -1],
    ['MOD(1,0)', '#DIV/0!'],
    ['QUOTIENT(-7,2)', -3],
    ['QUOTIENT(1,10000000)', 0],
    ['QUOTIENT(1,0)', '#DIV/0!'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
