/*
 * Checks the text functions at their edges: empty texts, counts and starts out of range, and
 * results too long for a cell's text.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A1 stays empty on purpose: LEN(A1) is 0 and LEFT(A1) is null.
 */
const calculate = createCalculator({ B1: 'b1', B2: 'b2', C1: 'c1', C2: 'c2' })

describe('text functions', () => {
  // LEN(1/3) is 17 because the number is written with 15 decimals after "0.". The replacement "$&"
  // must come out literally, though it has a meaning in JavaScript's own `replace`.
  it.each([
    ['LEN(A1)', 0],
    ['LEN(1/3)', 17],
    ['LEFT(A1)', null],
    ['LEFT("x",-1)', '#VALUE!'],
    ['LEFT(12345.678,3)', '123'],
    ['LEFT(TRUE,2)', 'TR'],
    ['RIGHT("abc")', 'c'],
    ['RIGHT("x",-1)', ''],
    ['RIGHT("abc",9)', 'abc'],
    ['MID("abcdef",3,2)', 'cd'],
    ['MID("abc",0,1)', '#VALUE!'],
    ['MID("abc",5,1)', ''],
    ['FIND("b","abcb",3)', 4],
    ['FIND("B","abc")', '#VALUE!'],
    ['FIND("","abc",4)', 4],
    ['FIND("","abc",5)', '#VALUE!'],
    ['SEARCH("B","abc")', 2],
    ['SEARCH("*","abc")', '#VALUE!'],
    ['REPLACE("abcdef",2,3,"-")', 'a-ef'],
    ['REPLACE("abc",0,1,"-")', '#VALUE!'],
    ['SUBSTITUTE("a-b-c","-","+")', 'a+b+c'],
    ['SUBSTITUTE("a-b-c","-","+",2)', 'a-b+c'],
    ['SUBSTITUTE("a-b-c","-","+",3)', 'a-b-c'],
    ['SUBSTITUTE("a-b","-","+",0)', '#VALUE!'],
    ['SUBSTITUTE("aaa","aa","b")', 'ba'],
    ['SUBSTITUTE("a-b","-","$&")', 'a$&b'],
    ['SUBSTITUTE(REPT("a",30000),"a",REPT("b",30000))', '#VALUE!'],
    ['CONCATENATE(B1:B2,"!")', [['b1!'], ['b2!']]],
    ['CONCAT(B1:C2,1)', 'b1c1b2c21'],
    ['CONCATENATE(TRUE,1/4)', 'TRUE0.25'],
    ['REPT("ab",2.9)', 'abab'],
    ['REPT("ab",-1)', '#VALUE!'],
    ['REPT("ab",1E9)', '#VALUE!'],
    ['PROPER("hello WORLD")', 'Hello World'],
    ['PROPER("o\'neil-smith 2nd élan")', "O'neil-smith 2Nd éLan"],
    ['PROPER("")', '#VALUE!'],
    ['TRIM("  a   b  ")', 'a b'],
    ['CLEAN(CHAR(9)&"x")', 'x'],
    ['CHAR(65.9)', 'A'],
    ['CHAR(0)', '#VALUE!'],
    ['CHAR(65536+65)', 'A'],
    ['CODE("A")', 65],
    ['CODE("")', '#VALUE!'],
    ['EXACT("a","A")', false],
    ['T(1)', ''],
    ['T("x")', 'x'],
    ['UPPER("straße")', 'STRASSE'],
  ])('%s', (formula, value) => {
    // CONCATENATE(B1:B2,"!") gives one result per row, [['b1!'], ['b2!']], so nested arrays are
    // compared by content. CONCAT joins its whole range into one text instead.
    expect(calculate(formula)).toEqual(value)
  })
})
