import {
  type ComparisonOperator,
  isComparisonOperator,
} from '../../features/rules/compare-by-operator.ts'
import { isTextOperator, type TextOperator } from '../../features/rules/rule-templates.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'

/** A number, a text in quotes, or a formula, with or without "=" */
type Operand = string | number | boolean

type Condition =
  /** The items with commas between them */
  | { readonly type: 'list'; readonly list: string }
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
  | { readonly type: 'text'; readonly operator: TextOperator; readonly text?: string }
  | { readonly type: 'custom'; readonly f1: string }

/** What cells may hold, as an app asks for it. Formulas are written for the top left cell. */
export type ValidationSettings = Condition & {
  readonly message?: string
  readonly showHelp?: boolean
  /** What breaks the rule can't be entered. */
  readonly reject?: boolean
  readonly hidesArrow?: boolean
}

/** The rule as commands have it. Fails for one that no value, or any, would pass because it isn't understood. */
export function readValidationSettings(settings: ValidationSettings): FeatureJson {
  const { type, operator, f1, f2, list }: FeatureJson = settings
  if (!isUnderstood(settings)) {
    const condition = JSON.stringify({ type, operator, f1, f2, list })
    throw new Error(`Nobody knows what this validation asks of a cell: ${condition}`)
  }
  return {
    ...settings,
    ...(f1 !== undefined && { f1: withoutSign(f1) }),
    ...(f2 !== undefined && { f2: withoutSign(f2) }),
  }
}

function isUnderstood({ type, operator, f1, f2, list }: FeatureJson): boolean {
  if (type === 'custom') return f1 !== undefined
  if (type === 'text') return isTextOperator(operator)
  if (type === 'list') return operator === 'listRange' ? f1 !== undefined : list !== undefined
  const needsBoth = operator === undefined || operator === 'between' || operator === 'notBetween'
  if (f1 === undefined || (needsBoth && f2 === undefined)) return false
  return operator === undefined || isComparisonOperator(operator)
}

function withoutSign(operand: unknown): unknown {
  return typeof operand === 'string' && operand.startsWith('=') ? operand.slice(1) : operand
}
