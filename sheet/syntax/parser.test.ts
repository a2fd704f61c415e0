/*
 * Runs formula texts through the parser with a handler that calculates on numbers and writes the
 * rest as bracketed text, so a result shows how the operators were grouped. The handler also logs
 * calls in the shared `calls`, which the order tests read. Further tests cover the messages for
 * refused texts and very deep nesting.
 */
import { describe, expect, it } from 'vitest'
import * as errors from './error-values.ts'
import { errorsByText } from './error-values.ts'
import type { FormulaHandler, OperatorName } from './formula-handler.ts'
import { createFormulaParser } from './parser.ts'
import { toNumber } from './plain-values.ts'
import { extractString } from './string-literal.ts'

/**
 * Operators missing here, such as `&`, `=` and `<`, come out as text: `"a"&1+2` adds first and
 * then gives `(a&3)`.
 */
const operators: Partial<Record<OperatorName, (a: number, b: number) => number>> = {
  invert: a => -a,
  plus: a => a,
  '%': a => a / 100,
  '^': (a, b) => a ** b,
  '*': (a, b) => a * b,
  '/': (a, b) => a / b,
  '+': (a, b) => a + b,
  '-': (a, b) => a - b,
}

/** Calculates with numbers, and writes everything else as text with its brackets. */
const calls: string[] = []
const handler: FormulaHandler<unknown, unknown[]> = {
  enterFunction: name => calls.push(`enter ${name}`),
  leaveFunction: name => calls.push(`leave ${name}`),
  callFunction(name, args) {
    calls.push(`call ${name}`)
    return `${name}(${args.join(',')})`
  },
  callValue: (called, args) => `${called}(${args.join(',')})`,
  callOperator(name, [a, b]) {
    calls.push(name)
    const calculate = operators[name]
    if (calculate && typeof a === 'number') return calculate(a, b as number)
    return b === undefined ? `(${name} ${a})` : `(${a}${name}${b})`
  },
  createArgs(...first) {
    calls.push(`args ${first.length}`)
    return first
  },
  // The runner ignores what this returns, so the arguments have to grow in place.
  pushArgs(args, value) {
    calls.push('push')
    args.push(value)
  },
  // A call without a constant stands for an argument left out. Testing the count, not the value,
  // keeps constants such as 0 and false.
  createExpr: (...constant) => (constant.length === 0 ? '_' : constant[0]),
  createConstantArrayExpr: rows => JSON.stringify(rows),
  // An object instead of a string, because `addCellRef` has to change the left cell in place: the
  // runner leaves it on the stack and takes no result.
  createCellRefExpr: (label, prefix = '') => ({ text: prefix + label, toString: readText }),
  createColRefExpr: (label, prefix = '') => prefix + label,
  createRowRefExpr: (label, prefix = '') => prefix + label,
  addCellRef(left, right) {
    const range = left as { text: string }
    range.text = `[${left}:${right}]`
  },
  getVariableExpr: (name, prefix) => (prefix ? `${name} of ${prefix}` : name),
  getErrorFromText: text => errorsByText.get(text) ?? errors.value,
  numberify: toNumber,
  extractString,
}
function readText(this: { text: string }): string {
  return this.text
}

const parser = createFormulaParser(handler)
const show = (text: string) => {
  const value = parser.parse(text)
  return typeof value === 'object' ? String(value) : value
}

// Signs bind tighter than `^`, so `-2^2` is (-2)^2 = 4, and powers group from the left: `2^3^2` is
// 8^2 = 64.
it.each([
  ['1+2*3', 7],
  ['2^3^2', 64],
  ['-2^2', 4],
  ['2^50%', Math.SQRT2],
  ['-5%', -0.05],
  ['2^-3', 0.125],
  ['8-3-2', 3],
  ['+-(1+2)*3', -9],
  ['"a"&1+2', '(a&3)'],
  ['1<2=TRUE', '((1<2)=true)'],
  ['-A1:B2', '(invert [A1:B2])'],
  ['A1:B2:C3', '[[A1:B2]:C3]'],
  ['Sheet1!A1:B2%', '(% [Sheet1!A1:B2])'],
  ["'My Sheet'!Total&'My Sheet'!A:B", "(Total of 'My Sheet'&'My Sheet'!A:B)"],
  ['{-1,+2;"a",true}', '[[-1,2],["a",true]]'],
  ['#n/a', errorsByText.get('#N/A')!.toString()],
  ['SUM()', 'SUM()'],
  ['IF(,)', 'IF(_,_)'],
  ['IF(a,)&IF(,b)&IF(a,,b)', '((IF(a,_)&IF(_,b))&IF(a,_,b))'],
  ['f((1),-2,g(3))', 'F(1,-2,G(3))'],
])('reads %s', (text, value) => {
  expect(show(text)).toEqual(value)
})

// With a space before the bracket, `SUM` is not read as a function. Brackets of their own can't
// hold a list, hence the refusal of `f((1,2))`.
it.each([
  ['(1', "Parse error on line 1: Unexpected 'EOF'"],
  ['', "Parse error on line 1: Unexpected 'EOF'"],
  ['1,2', "Parse error on line 1: Unexpected 'COMMA'"],
  ['SUM (1)', "Parse error on line 1: Unexpected '('"],
  ['=A1', "Parse error on line 1: Unexpected '='"],
  ['{A1}', "Parse error on line 1: Unexpected 'CELL'"],
  ['{1+1}', "Parse error on line 1: Unexpected '+'"],
  ['f(1+,2)', "Parse error on line 1: Unexpected 'COMMA'"],
  ['f((1,2))', "Parse error on line 1: Unexpected 'COMMA'"],
  ['Sheet1!1', "Parse error on line 1: Unexpected 'NUMBER'"],
  ['1 +\n2 2', "Parse error on line 2: Unexpected 'NUMBER'"],
  ['1+#', 'Unrecognized text: #'],
])('refuses %j', (text, message) => {
  expect(() => parser.parse(text)).toThrow(message)
})

describe('the order of calls', () => {
  // The first argument comes with `createArgs`, later ones are pushed. Where the first is left
  // out, `A(,B(1))` starts with `args 0` and pushes both only after B is called.
  it.each([
    ['sum(1,-3)', 'enter SUM, args 1, invert, push, leave sum, call SUM'],
    ['A(,B(1))', 'enter A, args 0, enter B, args 1, leave B, call B, push, push, leave A, call A'],
  ])('of %s', (text, order) => {
    // Earlier parses logged to the same array, which is emptied in place because the handler holds
    // on to it.
    calls.length = 0
    parser.parse(text)
    expect(calls.join(', ')).toBe(order)
  })
})

it('reads as many brackets as a file may hold', () => {
  // Has to be even, or the signs would give -1. Recursion this deep could exhaust the call stack.
  const depth = 100_000
  expect(show(`${'('.repeat(depth)}1${')'.repeat(depth)}`)).toBe(1)
  expect(show(`${'-'.repeat(depth)}1`)).toBe(1)
})
