import { isEmptyValue } from '../../shared/empty-value.ts'
import { isFormulaInput } from '../../shared/input-text.ts'
import { valueToString } from '../../shared/value-text.ts'
import { FormulaLexer } from '../../syntax/lexer.ts'
import {
  type Bracket,
  rowRangePattern,
  sheetNamePattern,
  type TokenSymbol,
} from '../../syntax/token-kinds.ts'
import { FormulaTokenList, tokenizeFormula } from '../../syntax/token-list.ts'
import type { FormulaToken } from '../../syntax/tokens.ts'
import { NumberSymbols, normalSymbols } from './number-symbols.ts'
import { oncePerLocale } from './once-per-locale.ts'

/** References that begin like numbers: 2024!A1 and 1:3 */
const referenceForms = [
  [sheetNamePattern, 'SHEETNAME'],
  [rowRangePattern, 'ROWRANGECELL'],
] as const

/**
 * Turns formulas and numbers from the form in which they are stored into that of the locale, and back.
 * Where the locale writes decimals with another symbol than ".", its formulas have ";" between
 * arguments and "\" between the columns of an array. Otherwise the two forms of a formula are one.
 */
export class LocaleConverter {
  readonly symbols: NumberSymbols
  /** for formulas; numbers may still have another symbol between thousands */
  readonly #isNormal: boolean

  constructor(data: { readonly dec_sym: string; readonly group_sym: string }) {
    this.symbols = new NumberSymbols(data.dec_sym, data.group_sym)
    this.#isNormal = data.dec_sym === '.'
  }

  /** What stands between the arguments of a function that somebody types */
  get argumentSeparator(): ',' | ';' {
    return this.#isNormal ? ',' : ';'
  }

  /** The stored form of a value as the user types or sees it. */
  normalize<Value>(value: Value): string | Value {
    if (isEmptyValue(value)) return value
    const text = valueToString(value)
    if (typeof value !== 'string') return text
    if (isFormulaInput(text)) return this.normalizeFormula(text)
    return this.symbols.isNumber(text) ? this.normalizeNumeric(text) : text
  }

  /** What the user sees of a stored value. */
  localize<Value>(value: Value): string | Value {
    if (isEmptyValue(value)) return value
    if (typeof value === 'boolean') return value ? 'TRUE' : 'FALSE'
    const text = valueToString(value)
    if (typeof value === 'string' && isFormulaInput(text)) return this.localizeFormula(text)
    return normalSymbols.isNumber(text) ? this.localizeNumeric(text) : text
  }

  normalizeFormula(formula: string): string {
    if (this.#isNormal) return formula
    return this.localeTokenize(formula)
      .getTokens()
      .map(token => this.normalizeToken(token))
      .join('')
  }

  localizeFormula(formula: string): string {
    if (this.#isNormal) return formula
    const brackets: Bracket[] = []
    return tokenizeFormula(formula)
      .getTokens()
      .map(token => this.localizeToken(token, brackets))
      .join('')
  }

  normalizeNumeric(text: string): string {
    return this.symbols.translate(text, normalSymbols)
  }

  localizeNumeric(text: string): string {
    return normalSymbols.translate(text, this.symbols)
  }

  normalizeToken(token: FormulaToken): string {
    if (token.isComma()) return ','
    return token.isNumber() ? this.normalizeNumeric(token.getText()) : token.getText()
  }

  /** `brackets` are those still open, the innermost last. The token's own is added or taken away. */
  localizeToken(token: FormulaToken, brackets: Bracket[]): string {
    const scope = brackets.at(-1)
    switch (token.symbol) {
      case '(':
      case '{':
        brackets.push(token.symbol)
        break
      case ')':
        if (scope === '(') brackets.pop()
        break
      case '}':
        if (scope === '{') brackets.pop()
        break
      case 'COMMA':
        if (scope === '(') return ';'
        return scope === '{' ? '\\' : ','
      case 'SEMICOLON':
        // Between arguments it is a mistake in the stored form, as "," is in this one.
        return scope === '(' ? ',' : ';'
      case 'NUMBER':
        return this.localizeNumeric(token.getText())
    }
    return token.getText()
  }

  /** The pieces of a formula in the form of the locale. */
  localeTokenize(formula: string): FormulaTokenList {
    if (this.#isNormal) return tokenizeFormula(formula)
    const list = new FormulaTokenList()
    const lexer = new FormulaLexer().setInput(formula)
    while (!lexer.done) {
      const symbol = this.#lex(lexer, formula, list.getTopScope()?.symbol)
      list.append(symbol, lexer.yytext)
    }
    return list
  }

  #lex(lexer: FormulaLexer, formula: string, scope: TokenSymbol | undefined): TokenSymbol {
    const at = lexer.position
    const char = formula[at]
    if (char === '\\' && scope !== '{') return lexer.takeRest()
    if (char === '\\' || char === ';') {
      lexer.take(1)
      return char === '\\' || scope === '(' ? 'COMMA' : 'SEMICOLON'
    }
    const number = measure(this.symbols.unsignedNumber, formula, at)
    if (number > 0) {
      for (const [form, symbol] of referenceForms) {
        const length = measure(form, formula, at)
        if (length === 0) continue
        lexer.take(length)
        return symbol
      }
      lexer.take(number)
      return 'NUMBER'
    }
    // Here they only stand within numbers. Alone they are mistakes, and what follows them can't be read.
    return char === ',' || char === '.' ? lexer.takeRest() : lexer.next()
  }
}

export const getLocaleConverter = oncePerLocale(locale => new LocaleConverter(locale.getData()))

/** The length of what a sticky pattern matches at this place; 0 for no match. */
function measure(pattern: RegExp, text: string, at: number): number {
  pattern.lastIndex = at
  return pattern.exec(text)?.[0].length ?? 0
}
