import type { FormulaToken } from './tokens.ts'

/** A top-level token and where its text begins. */
export interface TokenPlace {
  readonly token: FormulaToken
  readonly pos: number
}

/** What a formula and a group within it have in common. */
// biome-ignore lint/suspicious/noExplicitAny: the compiler takes no other constructor for a mixin's base
export function TokenListMixin<Base extends new (...args: any[]) => object>(base: Base) {
  return class TokenList extends base {
    tokens: FormulaToken[] = []

    getTokens(): FormulaToken[] {
      return this.tokens
    }

    get(index: number): FormulaToken | undefined {
      return this.tokens[index]
    }

    size(): number {
      return this.tokens.length
    }

    indexOf(token: FormulaToken): number {
      return this.tokens.indexOf(token)
    }

    /** All tokens in a new list, those of the other lists behind. */
    concat(...lists: FormulaToken[][]): FormulaToken[] {
      return this.tokens.concat(...lists)
    }

    getText(): string {
      return this.tokens.map(token => token.getText()).join('')
    }

    isValid(): boolean {
      return this.tokens.every(token => token.isValid())
    }

    /** With the parts of the groups in place of these. */
    flatten(): FormulaToken[] {
      return this.tokens.flatMap(token => (hasTokens(token) ? token.flatten() : [token]))
    }

    /** The token before a caret: its text ends there or reaches beyond. */
    getTokenByPos(pos: number): TokenPlace | null {
      let start = 0
      for (const token of this.tokens) {
        const end = start + token.getText().length
        if (start < pos && pos <= end) return { token, pos: start }
        start = end
      }
      return null
    }

    /** Where the token's text begins, also when it stands in a group; -1 when it isn't here. */
    getPosByToken(sought: FormulaToken): number {
      let start = 0
      for (const token of this.tokens) {
        if (token === sought) return start
        const inside = hasTokens(token) ? token.getPosByToken(sought) : -1
        if (inside !== -1) return start + inside
        start += token.getText().length
      }
      return -1
    }
  }
}

interface TokenListMembers {
  flatten(): FormulaToken[]
  getPosByToken(token: FormulaToken): number
}

function hasTokens(token: FormulaToken): token is FormulaToken & TokenListMembers {
  return token.isGroup()
}
