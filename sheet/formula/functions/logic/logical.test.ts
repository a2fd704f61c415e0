/*
 * Runs logical formulas on one shared sheet and compares the results with the expected values. The
 * cases show which branch is taken, how an array of tests chooses cell by cell, where an empty
 * cell stays empty, and which errors pass through.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * B1 is the text FALSE and not the logical value, so AND(B1,D1) counts it as true.
 */
const calculate = createCalculator({ A1: 1, A2: 2, A3: 3, B1: 'FALSE', C1: '=1/0', D1: true })

describe('logical functions', () => {
  it.each([
    ['IF(FALSE,1/0,2)', 2],
    ['IF(FALSE,1)', false],
    ['IF(FALSE,1,)', null],
    ['IF("maybe",1,2)', '#VALUE!'],
    ['IF("true",1,2)', 1],
    ['IF(E9,1,2)', 2],
    ['IF({TRUE,FALSE},1,2)', [[1, 2]]],
    ['IF(A1:A3>1,A1:A3,)', [[null], [2], [3]]],
    ['IF(A1:A1,"one","none")', 'one'],
    ['IF(TRUE,A1:A3,B1)', [[1], [2], [3]]],
    ['IFS(FALSE,1,TRUE,2)', 2],
    ['IFS(FALSE,1)', '#N/A'],
    ['IFS(1,"a",2)', '#N/A'],
    ['IFS(1/0,1,TRUE,2)', '#DIV/0!'],
    ['IFERROR(1/0,"none")', 'none'],
    ['IFERROR(1/0)', null],
    ['IFERROR("#N/A",1)', 1],
    ['ISBLANK(IFERROR(INDEX(Z1:Z3,2),"none"))', true],
    ['IFNA(Z1,"none")<1', true],
    ['IFERROR(A1:A3/{1;0;1},0)', [[1], [0], [3]]],
    ['IFNA(1/0,0)', '#DIV/0!'],
    ['IFNA(NA(),0)', 0],
    ['AND(TRUE,1,"x")', true],
    ['AND(A1:A4)', false],
    ['AND(B1,D1)', true],
    ['OR(A1,C1)', '#DIV/0!'],
    ['OR(E1:E3,0)', false],
    ['XOR(TRUE,TRUE,TRUE)', true],
    ['NOT(E9)', true],
    ['NOT("no")', '#VALUE!'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
