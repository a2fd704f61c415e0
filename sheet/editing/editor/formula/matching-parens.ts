import type { FormulaTokenList } from '../../../syntax/token-list.ts'
import { PairToken } from '../../../syntax/tokens.ts'

/** Which tokens the bracket before the caret and its partner are. Empty where there is no pair. */
export function findMatchingParens(tokens: FormulaTokenList, caret: number): readonly number[] {
  const token = tokens.getTokenByPos(caret)?.token
  const partner = token instanceof PairToken && token.isParenthesis() ? token.getPair() : null
  return token && partner ? [tokens.indexOf(token), tokens.indexOf(partner)] : []
}
