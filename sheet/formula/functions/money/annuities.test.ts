/*
 * Checks payments, values, interest and rates of loans and savings. Some cases compare functions
 * with each other: the interest of three periods has to add up to CUMIPMT, and a payment at the
 * beginning of a period times 1.1 has to equal one at its end.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

// Results are mostly rounded, since neither the powers nor the searched rates come out exact.
// Rates of 0 have cases of their own because they take a separate path, and a span of 1E12 periods
// has to end in an error instead of a long loop.
describe('annuities', () => {
  it.each([
    ['ROUND(PMT(0.05/12,360,200000),2)', -1073.64],
    ['PMT(0,10,1000)', -100],
    ['ROUND(PMT(0.1,3,1000,0,1)*1.1-PMT(0.1,3,1000),9)', 0],
    ['ROUND(FV(0.05,10,-100),2)', 1257.79],
    ['FV(0,10,-100,-1000)', 2000],
    ['ROUND(PV(0.05,10,-100),2)', 772.17],
    ['NPER(0,-100,1000)', 10],
    ['NPER(12,4500,100000,100000)', '#NUM!'],
    ['ROUND(NPER(0.01,-100,1000),3)', 10.589],
    ['IPMT(0.1,1,3,1000)', -100],
    ['IPMT(0.1,1,3,1000,0,1)', 0],
    ['ROUND(PPMT(0.1,1,3,1000),2)', -302.11],
    ['ISPMT(0.1,1,3,1000)=-200/3', true],
    [
      'ROUND(CUMIPMT(0.1,3,1000,1,3,0)-IPMT(0.1,1,3,1000)-IPMT(0.1,2,3,1000)-IPMT(0.1,3,3,1000),9)',
      0,
    ],
    ['ROUND(CUMPRINC(0.1,3,1000,1,3,{0,1}),9)', [[-1000, -1000]]],
    ['CUMIPMT(0.1,3,1000,1,3,2)', '#NUM!'],
    ['CUMIPMT(0.1,1E12,1000,1,1E12,0)', '#CALC!'],
    ['ROUND(RATE(10,-100,800),4)', 0.0428],
    ['RATE(10,100,800)', '#NUM!'],
    ['ROUND(RATE(56,-46,861),4)', 0.0499],
    ['ROUND(RATE(39,-32,465),4)', 0.0623],
    ['ROUND(PDURATION(0.025,2000,2200),2)', 3.86],
    ['ROUND(RRI(96,10000,11000),7)', 0.0009933],
    ['RRI(0,1,2)', '#NUM!'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
