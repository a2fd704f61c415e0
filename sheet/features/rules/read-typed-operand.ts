import { getInputParser } from '../../model/locale/input-parser.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { quoteFormulaString } from '../../syntax/string-literal.ts'
import type { RuleOperand } from './rule-operand.ts'

/**
 * The operand that somebody typed, as rules store it: "=A1" → `A1`, "5" → the number 5, "abc" → `"abc"` with its
 * quotes. With `text` set numbers count as texts, too.
 */
export function inputToFormulaOperand(
  locale: LocaleHelper,
  input: unknown,
  { text = false } = {},
): RuleOperand {
  const typed = String(input ?? '')
  if (typed === '') return ''
  if (isFormulaText(typed)) return typed.slice(1)
  const value = text ? undefined : getInputParser(locale).parse(typed)?.v
  return value ?? quoteFormulaString(typed)
}
