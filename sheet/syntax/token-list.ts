import { toSheetPrefix } from './labels.ts'
import { FormulaLexer } from './lexer.ts'
import { RangeGroupToken, type ReferenceToken } from './range-group-token.ts'
import type { Notation, TokenSymbol } from './token-kinds.ts'
import { TokenListMixin } from './token-list-mixin.ts'
import { FormulaToken, isSheetRefToken, PairToken, SheetRefToken } from './tokens.ts'

/** Which lines of the sheet a range that is picked with the mouse covers. */
export type PickedRangeType = 'cell' | 'row' | 'col'

/** Which text was replaced, and where the new one stands. Offsets, the end outside. */
export interface TextReplacement {
  readonly oldRange: readonly [number, number]
  readonly newRange: readonly [number, number]
}

/** What may follow a sheet's name and "!" */
const placedSymbols: ReadonlySet<TokenSymbol> = new Set<TokenSymbol>([
  'CELL',
  'ROWRANGECELL',
  'COLRANGECELL',
  'VARIABLE',
])

/** The pieces of a formula, with or without its "=", whatever its text. */
export function tokenizeFormula(text: string, notation: Notation = 'A1'): FormulaTokenList {
  const list = new FormulaTokenList()
  const lexer = new FormulaLexer(notation).setInput(text)
  while (!lexer.done) {
    const symbol = lexer.next()
    list.append(symbol, lexer.yytext)
  }
  return list
}

/** Pairs brackets, gives references their sheets and makes ranges of cells groups as it grows. */
export class FormulaTokenList extends TokenListMixin(Object) {
  /** The brackets and braces that are still open, the innermost last. */
  scopes: PairToken[] = []

  static createToken(symbol: TokenSymbol, text: string, prefix?: string): FormulaToken {
    if (placedSymbols.has(symbol)) return new SheetRefToken(symbol, text, prefix)
    switch (symbol) {
      case '(':
      case ')':
      case '{':
      case '}':
        return new PairToken(symbol, text)
      case 'SHEETNAME':
        return new SheetRefToken(symbol, '', text)
      default:
        return new FormulaToken(symbol, text)
    }
  }

  static createRangeToken(
    label: string,
    type: PickedRangeType,
    sheetName?: string | null,
  ): ReferenceToken {
    const prefix = typeof sheetName === 'string' ? toSheetPrefix(sheetName) : undefined
    if (type === 'row') return new SheetRefToken('ROWRANGECELL', label, prefix)
    if (type === 'col') return new SheetRefToken('COLRANGECELL', label, prefix)

    const [first = '', ...others] = label.split(':')
    const cell = new SheetRefToken('CELL', first, prefix)
    if (others.length === 0) return cell
    return new RangeGroupToken([
      cell,
      ...others.flatMap(part => [new FormulaToken(':', ':'), new SheetRefToken('CELL', part)]),
    ])
  }

  [Symbol.iterator](): IterableIterator<FormulaToken> {
    return this.tokens[Symbol.iterator]()
  }

  /** Adds what the lexer read, and gives the token that holds it now. */
  append(symbol: TokenSymbol, text: string): FormulaToken {
    const completed =
      (symbol === 'CELL' && this.#extendRange(text)) || this.#completePrefix(symbol, text)
    if (completed) return completed

    const token = FormulaTokenList.createToken(symbol, text)
    this.tokens.push(token)
    if (token instanceof PairToken) this.#pair(token)
    return token
  }

  /** The innermost open bracket or brace. */
  getTopScope(): PairToken | undefined {
    return this.scopes.at(-1)
  }

  /** Visits the tokens, groups as one, until the callback answers false. */
  forAllTokens(callback: (token: FormulaToken, start: number, index: number) => unknown): void {
    let start = 0
    for (const [index, token] of this.tokens.entries()) {
      if (callback(token, start, index) === false) return
      start += token.getText().length
    }
  }

  /** Puts a range behind the token before the caret. */
  insertRange(
    label: string,
    type: PickedRangeType,
    pos: number,
    withComma: boolean,
    sheetName?: string | null,
  ): TextReplacement | null {
    const place = this.getTokenByPos(pos)
    if (!place) return null
    const range = FormulaTokenList.createRangeToken(label, type, sheetName)
    const added = withComma ? [new FormulaToken('COMMA', ','), range] : [range]
    this.tokens.splice(this.indexOf(place.token) + 1, 0, ...added)
    const end = place.pos + place.token.getText().length
    const length = range.getText().length + (withComma ? 1 : 0)
    return { oldRange: [end, end], newRange: [end, end + length] }
  }

  updateRange(
    token: FormulaToken,
    label: string,
    type: PickedRangeType,
    sheetName?: string | null,
  ): TextReplacement | null {
    const index = this.indexOf(token)
    if (index === -1) return null
    const start = this.getPosByToken(token)
    const range = FormulaTokenList.createRangeToken(label, type, sheetName)
    this.tokens[index] = range
    return {
      oldRange: [start, start + token.getText().length],
      newRange: [start, start + range.getText().length],
    }
  }

  /**
   * Puts a function's name and its "(" in place of the token before the caret, or behind the "=".
   * Answers how far the caret moves to stand behind the bracket.
   */
  insertFormulaText(name: string, pos: number): number {
    const place = this.getTokenByPos(pos)
    let distance = 0
    if (place) {
      const index = this.indexOf(place.token)
      const added = [new FormulaToken('FUNCTION', name)]
      if (!this.get(index + 1)?.isLeftParenthesis()) added.push(new PairToken('(', '('))
      const follows = place.token.isEqualSymbol()
      this.tokens.splice(follows ? index + 1 : index, follows ? 0 : 1, ...added)
      distance = name.length + 1 + (follows ? 0 : place.pos - pos)
    }
    this.#pairAll()
    return distance
  }

  #pair(token: PairToken): void {
    if (token.isLeftParenthesis() || token.isLeftBrace()) {
      this.scopes.push(token)
      return
    }
    const opener = this.getTopScope()
    if (!opener || !token.isMatch(opener)) return
    this.scopes.pop()
    opener.bind(token)
  }

  #pairAll(): void {
    this.scopes = []
    for (const token of this.tokens) {
      if (!(token instanceof PairToken)) continue
      token.unbind()
      this.#pair(token)
    }
  }

  /** Takes the cell into a range when a cell and ":" stand before it. */
  #extendRange(text: string): FormulaToken | null {
    const colon = this.#findBack(this.tokens.length - 1)
    if (this.tokens[colon]?.symbol !== ':') return null
    const first = this.#findBack(colon - 1)
    const start = this.tokens[first]
    if (!start?.isCellRange()) return null

    const added = [...this.tokens.splice(first + 1), new SheetRefToken('CELL', text)]
    if (start instanceof RangeGroupToken) {
      start.tokens.push(...added)
      return start
    }
    const group = new RangeGroupToken([start, ...added])
    this.tokens[first] = group
    return group
  }

  /** The last token up to the index that isn't white space. */
  #findBack(index: number): number {
    let at = index
    while (this.tokens[at]?.isWhitespace()) at--
    return at
  }

  #completePrefix(symbol: TokenSymbol, text: string): FormulaToken | null {
    const last = this.tokens.at(-1)
    if (!isSheetRefToken(last) || last.symbol !== 'SHEETNAME') return null
    if (!placedSymbols.has(symbol)) return null
    last.symbol = symbol
    last.setValue(text)
    return last
  }
}
