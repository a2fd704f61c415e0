import { escapeXml } from '#common/markup/escape-xml.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import { plainText } from '../../plain-text.ts'
import { type Condition, readCondition, type Shift } from './condition.ts'

/** By what a condition says of the content before it compares it. */
const kinds: readonly (readonly [test: RegExp, type: string])[] = [
  [/cell-content-is-whole-number\(\)/, 'whole'],
  [/cell-content-is-decimal-number\(\)/, 'decimal'],
  [/cell-content-is-date\(\)/, 'date'],
  [/cell-content-is-time\(\)/, 'time'],
]

/** Writes `table:content-validation` for the cells that name it; nothing for a rule that allows all. */
export function writeValidation(
  validation: XmlElement,
  ranges: string,
  shiftFrom: (base: string | undefined) => Shift,
): string[] {
  const { attributes } = validation
  const text = (attributes['table:condition'] ?? '').replace(/^[a-z]+:(?=[a-z])/, '')
  const shift = shiftFrom(attributes['table:base-cell-address'])
  // "cell-content-is-whole-number() and cell-content()>5"
  const condition = readCondition(text.replace(/^cell-content-is-[a-z-]+\(\)\s+and\s+/, ''), shift)
  const type = condition?.isOfLength ? 'textLength' : kinds.find(([test]) => test.test(text))?.[1]
  const rule = condition && writeCondition(condition, type)
  if (!rule || ranges === '') return []
  const help = childElement(validation, 'table:help-message')
  const error = childElement(validation, 'table:error-message')?.attributes
  const words = help ? plainText(help) : ''
  const title = help?.attributes['table:title'] ?? ''
  const shows = help?.attributes['table:display'] === 'true' && title + words !== ''
  const rejects = error?.['table:display'] === 'true'
  const hidesArrow = attributes['table:display-list'] === 'none'
  return [
    `<dataValidation sqref="${ranges}" ${rule.attributes}` +
      // In spite of its name, this attribute hides the arrow.
      (hidesArrow ? ' showDropDown="1"' : '') +
      (shows
        ? ` showInputMessage="1" promptTitle="${escapeXml(title)}" prompt="${escapeXml(words)}"`
        : '') +
      (rejects
        ? ` showErrorMessage="1" errorStyle="${escapeXml(error['table:message-type'] ?? 'stop')}"`
        : '') +
      `>${rule.formulas.map((formula, at) => `<formula${at + 1}>${escapeXml(formula)}</formula${at + 1}>`).join('')}</dataValidation>`,
  ]
}

interface RuleXml {
  readonly attributes: string
  readonly formulas: readonly string[]
}

/** `type` is that of the content, as far as the condition names one. */
function writeCondition(
  { name, operator, operands }: Condition,
  type = 'decimal',
): RuleXml | undefined {
  if (name === 'in-list') return { attributes: 'type="list"', formulas: [writeList(operands)] }
  if (name === 'is-true-formula') return { attributes: 'type="custom"', formulas: operands }
  const between = name === 'between' ? name : name === 'not-between' ? 'notBetween' : undefined
  const relation = name === 'compare' ? operator : between
  if (!relation) return undefined
  return { attributes: `type="${type}" operator="${relation}"`, formulas: operands }
}

/** Words stand in one text, which has no way to write a comma inside of a word: that makes two of it. A range stands alone. */
function writeList(operands: readonly string[]): string {
  const isWords = operands.every(operand => operand.startsWith('"'))
  return isWords ? `"${operands.map(operand => operand.slice(1, -1)).join()}"` : (operands[0] ?? '')
}
