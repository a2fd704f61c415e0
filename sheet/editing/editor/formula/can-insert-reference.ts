import type { FormulaTokenList } from '../../../syntax/token-list.ts'

/** Whether a reference may stand at the caret: between operators, brackets and the formula's ends. */
export function canInsertReference(tokens: FormulaTokenList, caret: number): boolean {
  const list = tokens.getTokens()
  const place = tokens.getTokenByPos(caret)
  if (!place) return false
  let before = list.indexOf(place.token)
  let after = before + 1
  while (list[before]?.isWhitespace()) before--
  while (list[after]?.isWhitespace()) after++
  const next = list[after]
  return list[before]?.isLeftDelimiter() === true && (!next || next.isRightDelimiter())
}
