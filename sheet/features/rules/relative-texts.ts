import type { Coord } from '../../range/coord.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { fromA1ToR1C1, fromR1C1ToA1 } from '../../syntax/r1c1.ts'
import { isFormulaOperand } from './rule-operand.ts'

/** The texts of a rule that may be formulas; `text` begins with "=" where it is one. */
export interface RuleTexts {
  readonly f1?: unknown
  readonly f2?: unknown
  readonly text?: unknown
}

export type FormulaPart = keyof RuleTexts

/** Without "=", in R1C1 form. What is no formula is missing. */
export type RelativeTexts = { readonly [Part in FormulaPart]?: string }

const parts = ['f1', 'f2', 'text'] as const satisfies readonly FormulaPart[]

/** The formulas among the texts of a rule, which are written for the cell */
export function readTexts({ f1, f2, text }: RuleTexts, { row, col }: Coord): RelativeTexts {
  const formulas = {
    f1: isFormulaOperand(f1) ? f1 : undefined,
    f2: isFormulaOperand(f2) ? f2 : undefined,
    text: isFormulaText(text) ? text.slice(1) : undefined,
  }
  return mapTexts(formulas, formula => fromA1ToR1C1(formula, row, col))
}

export function mapTexts(
  texts: { readonly [Part in FormulaPart]?: string | undefined },
  change: (text: string) => string,
): RelativeTexts {
  const changed: { [Part in FormulaPart]?: string } = {}
  for (const part of parts) {
    const text = texts[part]
    if (text !== undefined) changed[part] = change(text)
  }
  return changed
}

/** Changes formulas as they read from one cell, to be those of another from then on. */
export function rewriteTexts(
  texts: RelativeTexts,
  transform: (text: string) => string,
  before: Coord,
  after: Coord,
): RelativeTexts {
  return mapTexts(texts, text => {
    const changed = transform(fromR1C1ToA1(text, before.row, before.col))
    return fromA1ToR1C1(changed, after.row, after.col)
  })
}

/** Those texts of the first rule that aren't the same in the second. */
export function pickDifferent(texts: RelativeTexts, others: RelativeTexts): RelativeTexts {
  return Object.fromEntries(
    parts.filter(part => texts[part] !== others[part]).map(part => [part, texts[part]]),
  )
}
