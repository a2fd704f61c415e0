/*
 * Checks formulas for bonds, coupons, accrued interest and depreciation by calculating each
 * against one small workbook. The expected value is a number, compared to five decimals, or the
 * text of an error.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A1 is a day of purchase and A2 a maturity. A3 lies three months before A2, so with two payments
 * a year only the last one is left, which takes the branch for simple interest.
 */
const cells = { A1: '=DATE(2008,2,15)', A2: '=DATE(2017,11,15)', A3: '=DATE(2017,8,15)' }
const calculate = createCalculator(cells, { fileFormulas: { isDayFirst: true } })

// Some rows check each other: YIELD gets its price from PRICE and must return the yield put in,
// and the 71 days since the last coupon and the 110 until the next make up the 181 days of that
// period. A difference of 0 means that both dates are the same day. DISC is multiplied by 1000 so
// that rounding leaves it more digits.
it.each([
  ['PRICE(A1,A2,0.0575,0.065,100,2)', 94.63436],
  ['PRICE(A1,A2,0.0575,0.065,100,4,3)', 94.63599],
  // The last period earns simple interest.
  ['PRICE(A3,A2,0.0575,0.065,100,2,4)', 99.79251],
  ['YIELD(A1,A2,0.0575,PRICE(A1,A2,0.0575,0.3,100,2,1),100,2,1)', 0.3],
  ['YIELD(A3,A2,0.0575,PRICE(A3,A2,0.0575,0.065,100,2),100,2)', 0.065],
  ['DURATION(DATE(2018,7,1),DATE(2048,1,1),0.08,0.09,2,1)', 10.91915],
  ['MDURATION(DATE(2008,1,1),DATE(2016,1,1),0.08,0.09,2,1)', 5.73567],
  ['PRICE(A2,A1,0.0575,0.065,100,2)', '#NUM!'],
  ['PRICE(A1,A2,0.0575,0.065,100,3)', '#NUM!'],
  ['COUPNUM(DATE(2007,1,25),DATE(2008,11,15),2)', 4],
  // From the end of August to that of February
  ['COUPPCD(DATE(2011,3,31),DATE(2015,8,31),2)-DATE(2011,2,28)', 0],
  ['COUPNCD(DATE(2011,1,25),DATE(2011,11,15),2)-DATE(2011,5,15)', 0],
  ['COUPDAYBS(DATE(2011,1,25),DATE(2011,11,15),2,1)', 71],
  ['COUPDAYSNC(DATE(2011,1,25),DATE(2011,11,15),2,1)', 110],
  ['COUPDAYS(DATE(2011,1,25),DATE(2011,11,15),2,3)', 182.5],
  ['DISC(DATE(2018,7,1),DATE(2048,1,1),97.975,100,1)*1000', 0.68638],
  ['INTRATE(A1,DATE(2008,5,15),1000000,1014420,2)', 0.05768],
  ['RECEIVED(A1,DATE(2008,5,15),1000000,0.0575,2)', 1014584.65441],
  ['PRICEDISC(DATE(2008,2,16),DATE(2008,3,1),0.0525,100,2)', 99.79583],
  ['YIELDDISC(DATE(2008,2,16),DATE(2008,3,1),99.795,100,2)', 0.05282],
  ['PRICEMAT(A1,DATE(2008,4,13),DATE(2007,11,11),0.061,0.061,0)', 99.9845],
  ['YIELDMAT(DATE(2008,3,15),DATE(2008,11,3),DATE(2007,11,8),0.0625,100.0123,0)', 0.06095],
  ['ACCRINTM(DATE(2008,4,1),DATE(2008,6,15),0.1,1000,3)', 20.54795],
  // From the issue, or from the day on which interest is first paid
  ['ACCRINT(A1,DATE(2008,8,15),DATE(2008,11,15),0.1,1000,2)', 75],
  ['ACCRINT(A1,DATE(2008,8,15),DATE(2008,11,15),0.1,1000,2,0,FALSE)', 25],
  ['VDB(2400,300,10,0,0.875,1.5)', 315],
  ['VDB(2400,300,120,6,18)', 396.30605],
  ['VDB(2400,300,120,6,18,1.5)', 311.80894],
  ['VDB(1000,100,5,3,4,2,TRUE)', 86.4],
  // Half a year first, as tax tables have it
  ['VDB(1000,0,5,0,0.5)', 200],
  ['VDB(1000,0,5,1.5,2.5)', 192],
  ['VDB(1000,0,5,3.5,4.5)', 115.2],
  ['VDB(1000,0,5,4.5,5)', 57.6],
  ['VDB(1000,100,5,4,6)', '#NUM!'],
])('computes %s as %s', (formula, expected) => {
  const value = calculate(formula)
  // `toBe` compares exactly, so numbers are rounded first; errors are compared as they come.
  expect(typeof value === 'number' ? Math.round(value * 1e5) / 1e5 : value).toBe(expected)
})
