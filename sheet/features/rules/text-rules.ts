import { toText } from '../../formula/evaluate/to-text.ts'
import { getFirstValue } from '../../shared/first-value.ts'

const includes = (whole: string, part: string) => whole.toLowerCase().includes(part.toLowerCase())
const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()

const tests: ReadonlyMap<string, (whole: string, part: string) => boolean> = new Map([
  ['containsText', includes],
  ['notContainsText', (whole, part) => !includes(whole, part)],
  ['beginsWith', (whole, part) => isSame(whole.slice(0, part.length), part)],
  ['endsWith', (whole, part) => isSame(whole.slice(-part.length), part)],
])

/**
 * Says the same of a cell's value as the formula that `buildTextRuleFormula` gives, also before there are
 * formulas. Undefined where it takes one.
 */
export function readTextTest(
  type: string,
  text: string,
): ((value: unknown) => boolean) | undefined {
  const test = tests.get(type)
  if (!test || text === '') return undefined
  return value => test(toText(getFirstValue(value)), text)
}
