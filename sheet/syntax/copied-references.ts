import { isDefined } from '#common/is-defined.ts'
import type { Coord } from '../range/coord.ts'
import { copyCoord, type LabelCoord } from './coord-labels.ts'
import { isReferenceToken, type ReferenceToken } from './range-group-token.ts'
import { partsToRange, tokenToRange } from './range-text.ts'
import type { FormulaRef } from './references.ts'
import { getParts } from './rewrite-references.ts'
import { tokenizeFormula } from './token-list.ts'

/** What a formula refers to where it is copied to. The text is read once for all places. */
export class CopiedReferences {
  readonly #references: readonly {
    readonly parts: readonly LabelCoord[]
    readonly token: ReferenceToken
  }[]

  constructor(formula: string) {
    const tokens = tokenizeFormula(formula).getTokens().filter(isReferenceToken)
    this.#references = tokens.map(token => ({
      parts: token.isVariable() ? [] : getParts(token),
      token,
    }))
  }

  /** References that would leave the sheet are none. */
  at(offset: Coord): FormulaRef[] {
    const found: FormulaRef[] = []
    for (const { parts, token } of this.#references) {
      const copies = parts.map(part => copyCoord(part, offset)).filter(isDefined)
      if (copies.length < parts.length) continue
      const range = token.isVariable()
        ? tokenToRange(token)
        : partsToRange(copies, token.getSheetName())
      if (range) found.push(range)
    }
    return found
  }
}
