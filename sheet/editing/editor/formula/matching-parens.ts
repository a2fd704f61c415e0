import type { FormulaTokenList } from '../../../syntax/token-list.ts'
import { PairToken } from '../../../syntax/tokens.ts'

const matchClass = 'orli-o-sh-formula-match-paren'

/** Marks the bracket before the caret and its partner. Each token has an element in the input. */
export function markMatchingParens(
  input: HTMLElement,
  tokens: FormulaTokenList,
  caret: number,
): void {
  const matching = findMatchingParens(tokens, caret)
  for (const [index, span] of [...input.querySelectorAll('[data-run]')].entries()) {
    span.classList.toggle(matchClass, matching.includes(index))
  }
}

/** Which tokens the bracket before the caret and its partner are. Empty where there is no pair. */
function findMatchingParens(tokens: FormulaTokenList, caret: number): readonly number[] {
  const token = tokens.getTokenByPos(caret)?.token
  const partner = token instanceof PairToken && token.isParenthesis() ? token.getPair() : null
  return token && partner ? [tokens.indexOf(token), tokens.indexOf(partner)] : []
}
