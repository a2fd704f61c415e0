/*
 * Runs MATCH, VLOOKUP, HLOOKUP and XLOOKUP on one shared sheet and compares the results with the
 * expected values. The cases cover the match and search modes, ranges longer than their values,
 * empty and failing arguments, and lookups of several values at once.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * Columns A and B are the usual table. D2 is the text B2 and no reference, and L2 puts an error
 * between two numbers, which searches have to pass over. The sheet Short ends before its second
 * column has any value.
 */
const calculate = createCalculator(
  {
    A1: 1,
    A2: 3,
    A3: 5,
    B1: 'one',
    B2: 'three',
    B3: 'five',
    D1: 'a',
    D2: 'B2',
    D3: 'b3',
    E1: 1,
    E2: 2,
    E3: 3,
    F1: 'blank',
    G1: 'STRING',
    H1: 'BLANK',
    I1: 'REF',
    G2: 7,
    H2: 8,
    K1: '=1/0',
    L1: 1,
    L2: '=1/0',
    L3: 3,
  },
  { sheets: { Short: { A1: 9 } } },
)

describe('MATCH', () => {
  // Among equal values, type 1 finds the last and type 0 the first, so 2 in {1,2,2,3} gives 3 and
  // 2. An empty argument after the last comma counts as type 0.
  it.each([
    ['MATCH(2,{1,2,2,3})', 3],
    ['MATCH(2,{1,2,2,3},0)', 2],
    ['MATCH(2,{3,2,2,1},-1)', 2],
    ['MATCH(2.5,{3,2,2,1},-1)', 1],
    ['MATCH(0,{1,2})', '#N/A'],
    // The list ends long before the column does.
    ['MATCH(4,A:A)', 2],
    ['MATCH(9,A1:A99)', 3],
    ['MATCH(3,L1:L3)', 3],
    ['MATCH("b*",D1:D3,0)', 2],
    ['MATCH("B3",D1:D3,0)', 3],
    ['MATCH(3,A1:A3,)', 2],
    // Only values of its own kind are compared with the one that is looked for.
    ['MATCH("none",{1,2,3})', '#N/A'],
    ['MATCH(6,{"Qty",1,5,"Sum",7})', 3],
    ['MATCH(4,A1:A3,)', '#N/A'],
    ['MATCH(5,A1:B3)', '#N/A'],
    ['MATCH(5,A1:A3,2)', '#N/A'],
    ['MATCH(5,A1:A3,"x")', '#VALUE!'],
    ['MATCH(Z9,A1:A3)', '#N/A'],
    ['MATCH(K1,A1:A3)', '#N/A'],
    ['MATCH(5,5,0)', '#N/A'],
    ['MATCH(5,A500:A600,0)', '#N/A'],
    ['MATCH({1;5},A1:A3,0)', [[1], [3]]],
    ['MATCH(1,Gone!A1:A3,0)', '#REF!'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})

describe('VLOOKUP and HLOOKUP', () => {
  // The index is checked even if the value would be found: column 3 of A1:B3 gives #REF! and
  // column 0 gives #VALUE!. The text "3" doesn't match the number 3.
  it.each([
    ['VLOOKUP(3,A1:B3,2,FALSE)', 'three'],
    ['VLOOKUP(4,A:B,2)', 'three'],
    ['VLOOKUP(4,A:B,2,)', '#N/A'],
    ['VLOOKUP(4,A1:B3,2,FALSE)', '#N/A'],
    ['VLOOKUP(0,A1:B3,2)', '#N/A'],
    ['VLOOKUP(3,A1:B3,3)', '#REF!'],
    ['VLOOKUP(3,A1:B3,0)', '#VALUE!'],
    ['VLOOKUP(3,A1:B3,2,Z9)', '#VALUE!'],
    ['VLOOKUP("3",A1:B3,2,FALSE)', '#N/A'],
    ['VLOOKUP(2,{1,"x";2,"y"},2,FALSE)', 'y'],
    ['VLOOKUP(2,{1,"x";2,"y"},3,FALSE)', '#REF!'],
    ['VLOOKUP(A1:A2,A1:B3,2,FALSE)', [['one'], ['three']]],
    ['VLOOKUP(9,Short!A:B,2,FALSE)', null],
    ['HLOOKUP("string",G1:I2,2,FALSE)', 7],
    // A list out of order, in which the search meets the value.
    ['HLOOKUP("BLANK",G1:I2,2)', 8],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})

describe('XLOOKUP', () => {
  // XLOOKUP on a range gives a reference, so XLOOKUP(3,A1:A5,A1:A5):A3 is A2:A3, with the sum 3 +
  // 5 = 8. Next-littler and next-greater matches work on lists out of order: for 4 in {5;1;3;9}
  // they are 3 and 5.
  it.each([
    ['XLOOKUP("b*",D1:D3,E1:E3)', '#N/A'],
    ['XLOOKUP("b*",D1:D3,E1:E3,,2)', 2],
    ['XLOOKUP("b*",D1:D3,E1:E3,,2,-1)', 3],
    ['XLOOKUP(9,{1;2},{10;20},"none")', 'none'],
    ['XLOOKUP(9,{1;2},{10;20})', '#N/A'],
    ['XLOOKUP(3,A1:A5,A1:B5)', [[3, 'three']]],
    ['SUM(XLOOKUP(3,A1:A5,A1:A5):A3)', 8],
    ['XLOOKUP({3;1},A1:A5,A1:B5)', [[3], [1]]],
    ['XLOOKUP(4,{5;1;3;9},{"a";"b";"c";"d"},,-1)', 'c'],
    ['XLOOKUP(4,{5;1;3;9},{"a";"b";"c";"d"},,1)', 'a'],
    ['XLOOKUP(4,L1:L3,L1:L3,,-1)', 3],
    ['XLOOKUP(2,{1,2,2,3},{1,2,3,4},,0,2)', 2],
    ['XLOOKUP(2,{3,2,2,1},{1,2,3,4},,0,-2)', 3],
    ['XLOOKUP(1,A1:B2,A1:B2)', '#VALUE!'],
    ['XLOOKUP(1,A1:A3,B1:B2)', '#VALUE!'],
    ['XLOOKUP(1,A1:A3,B1:B3,,2,2)', '#VALUE!'],
    ['XLOOKUP(1,A1:A3,B1:B3,,5)', '#VALUE!'],
    ['XLOOKUP(Z9,A1:A9,E1:E9)', ''],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
