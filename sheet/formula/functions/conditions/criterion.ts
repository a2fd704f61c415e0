import { serialize } from '#common/number-format/serial-date.ts'
import { type ErrorValue, errorsByText, isError } from '../../../syntax/error-values.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { toText } from '../../evaluate/to-text.ts'
import type { IndexKey } from '../value-index.ts'
import { createWildcard, hasWildcard } from './wildcard.ts'

/** What a cell must hold to be counted or added up, such as 5, ">5" or "a*". */
export interface Criterion {
  test(value: unknown): boolean
  /** If there is a key, exactly the cells with this `getConditionKey` pass, so that an index finds them. */
  readonly key?: IndexKey
  /** Cells must be above or below a number. */
  readonly isOrder?: true
}

export type CreateCriterion = (condition: unknown, context: EvalContext) => Criterion

type Operator = '' | '=' | '<>' | '<' | '>' | '<=' | '>='
type Order = '<' | '>' | '<=' | '>='

/** Null stands for an empty cell that was named as the condition. */
export function createCriterion(condition: unknown, context: EvalContext): Criterion {
  if (typeof condition === 'number') return equalTo(toText(condition))
  if (condition === '') return equalTo('')
  if (condition === null || condition === undefined) return { test: () => false }
  if (typeof condition !== 'string') return { test: value => value === condition }

  const operator = (/^(?:<>|[<>]?=|[<>])/.exec(condition)?.[0] ?? '') as Operator
  const operand = condition.slice(operator.length)
  if (operand === '' && operator !== '') return compareWithNothing(operator)

  const error = errorsByText.get(operand.toUpperCase())
  if (error) return compareWithError(operator, error)
  const number = parseNumber(operand)
  if (typeof number === 'number') return compareWithNumber(operator, number)
  const moment = context.readDate(operand)
  if (moment) return compareWithDate(operator, serialize(moment.v), operand.toLowerCase())
  return compareWithText(operator, operand, context)
}

/** Numbers count by their first 15 digits, also where a text spells them. */
export function getConditionKey(value: unknown): IndexKey | undefined {
  if (isError(value)) return undefined
  if (typeof value !== 'string') return toText(value).toLowerCase()
  const number = parseNumber(value)
  return typeof number === 'number' ? toText(number) : value.toLowerCase()
}

function equalTo(key: string): Criterion {
  return { key, test: value => getConditionKey(value) === key }
}

/** After "<" or ">", nothing means 0. */
function compareWithNothing(operator: Operator): Criterion {
  if (operator === '=') return { test: value => value === null }
  if (operator === '<>') return { test: value => value !== null }
  return compareWithNumber(operator, 0)
}

/** A text that spells the number passes "=5" and "<>5" alike. */
function compareWithNumber(operator: Operator, number: number): Criterion {
  const key = toText(number)
  if (operator === '' || operator === '=') return equalTo(key)
  if (operator === '<>') {
    return { test: value => typeof value !== 'number' || toText(value) !== key }
  }
  const holds = orders[operator]
  return {
    isOrder: true,
    test(value) {
      const own = parseNumber(value)
      return typeof own === 'number' && holds(own, number)
    },
  }
}

function compareWithError(operator: Operator, error: ErrorValue): Criterion {
  if (operator === '' || operator === '=') return { test: value => value === error }
  return { test: operator === '<>' ? value => value !== error : () => false }
}

/** Codes such as "10-12" read as dates too, and must still match the same text. */
function compareWithDate(operator: Operator, serial: number, text: string): Criterion {
  const criterion = compareWithNumber(operator, serial)
  const { test } = criterion
  const isText = (value: unknown) => typeof value === 'string' && value.toLowerCase() === text
  if (operator === '' || operator === '=') return { test: value => test(value) || isText(value) }
  return operator === '<>' ? { test: value => test(value) && !isText(value) } : criterion
}

function compareWithText(operator: Operator, text: string, context: EvalContext): Criterion {
  if (operator === '' || operator === '=' || operator === '<>') {
    const isWanted = operator !== '<>'
    if (hasWildcard(text, context)) {
      const matches = createWildcard(text, context)
      return { test: value => (typeof value === 'string' && matches(value)) === isWanted }
    }
    const { key, test } = equalTo(text.toLowerCase())
    return isWanted ? { key, test } : { test: value => !test(value) }
  }
  const holds = orders[operator]
  const operand = text.toLowerCase()
  return { test: value => typeof value === 'string' && holds(value.toLowerCase(), operand) }
}

const orders: Readonly<Record<Order, <Value>(a: Value, b: Value) => boolean>> = {
  '<': (a, b) => a < b,
  '>': (a, b) => a > b,
  '<=': (a, b) => a <= b,
  '>=': (a, b) => a >= b,
}
