/*
 * Runs whole formulas against a small workbook and compares what comes out: first the values the
 * operators give, then the number format that a result takes over.
 */
import { expect, it } from 'vitest'
import { createCalculator, TestWorkbook } from '../functions/testing/test-workbook.ts'

/**
 * D1 and D2 have no entry, so the cases that name them read empty cells. C1 hands on an error.
 */
const calculate = createCalculator({ A1: 1, A2: 2, A3: 3, B1: true, B2: '2', C1: '=1/0' })

// The sign binds tighter than the power, so -2^2 is 4. A single row or column repeats along the
// other operand; {1,2,3}+{10,20} has no partner for the 3 and ends in #N/A.
it.each([
  ['-2^2', 4],
  ['0^0', 1],
  ['0.1+0.2=0.3', true],
  ['1/3*3=1', true],
  ['0.3-0.1-0.2=0', true],
  ['9007199254740991-9007199254740985', 6],
  ['1E-20-0', 1e-20],
  ['1E300=1.1E300', false],
  ['-1<-1.00000000001', false],
  ['"abc"<"ABD"', true],
  ['"a"="A"', true],
  ['1<"1"', true],
  ['TRUE>"zzz"', true],
  ['D1=0', true],
  ['D1=""', true],
  ['D1=FALSE', true],
  ['D1=D2', true],
  ['D1<=D2', true],
  ['D1+1', 1],
  ['D1&"x"', 'x'],
  ['" 12 "+1', 13],
  ['""+1', 1],
  ['"1,000"+1', '#VALUE!'],
  ['"0x10"+0', 16],
  ['1/0', '#DIV/0!'],
  ['-1/0', '#DIV/0!'],
  ['(-8)^(1/3)', '#NUM!'],
  ['10^400', '#NUM!'],
  ['TRUE&"x"', 'TRUEx'],
  ['1/3&"!"', '0.333333333333333!'],
  ['50%', 0.5],
  ['"abc"%', '#VALUE!'],
  ['-"abc"', '#VALUE!'],
  ['+"abc"', 'abc'],
  ['C1+"x"', '#DIV/0!'],
  ['"x"+1+C1', '#VALUE!'],
  [
    '{1,2}&{"a";"b"}',
    [
      ['1a', '2a'],
      ['1b', '2b'],
    ],
  ],
  ['{1,2,3}+{10,20}', [[11, 22, '#N/A']]],
  [
    '{1,2,3}+{10;20}',
    [
      [11, 12, 13],
      [21, 22, 23],
    ],
  ],
  ['{1,2;3}', '#VALUE!'],
  ['A1:A3*2', [[2], [4], [6]]],
  ['A1:A1+1', 2],
  ['-A1:A2', [[-1], [-2]]],
])('%s', (formula, value) => {
  expect(calculate(formula)).toEqual(value)
})

it('shows sums and differences in the format of the first cell that has one', () => {
  const workbook = new TestWorkbook({ A1: 1, A2: 45000 }, { formats: { A2: 'yyyy-mm-dd' } })
  const dateFormat = workbook.calculate('A2').hint
  expect(dateFormat).toBeGreaterThan(0)
  // A1 has no format, so the one of A2 counts although it comes second.
  expect(workbook.calculate('A1+A2').hint).toBe(dateFormat)
  expect(workbook.calculate('A2*1').hint).toBeFalsy()
  expect(workbook.calculate('A2+1>5').hint).toBeFalsy()
})
