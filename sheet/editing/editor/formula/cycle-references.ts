import type { TextRange } from '../../../shared/text-selection.ts'
import { changeRefMode } from '../../../syntax/absolute-references.ts'
import type { FormulaTokenList } from '../../../syntax/token-list.ts'
import { isSheetRefToken } from '../../../syntax/tokens.ts'

export interface SelectedText {
  readonly text: string
  readonly range: TextRange
}

/** Where a token stands in the old formula, and in the new one */
interface CycledToken {
  readonly from: number
  readonly to: number
  readonly newFrom: number
  readonly newTo: number
  readonly isChanged: boolean
}

/**
 * Gives the references that the selection touches their next "$" marks, and selects them. The ends of a
 * range such as A1:B2 are references of their own. Null where none is touched.
 */
export function cycleReferences(tokens: FormulaTokenList, range: TextRange): SelectedText | null {
  const cycled: CycledToken[] = []
  let [text, from] = ['', 0]
  for (const token of tokens.flatten()) {
    const old = token.getText()
    const to = from + old.length
    const isChanged = token.isRange() && from <= range.end && to >= range.start
    const prefix = isSheetRefToken(token) ? token.getFullSheetName() : ''
    const now = isChanged ? prefix + changeRefMode(token.getValue()) : old
    cycled.push({ from, to, newFrom: text.length, newTo: text.length + now.length, isChanged })
    text += now
    from = to
  }
  const changed = cycled.filter(token => token.isChanged)
  if (changed.length === 0) return null
  const start = Math.min(changed[0]!.newFrom, toNewOffset(cycled, range.start))
  const end = Math.max(changed.at(-1)!.newTo, toNewOffset(cycled, range.end))
  // Behind the last token nothing is selected: the caret stays at the end.
  const isCaretAtEnd = range.start === range.end && range.end === cycled.at(-1)!.to
  return { text, range: { start: isCaretAtEnd ? end : start, end } }
}

function toNewOffset(tokens: readonly CycledToken[], offset: number): number {
  const token = tokens.findLast(({ from, to }) => from <= offset && offset <= to)
  return token ? Math.min(token.newFrom + offset - token.from, token.newTo) : offset
}
