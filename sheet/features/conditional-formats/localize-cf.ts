import type { LocaleConverter } from '../../model/locale/locale-converter.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { isQuotedString } from '../../syntax/string-literal.ts'
import { isFormulaOperand } from '../rules/rule-operand.ts'
import type { CfJson } from './cf-json.ts'

/**
 * The rule with its operands in the notation of the locale. Of a rule for days only a formula in `f1` changes: days
 * stay numbers, and apps know its other operands as they are stored.
 */
export function localizeCf(json: CfJson, converter: LocaleConverter): CfJson {
  const { f1, f2, text, altType } = json
  if (altType === 'date') {
    return isFormulaOperand(f1) ? { ...json, f1: converter.localizeFormula(f1) } : json
  }
  const localize = (operand: unknown): unknown => {
    if (isFormulaOperand(operand)) return converter.localizeFormula(operand)
    const isText = typeof operand === 'string' && isQuotedString(operand)
    return isText ? operand : converter.localize(operand)
  }
  return {
    ...json,
    f1: localize(f1),
    f2: localize(f2),
    text: isFormulaText(text) ? converter.localizeFormula(text) : text,
  }
}
