/*
 * Checks the functions that choose between arguments, and LET, by the results of whole formulas.
 * Most cases share one calculator with a few cells and names, while those about cells that read
 * themselves or results that fill several cells build their own workbook.
 */
import { expect, it } from 'vitest'
import { createFormulaWorkbook } from '../../depend/testing/formula-workbook.ts'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * "own" is worked out from the defined name "a", which is A3, so it is 30 even inside a LET that
 * has an "a" of its own.
 */
const calculate = createCalculator(
  { A1: 1, A2: 2, A3: 3, B1: 'x', C1: '=C1' },
  {
    fileFormulas: { isDayFirst: true },
    names: { a: 'Sheet1!$A$3', own: 'a*10', endless: 'LET(q,1,endless)' },
  },
)

it.each([
  ['SWITCH(A2,1,"one",2,"two","other")', 'two'],
  ['SWITCH(A3,1,"one",2,"two","other")', 'other'],
  ['SWITCH(A3,1,"one")', '#N/A'],
  ['SWITCH(1/0,1,"one")', '#DIV/0!'],
  ['SWITCH("X",B1,1,2)', 1],
  ['SWITCH(A1:A3,1,"one",3,"three","?")', [['one'], ['?'], ['three']]],
  ['SUM(SWITCH(1,1,A1:A3))', 6],
  ['SWITCH(1,1,)', 0],
  ['SWITCH(1,2)', '#N/A'],
  // Drawn once
  ['SWITCH(RANDBETWEEN(1,3),1,"a",2,"b",3,"c")=""', false],
  ['LET(x,RAND(),x-x)', 0],
  ['LET(r,RANDARRAY(9),SUM(r)-SUM(r))', 0],
  ['LET(n,A2+1,m,n*2,n+m)', 9],
  ['LET(r,A1:A3,SUM(r)/COUNT(r))', 2],
  ['LET(r_,A1,SUM(r_:A3)+SUM(r_))', 7],
  // The inner one is meant, and a defined name knows nothing of either.
  ['LET(a,1,LET(A,2,a)+a+own)', 33],
  ['LET(a,1,b,a+1)', '#N/A'],
  ['LET(A1,1,A1)', '#NAME?'],
  ['LET(a,1,endless)', '#REF!'],
  ['IF(A1,IFERROR(1/0,LET(k,5,IF(k>4,k,))),)', 5],
])('computes %s as %s', (formula, expected) => {
  expect(calculate(formula)).toEqual(expected)
})

it('evaluates nothing that is not chosen', () => {
  // Whatever reads the cell itself would be an error.
  const readsItself = 'SUM(B1:B9)'
  // B1 adds three chosen values of 1, and B2 adds two.
  const workbook = createFormulaWorkbook({
    B1: `=IF(TRUE,1,${readsItself})+IFS(TRUE,1,FALSE,${readsItself})+CHOOSE(1,1,${readsItself})`,
    B2: `=IFERROR(1,SUM(B1:B9))+SWITCH(1,1,1,${readsItself},${readsItself})`,
  })
  workbook.workbook.formulas!.readAsInFiles()
  expect(workbook.read('B1', 'B2')).toEqual([3, 2])
})

it('fills as many cells as what takes the place of an error', async () => {
  const { workbook, read, settle } = createFormulaWorkbook({
    ...{ A1: 1, A2: 2, B1: '=IFERROR(1/0,{1,2})', B3: '=IFERROR(A1,A1:A2)' },
    ...{ D1: '=IFNA(A1:A2,{1,2})' },
  })
  workbook.formulas!.readAsInFiles()
  await settle()
  // C1 holds the second element of the replacement, B4 stays empty because A1 is no error, and E2
  // repeats A2 across a result of two by two.
  expect(read('C1', 'B4', 'E2')).toEqual([2, null, 2])
})

it('takes formulas of any depth', () => {
  const depth = 5000
  const nested = `${'IF(TRUE,'.repeat(depth)}7${',0)'.repeat(depth)}`
  // Each name holds the one before it twice, so x60_ would have 2 ** 60 letters.
  const doubled = Array.from({ length: 60 }, (_, at) => `x${at + 1}_,x${at}_&x${at}_`)
  expect(calculate(nested)).toBe(7)
  expect(calculate(`LEN(LET(x0_,"a",${doubled.join()},x60_))`)).toBe('#VALUE!')
})
