import { extractSheetName } from './labels.ts'
import type { Bracket, Terminal, TokenSymbol } from './token-kinds.ts'

const delimiters: ReadonlySet<TokenSymbol> = new Set<Terminal>([
  'COMMA',
  '+',
  '-',
  '*',
  '/',
  '%',
  '^',
  '&',
])

/** A piece of a formula's text. The texts of all pieces make up the formula again. */
export class FormulaToken {
  constructor(
    /** False for white space, "error" for text that can't be read. */
    public symbol: TokenSymbol,
    protected value: string,
  ) {}

  setValue(value: string): void {
    this.value = value
  }

  /** Without a sheet prefix. */
  getValue(): string {
    return this.value
  }

  getText(): string {
    return this.value
  }

  isGroup(): boolean {
    return false
  }

  isValid(): boolean {
    return this.symbol !== 'error'
  }

  /** One cell, or a range of cells. */
  isCellRange(): boolean {
    return this.symbol === 'CELL'
  }

  isColRange(): boolean {
    return this.symbol === 'COLRANGECELL'
  }

  isRowRange(): boolean {
    return this.symbol === 'ROWRANGECELL'
  }

  isRange(): boolean {
    return this.isCellRange() || this.isColRange() || this.isRowRange()
  }

  isEqualSymbol(): boolean {
    return this.symbol === '='
  }

  isFunction(): boolean {
    return this.symbol === 'FUNCTION'
  }

  isVariable(): boolean {
    return this.symbol === 'VARIABLE'
  }

  isLeftParenthesis(): boolean {
    return this.symbol === '('
  }

  isRightParenthesis(): boolean {
    return this.symbol === ')'
  }

  isParenthesis(): boolean {
    return this.isLeftParenthesis() || this.isRightParenthesis()
  }

  isLeftBrace(): boolean {
    return this.symbol === '{'
  }

  isRightBrace(): boolean {
    return this.symbol === '}'
  }

  isNumber(): boolean {
    return this.symbol === 'NUMBER'
  }

  isComma(): boolean {
    return this.symbol === 'COMMA'
  }

  isDelimiter(): boolean {
    return delimiters.has(this.symbol)
  }

  /** Whether a reference may follow. */
  isLeftDelimiter(): boolean {
    return this.isLeftParenthesis() || this.isEqualSymbol() || this.isDelimiter()
  }

  /** Whether a reference may stand before it. */
  isRightDelimiter(): boolean {
    return this.isRightParenthesis() || this.symbol === 'EOF' || this.isDelimiter()
  }

  isString(): boolean {
    return this.symbol === 'STRING'
  }

  isWhitespace(): boolean {
    return this.symbol === false
  }
}

const bracketPartners: Record<Bracket, Bracket> = { '(': ')', ')': '(', '{': '}', '}': '{' }

/** A bracket or brace, which knows the one at the other end. */
export class PairToken extends FormulaToken {
  declare symbol: Bracket
  #pair: PairToken | null = null

  getPair(): PairToken | null {
    return this.#pair
  }

  bind(other: PairToken): PairToken {
    this.unbind()
    this.#pair = other
    other.#pair = this
    return other
  }

  /** Gives the bracket that was at the other end. */
  unbind(): PairToken | null {
    const pair = this.#pair
    if (pair) pair.#pair = null
    this.#pair = null
    return pair
  }

  getMatchSymbol(): Bracket {
    return bracketPartners[this.symbol]
  }

  isMatch(other: PairToken | null | undefined): boolean {
    return other?.symbol === this.getMatchSymbol()
  }
}

/** A reference or a name, with the sheet that it was written with. A prefix may also stand alone. */
export class SheetRefToken extends FormulaToken {
  constructor(
    symbol: TokenSymbol,
    value: string,
    /** As written, with quotes and "!". */
    public shName?: string,
  ) {
    super(symbol, value)
  }

  override getText(): string {
    return this.getFullSheetName() + this.value
  }

  override isValid(): boolean {
    return super.isValid() && this.value !== ''
  }

  getSheetName(): string | undefined {
    return this.shName && extractSheetName(this.shName)
  }

  getFullSheetName(): string {
    return this.shName ?? ''
  }

  /** Takes a prefix as written, such as "'My data'!", unlike what `getSheetName` gives. */
  setSheetName(prefix: string | undefined): void {
    this.shName = prefix
  }
}

export function isSheetRefToken(token: FormulaToken | undefined): token is SheetRefToken {
  return token instanceof SheetRefToken
}
