import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { extractString, isQuotedString, isUnquotedText } from '../../syntax/string-literal.ts'

/**
 * What a rule compares with: a constant, a text as a formula writes it ("abc" with its quotes), or a
 * formula without "=". Empty where there is none.
 */
export type RuleOperand = number | boolean | string | null | undefined

export function isFormulaOperand(operand: unknown): operand is string {
  return isUnquotedText(operand)
}

/** A constant without the quotes of a text. */
export function readConstant(operand: unknown): unknown {
  return typeof operand === 'string' && isQuotedString(operand) ? extractString(operand) : operand
}

/** What somebody would type for the operand. With `date` set, numbers are days. */
export function formulaOperandToInputText(
  locale: LocaleHelper,
  operand: unknown,
  { date = false } = {},
): string {
  if (typeof operand === 'number') {
    const format = date ? locale.getData().short_date : undefined
    return String(format ? locale.getSSF().render(format, operand) : operand)
  }
  if (typeof operand === 'boolean') return operand ? 'TRUE' : 'FALSE'
  if (typeof operand !== 'string' || operand === '') return ''
  return isQuotedString(operand) ? extractString(operand) : `=${operand}`
}
