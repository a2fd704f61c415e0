import { toText } from '../../formula/evaluate/to-text.ts'
import { getFirstValue } from '../../shared/first-value.ts'

/** The text that was searched last: many rules look through the same one after the other, and it may be long. */
let latest = { text: '', inSmallLetters: '' }

function includes(whole: string, part: string, reach: number): boolean {
  const text = whole.slice(0, reach)
  if (latest.text !== text) latest = { text, inSmallLetters: text.toLowerCase() }
  return latest.inSmallLetters.includes(part.toLowerCase())
}

const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()

type TextTest = (whole: string, part: string, reach: number) => boolean

const tests: ReadonlyMap<string, TextTest> = new Map<string, TextTest>([
  ['containsText', includes],
  ['notContainsText', (...given) => !includes(...given)],
  ['beginsWith', (whole, part) => isSame(whole.slice(0, part.length), part)],
  ['endsWith', (whole, part) => isSame(whole.slice(-part.length), part)],
])

/**
 * A test with the same outcome as the formula that `buildTextRuleFormula` gives, but without the formula engine.
 * Undefined for types that need the formula. "containsText" and "notContainsText" look only at the first
 * `reach` letters.
 */
export function readTextTest(
  type: string,
  text: string,
  reach = Number.POSITIVE_INFINITY,
): ((value: unknown) => boolean) | undefined {
  const test = tests.get(type)
  if (!test || text === '') return undefined
  return value => test(toText(getFirstValue(value)), text, reach)
}
