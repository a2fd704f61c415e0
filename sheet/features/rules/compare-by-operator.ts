import { Comparator } from '../../formula/evaluate/comparator.ts'

export interface Comparison {
  readonly operator?: string | undefined
  readonly formula1?: unknown
  readonly formula2?: unknown
  /** A value of another kind than the operands equals none of them and is neither more nor less. */
  readonly strictType?: boolean
}

type Test = (value: unknown, a: unknown, b: unknown) => boolean

const { greaterThan, greaterThanOrEqual, lessThan, lessThanOrEqual, equal } = Comparator

const tests: ReadonlyMap<string, Test> = new Map<string, Test>([
  ['greaterThan', greaterThan],
  ['greaterThanOrEqual', greaterThanOrEqual],
  ['lessThan', lessThan],
  ['lessThanOrEqual', lessThanOrEqual],
  ['equal', equal],
  ['notEqual', (value, a) => !equal(value, a)],
  ['between', (value, a, b) => greaterThanOrEqual(value, a) && lessThanOrEqual(value, b)],
  ['notBetween', (value, a, b) => lessThan(value, a) || greaterThan(value, b)],
])

/** Compares as formulas do. The operands of "between" must be in order. */
export function compareByOperator(value: unknown, comparison: Comparison): boolean {
  const { operator = '', formula1, formula2, strictType } = comparison
  if (strictType) {
    const kind = kindOf(value)
    if (kind !== kindOf(formula1) || (formula2 && kind !== kindOf(formula2))) {
      return operator === 'notEqual'
    }
  }
  return tests.get(operator)?.(value, formula1, formula2) ?? false
}

/** The two in order where both are numbers. */
export function orderBounds(a: unknown, b: unknown): [low: unknown, high: unknown] {
  return typeof a === 'number' && typeof b === 'number' && a > b ? [b, a] : [a, b]
}

function kindOf(value: unknown): string {
  const kind = typeof value
  return kind === 'number' || kind === 'string' || kind === 'boolean' ? kind : 'other'
}
