import type { TextRange } from '../../../shared/text-selection.ts'
import type { SelectedText } from './cycle-references.ts'
import type { FormulaRunList } from './formula-run-list.ts'

/** Puts a function with its opening bracket in place of the name that is being typed, or at the caret. */
export function completeFunction(
  formula: FormulaRunList,
  range: TextRange,
  name: string,
): SelectedText {
  const place = formula.tokens.getTokenByPos(range.start)
  const isName = place?.token.isFunction() || place?.token.isVariable()
  const start = isName ? place!.pos : range.start
  const end = isName ? start + place!.token.getText().length : range.end
  const text = formula.getPlainText()
  const rest = text.slice(end)
  const caret = start + name.length + 1
  return {
    text: `${text.slice(0, start)}${name}(${rest.startsWith('(') ? rest.slice(1) : rest}`,
    range: { start: caret, end: caret },
  }
}
