import type { FormulaTokenList } from '../../../syntax/token-list.ts'

export interface OpenFunction {
  readonly name: string
  /** Which argument holds the caret, from 0 */
  readonly argument: number
}

/** The innermost function between whose brackets the caret stands */
export function findOpenFunction(tokens: FormulaTokenList, caret: number): OpenFunction | null {
  /** One for each bracket that is open; null for one that only groups */
  const open: (OpenFunction | null)[] = []
  let start = 0
  /** The last token, if it names a function: a bracket that follows opens the arguments of that. */
  let name = ''
  for (const token of tokens) {
    if (start >= caret) break
    const top = open.at(-1)
    if (token.isLeftParenthesis()) open.push(name ? { name, argument: 0 } : null)
    else if (token.isRightParenthesis()) open.pop()
    else if (token.isComma() && top) open[open.length - 1] = { ...top, argument: top.argument + 1 }
    if (!token.isWhitespace()) name = token.isFunction() ? token.getText() : ''
    start += token.getText().length
  }
  return open.findLast(one => one !== null) ?? null
}
