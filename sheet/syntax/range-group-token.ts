import { TokenListMixin } from './token-list-mixin.ts'
import { FormulaToken, isSheetRefToken, type SheetRefToken } from './tokens.ts'

/** A range such as "A1:B2", white space included. The sheet belongs to its first cell alone. */
export class RangeGroupToken extends TokenListMixin(FormulaToken) {
  constructor(tokens: FormulaToken[]) {
    super('CELL', '')
    this.tokens = tokens
  }

  /** Without white space. */
  override getValue(): string {
    return this.tokens
      .filter(token => !token.isWhitespace())
      .map(token => token.getValue())
      .join('')
  }

  override isGroup(): boolean {
    return true
  }

  getSheetName(): string | undefined {
    return this.#firstCell?.getSheetName()
  }

  getFullSheetName(): string {
    return this.#firstCell?.getFullSheetName() ?? ''
  }

  /** See `SheetRefToken.setSheetName` */
  setSheetName(prefix: string | undefined): void {
    this.#firstCell?.setSheetName(prefix)
  }

  get #firstCell(): SheetRefToken | undefined {
    return this.tokens.find(isSheetRefToken)
  }
}

/** A reference or a name. */
export type ReferenceToken = SheetRefToken | RangeGroupToken

export function isReferenceToken(token: FormulaToken | undefined): token is ReferenceToken {
  return isSheetRefToken(token) || token instanceof RangeGroupToken
}
