import { extractSheetName, toSheetPrefix } from '#sheet/syntax/labels.ts'
import { FormulaLexer } from '#sheet/syntax/lexer.ts'
import type { FormulaContext } from './formula-context.ts'
import type { Token } from './token-frames.ts'

/** The engine can't compute the formula: its stored result is shown instead. */
export class UncomputableFormula extends Error {}

/** Throws for a text that is no formula. */
export function cutIntoTokens(text: string): Token[] {
  const lexer = new FormulaLexer().setInput(text)
  const tokens: Token[] = []
  for (let symbol = lexer.next(); symbol !== 'EOF'; symbol = lexer.next()) {
    if (symbol === 'error') throw new UncomputableFormula()
    const { yytext, position } = lexer
    // "Jan:Mar!" begins as whole columns do, "2023:2024!" as rows.
    const isSheets = /^(?:COL|ROW)RANGE/.test(String(symbol)) && text[position] === '!'
    if (isSheets) lexer.take(1)
    tokens.push(isSheets ? { symbol: 'SHEETNAME', text: `${yytext}!` } : { symbol, text: yytext })
  }
  return tokens
}

/** Names each sheet as its tab does. */
export function spellSheets(
  tokens: readonly Token[],
  { findSheetName }: FormulaContext,
): readonly Token[] {
  return tokens.map(token => {
    if (token.symbol !== 'SHEETNAME') return token
    const name = extractSheetName(token.text)
    const title = findSheetName(name) ?? name
    return title === name ? token : { ...token, text: toSheetPrefix(title) }
  })
}

/** The formula as it reads on another sheet. `prefix` is its own sheet's, such as "'My sheet'!". */
export function nameSheet(formula: string, prefix: string): string {
  const tokens = cutIntoTokens(formula)
  return tokens
    .map(({ symbol, text }, at) => {
      const before = tokens[at - 1]?.symbol
      const isCell = symbol === 'CELL' || symbol === 'COLRANGECELL' || symbol === 'ROWRANGECELL'
      return isCell && before !== 'SHEETNAME' && before !== ':' ? prefix + text : text
    })
    .join('')
}
