import type { FindName } from '../../model/workbook/features.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { isFormulaOperand } from '../rules/rule-operand.ts'
import { type ValidationJson, validationType } from './validation-json.ts'

/** One range and nothing else, or what is left of a lost one; rarer ways to write one count as formulas. */
const plainRange =
  /^(?:#REF!|(?:(?:'(?:[^']|'')+'|\w[\w.]*)!)?(?:\$?[A-Z]{1,3}\$?\d{1,7}(?::\$?[A-Z]{1,3}\$?\d{1,7})?|\$?[A-Z]{1,3}:\$?[A-Z]{1,3}))$/i

/** Whether a formula decides, or says where a list stands. */
export function isFormulaRule({ type, f1, f2, text }: ValidationJson): boolean {
  if (type === validationType.TEXT) return isFormulaText(text)
  return type === validationType.CUSTOM || isFormulaOperand(f1) || isFormulaOperand(f2)
}

/** Whether the rule can only be tested by computing. Even a plain text is looked for by a formula of the rule's own. */
export function needsFormulas(rule: ValidationJson, findName: FindName): boolean {
  if (rule.operator !== 'listRange') return rule.type === validationType.TEXT || isFormulaRule(rule)
  const source = String(rule.f1)
  return !plainRange.test(findName(source) ?? source)
}
