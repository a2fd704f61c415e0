/*
 * Checks how the lexer splits formulas, in both notations, by comparing its tokens written out as
 * one line. Two further tests guard its speed on a very long text and the agreement between two
 * lists of error texts.
 */
import { expect, it } from 'vitest'
import { errorsByText } from './error-values.ts'
import { FormulaLexer } from './lexer.ts'
import { namedErrors } from './named-errors.ts'
import type { Notation } from './token-kinds.ts'

function cut(text: string, notation?: Notation): string {
  const lexer = new FormulaLexer(notation).setInput(text)
  const tokens: string[] = []
  while (!lexer.done) {
    const symbol = lexer.next()
    const piece = lexer.yytext
    // A sign that is its own symbol appears once. White space has the symbol false, so a single
    // blank gives "space" and two blanks, and the separator adds a third.
    tokens.push(symbol === piece ? piece : `${symbol || 'space'} ${piece}`)
  }
  return tokens.join(' | ')
}

it.each([
  ['sum(A1:$B$2)', 'FUNCTION sum | ( | CELL A1 | : | CELL $B$2 | )'],
  ["'It''s'!A1", "SHEETNAME 'It''s'! | CELL A1"],
  ['2021!A:$C', 'SHEETNAME 2021! | COLRANGECELL A:$C'],
  ['$1:3', 'ROWRANGECELL $1:3'],
  ['A1B', 'VARIABLE A1B'],
  ['A1.5', 'VARIABLE A1.5'],
  ['AAAA1', 'VARIABLE AAAA1'],
  ['A12345678', 'VARIABLE A12345678'],
  ['TRUEX', 'VARIABLE TRUEX'],
  ['true', 'LOGIC true'],
  ['A1(', 'FUNCTION A1 | ('],
  ['SUM (', 'VARIABLE SUM | space   | ('],
  ['Größe😀<>.5', 'VARIABLE Größe😀 | <> | NUMBER .5'],
  ['1E+05%', 'NUMBER 1E+05 | %'],
  ['"a""b"&#n/a', 'STRING "a""b" | & | ERROR #n/a'],
  ['1+#ERROR!', 'NUMBER 1 | + | error #ERROR!'],
  ['1.', 'NUMBER 1 | error .'],
])('cuts %s', (text, tokens) => {
  expect(cut(text)).toBe(tokens)
})

it.each([
  ['R[-1]C2:R3C[0]', 'CELL R[-1]C2 | : | CELL R3C[0]'],
  ['R1:R3+c:C', 'ROWRANGECELL R1:R3 | + | COLRANGECELL c:C'],
  ['ROUND(RCOUNT', 'FUNCTION ROUND | ( | VARIABLE RCOUNT'],
])('cuts %s in R1C1 form', (text, tokens) => {
  expect(cut(text, 'R1C1')).toBe(tokens)
})

it('reads a long text of many cells in one go', () => {
  // Looking through all the rest at each cell would take minutes, and so fail.
  const lexer = new FormulaLexer('R1C1').setInput('R[-1]C'.repeat(400_000))
  // Counting tokens, not keeping them, is enough: a text that stopped matching would end in one
  // error token and leave the count short.
  let cells = 0
  while (!lexer.done) if (lexer.next() === 'CELL') cells += 1
  expect(cells).toBe(400_000)
})

it('only reads errors that formulas can have', () => {
  // Comparing with an empty list makes a failure show which texts are missing.
  expect(namedErrors.filter(text => !errorsByText.has(text))).toEqual([])
})
