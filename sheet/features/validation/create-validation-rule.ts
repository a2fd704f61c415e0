import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { ListValidationRule, TextConditionRule, ValueValidationRule } from './constant-rules.ts'
import { FormulaValidationRule } from './formula-rule.ts'
import { isFormulaRule } from './needs-formulas.ts'
import { RangeListValidationRule } from './range-list-rule.ts'
import { type ValidationJson, validationType } from './validation-json.ts'
import type { ValidationListener, ValidationRule } from './validation-rule.ts'

/**
 * Undefined for a rule with a formula where neither ranges nor `refCell` tell for which cell the formula is written.
 */
export function createValidationRule(
  json: ValidationJson,
  ranges: readonly SheetRange[],
  sheet: Sheet,
  onChange: ValidationListener = () => {},
): ValidationRule | undefined {
  const Rule = chooseRule(json)
  const needsCell = Rule === FormulaValidationRule || Rule === RangeListValidationRule
  if (needsCell && ranges.length === 0 && !json.refCell) return undefined
  // Two operands without an operator are the ends of "between". A single one is the whole test.
  const isBetween = Rule === FormulaValidationRule && !json.operator && hasBounds(json)
  return new Rule(sheet, isBetween ? { ...json, operator: 'between' } : json, ranges, onChange)
}

function hasBounds({ f1, f2 }: ValidationJson): boolean {
  return [f1, f2].every(bound => !isEmptyValue(bound))
}

function chooseRule(json: ValidationJson) {
  if (json.type === validationType.LIST) {
    return json.operator === 'listRange' ? RangeListValidationRule : ListValidationRule
  }
  if (isFormulaRule(json)) return FormulaValidationRule
  return json.type === validationType.TEXT ? TextConditionRule : ValueValidationRule
}
