import {
  type ComparisonOperator,
  isComparisonOperator,
} from '../../features/rules/compare-by-operator.ts'
import {
  type BlankOperator,
  isBlankOperator,
  isTextOperator,
  type TextOperator,
} from '../../features/rules/rule-templates.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { withoutEqualSign } from '../../shared/input-text.ts'

/** A number, a text in quotes, or a formula, with or without "=" */
type Operand = string | number | boolean

type Condition =
  /** The items with commas between them */
  | { readonly type: 'list'; readonly list: string }
  /** As before, but no quotes keep a comma within an item. */
  | { readonly type: 'list'; readonly f1: string }
  /** The items stand in the cells that the formula names. */
  | { readonly type: 'list'; readonly operator: 'listRange'; readonly f1: string }
  | {
      readonly type: 'decimal' | 'date'
      readonly operator: ComparisonOperator
      readonly f1: Operand
      readonly f2?: Operand
    }
  /** Without an operator the value lies between both. */
  | { readonly type: 'decimal' | 'date'; readonly f1: Operand; readonly f2: Operand }
  | { readonly type: 'text'; readonly operator: BlankOperator }
  | {
      readonly type: 'text'
      /** "cellIs" is missing: its formula is the text itself, which says nothing of the cell. */
      readonly operator: Exclude<TextOperator, BlankOperator | 'cellIs'>
      readonly text: string
    }
  | { readonly type: 'custom'; readonly f1: string }

/** What cells may hold, as an app asks for it. Formulas are written for the top left cell. */
export type ValidationSettings = Condition & {
  readonly message?: string
  /** Only says something where `message` is empty: any other case shows help. */
  readonly showHelp?: boolean
  /** What breaks the rule can't be entered. */
  readonly reject?: boolean
  /** The cells of a list have no arrow that opens it. */
  readonly hidesArrow?: boolean
}

/** The rule as commands have it. Throws for one that isn't understood: it would let every value pass, or none. */
export function readValidationSettings(settings: ValidationSettings): FeatureJson {
  const { type, operator, f1, f2, list, text }: FeatureJson = settings
  const rule = {
    ...settings,
    ...(f1 !== undefined && { f1: readOperand(f1) }),
    ...(f2 !== undefined && { f2: readOperand(f2) }),
  }
  // Cells that hold the items are named by "listRange": here the formula would be an item itself.
  const isFormulaItem = type === 'list' && operator !== 'listRange' && rule.f1 !== f1
  if (isFormulaItem || !isUnderstood(rule)) {
    const condition = JSON.stringify({ type, operator, f1, f2, list, text })
    throw new Error(`Nobody knows what this validation asks of a cell: ${condition}`)
  }
  return rule
}

const readOperand = (operand: unknown) =>
  typeof operand === 'string' ? withoutEqualSign(operand) : operand

function isUnderstood({ type, operator, f1, f2, list, text }: FeatureJson): boolean {
  if (type === 'list') return !isEmptyValue(f1) || (operator !== 'listRange' && !isEmptyValue(list))
  if (type === 'text') {
    if (isBlankOperator(operator)) return true
    return isTextOperator(operator) && operator !== 'cellIs' && !isEmptyValue(text)
  }
  if (isEmptyValue(f1)) return false
  if (type === 'custom') return true
  const needsBoth = operator === undefined || operator === 'between' || operator === 'notBetween'
  if (needsBoth && isEmptyValue(f2)) return false
  return operator === undefined || isComparisonOperator(operator)
}
