import { getTokenKinds, type Notation, type TokenSymbol } from './token-kinds.ts'

/** Cuts a formula, which stands without its "=", into tokens, one at a time and from left to right. */
export class FormulaLexer {
  readonly #notation: Notation
  #text = ''
  #start = 0
  #end = 0

  constructor(notation: Notation = 'A1') {
    this.#notation = notation
  }

  setInput(text: string): this {
    this.#text = text
    this.#start = 0
    this.#end = 0
    return this
  }

  /** The text of the current token. */
  get yytext(): string {
    return this.#text.slice(this.#start, this.#end)
  }

  /** Where the current token ends. */
  get position(): number {
    return this.#end
  }

  get done(): boolean {
    return this.#end === this.#text.length
  }

  /**
   * Goes on to the next token. White space is one, too, with false as its symbol. Text that no kind of token matches gives one
   * last token "error" with all the rest.
   */
  next(): TokenSymbol {
    const text = this.#text
    const at = this.#end
    this.#start = at
    if (at === text.length) return 'EOF'

    for (const kind of getTokenKinds(this.#notation, text.charCodeAt(at))) {
      const end = matchAt(kind.pattern, text, at)
      if (end === -1) continue
      const longer = kind.longer && matchAt(kind.longer.pattern, text, at)
      if (longer && longer > end) {
        this.#end = longer
        return kind.longer!.symbol
      }
      this.#end = end
      return kind.symbol
    }

    this.#end = text.length
    return 'error'
  }

  /** As `next`, past white space. */
  lex(): Exclude<TokenSymbol, false> {
    let symbol = this.next()
    while (symbol === false) symbol = this.next()
    return symbol
  }

  /** Makes the next characters a token by hand, for texts that differ from the formula language. */
  take(length: number): void {
    this.#start = this.#end
    this.#end += length
  }

  /** Makes all the rest one unreadable token. */
  takeRest(): 'error' {
    this.take(this.#text.length - this.#end)
    return 'error'
  }
}

/** Where the match ends, or -1. */
function matchAt(pattern: RegExp, text: string, at: number): number {
  pattern.lastIndex = at
  return pattern.test(text) ? pattern.lastIndex : -1
}
