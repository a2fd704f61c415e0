import { childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'

type NumberTest = (value: number, least: number, most: number) => boolean

/** Only "between" and its opposite have two operands. The other tests get their only one as the first. */
const tests: ReadonlyMap<string, NumberTest> = new Map([
  ['equal', (value, operand) => value === operand],
  ['notEqual', (value, operand) => value !== operand],
  ['lessThan', (value, operand) => value < operand],
  ['lessThanOrEqual', (value, operand) => value <= operand],
  ['greaterThan', (value, operand) => value > operand],
  ['greaterThanOrEqual', (value, operand) => value >= operand],
  ['between', (value, least, most) => value >= least && value <= most],
  ['notBetween', (value, least, most) => value < least || value > most],
])

/** For which numbers a rule of the file holds. Undefined for one that asks for more than their value. */
export function readNumberTest(rule: XmlElement): ((value: number) => boolean) | undefined {
  const { type, operator = '' } = rule.attributes
  const test = type === 'cellIs' ? tests.get(operator) : undefined
  const texts = childrenNamed(rule, 's:formula').map(ownText)
  const [first, second] = texts.map(text => (text.trim() ? Number(text) : Number.NaN))
  if (!test || first === undefined || Number.isNaN(first)) return undefined
  const hasRange = operator === 'between' || operator === 'notBetween'
  if (!hasRange) return value => test(value, first, first)
  const other = second ?? first
  const [least, most] = [Math.min(first, other), Math.max(first, other)]
  return Number.isNaN(least) ? undefined : value => test(value, least, most)
}
