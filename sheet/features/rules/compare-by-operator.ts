import { Comparator } from '../../formula/evaluate/comparator.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { isError } from '../../syntax/error-values.ts'
import { readConstant } from './rule-operand.ts'

export interface Comparison {
  readonly operator?: string | undefined
  /** The operands are constants, whatever their names say. Only in a `RuleCondition` the first may be a formula. */
  readonly formula1?: unknown
  readonly formula2?: unknown
  /** A value of another kind than the operands equals none of them and is neither more nor less. */
  readonly strictType?: boolean
}

export type ComparisonOperator =
  | 'greaterThan'
  | 'greaterThanOrEqual'
  | 'lessThan'
  | 'lessThanOrEqual'
  | 'equal'
  | 'notEqual'
  | 'between'
  | 'notBetween'

type Test = (value: unknown, a: unknown, b: unknown) => boolean

const { greaterThan, greaterThanOrEqual, lessThan, lessThanOrEqual, equal } = Comparator

const tests: ReadonlyMap<string, Test> = new Map<ComparisonOperator, Test>([
  ['greaterThan', greaterThan],
  ['greaterThanOrEqual', greaterThanOrEqual],
  ['lessThan', lessThan],
  ['lessThanOrEqual', lessThanOrEqual],
  ['equal', equal],
  ['notEqual', (value, a) => !equal(value, a)],
  ['between', (value, a, b) => greaterThanOrEqual(value, a) && lessThanOrEqual(value, b)],
  ['notBetween', (value, a, b) => lessThan(value, a) || greaterThan(value, b)],
])

export function isComparisonOperator(operator: unknown): operator is ComparisonOperator {
  return typeof operator === 'string' && tests.has(operator)
}

/** Compares as formulas do. The operands of "between" must be in order. */
export function compareByOperator(value: unknown, comparison: Comparison): boolean {
  const { operator = '', formula1, formula2, strictType } = comparison
  if (strictType) {
    const kind = kindOf(value)
    if (kind !== kindOf(formula1) || (!isEmptyValue(formula2) && kind !== kindOf(formula2))) {
      return operator === 'notEqual'
    }
  }
  return tests.get(operator)?.(value, formula1, formula2) ?? false
}

/** As `compareByOperator`, but false for an error, which compares with nothing. */
export function compareWithCell(value: unknown, comparison: Comparison): boolean {
  return !isError(value) && compareByOperator(value, comparison)
}

/** What a rule with constants asks. Its bounds may have been entered in either order. */
export function readComparison(operator: string | undefined, f1: unknown, f2: unknown): Comparison {
  const [formula1, formula2] = [readConstant(f1), readConstant(f2)]
  // Files keep a second operand also where the operator has no use for it.
  const hasBounds = operator === 'between' || operator === 'notBetween'
  const isReversed =
    hasBounds && typeof formula1 === 'number' && typeof formula2 === 'number' && formula1 > formula2
  return isReversed
    ? { operator, formula1: formula2, formula2: formula1 }
    : { operator, formula1, formula2 }
}

function kindOf(value: unknown): string {
  const kind = typeof value
  return kind === 'number' || kind === 'string' || kind === 'boolean' ? kind : 'other'
}
