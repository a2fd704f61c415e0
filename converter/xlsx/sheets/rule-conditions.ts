import { childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, type Corner, cornerOf } from '../area.ts'
import { compareCells, comparingRules } from './comparing-rules.ts'
import { firstCellOf, type Operand, type RuleOperands } from './rule-operands.ts'
import { writePeriodTest } from './time-periods.ts'

/**
 * A condition of the engine. With the type "cellIs", `f1` and `f2` are what the cell is compared with; with all others `f1`
 * is a formula that says whether the condition holds.
 */
export interface Condition {
  readonly type: string
  readonly op?: string | undefined
  readonly f1: Operand
  readonly f2?: Operand
  readonly text?: string | undefined
}

const textRules: ReadonlySet<string> = new Set([
  'containsText',
  'notContainsText',
  'beginsWith',
  'endsWith',
])

/** When a rule of the file holds, written for its cell `tested`. Undefined for one that the engine can't tell. */
export function readCondition(
  rule: XmlElement,
  areas: readonly Area[],
  operands: RuleOperands,
  tested: Corner,
): Condition | undefined {
  const corner = cornerOf(areas)
  const { type = '', operator, text } = rule.attributes
  const [f1, f2] = [...childrenNamed(rule, 's:formula'), ...childrenNamed(rule, 'xm:f')]
    .map(ownText)
    .filter(formula => formula.trim() !== '')
    .map(formula => operands.read(formula, corner, tested))
  if (type === 'cellIs') {
    return f1 === undefined
      ? undefined
      : { type, op: operator, f1, ...(f2 !== undefined && { f2 }) }
  }
  if (textRules.has(type) && f1 !== undefined) {
    const test = writePatternTest(type, text, firstCellOf(tested))
    return { type, op: type, text, f1: test ?? String(f1) }
  }
  const condition = writeCondition(rule, areas, firstCellOf(tested)) ?? f1
  // A constant is a condition, too: it always holds, or never.
  return condition === undefined ? undefined : { type: 'custom', f1: String(condition) }
}

/**
 * A text with "?" or "*", which stand for any letters. Sheets whose rules look for plain texts are shown before the
 * formula engine is there. They tell these rules by the usual formula, and would look for the signs themselves. Rules for
 * how a text begins or ends do so in office programs, too.
 */
function writePatternTest(
  type: string,
  text: string | undefined,
  cell: string,
): string | undefined {
  const isAnywhere = type === 'containsText' || type === 'notContainsText'
  if (!isAnywhere || !text || !/[*?]/.test(text)) return undefined
  const comparison = type === 'containsText' ? '>0' : '=0'
  return `COUNTIF(${cell},"*${text.replaceAll('"', '""')}*")${comparison}`
}

/** Rules whose condition isn't written out in the file. */
function writeCondition(
  { attributes }: XmlElement,
  areas: readonly Area[],
  cell: string,
): string | undefined {
  if (comparingRules.has(attributes.type ?? '')) return compareCells(attributes, areas, cell)
  switch (attributes.type) {
    case 'containsBlanks':
      return `LEN(TRIM(${cell}))=0`
    case 'notContainsBlanks':
      return `LEN(TRIM(${cell}))>0`
    case 'containsErrors':
      return `ISERROR(${cell})`
    case 'notContainsErrors':
      return `NOT(ISERROR(${cell}))`
    case 'timePeriod':
      return writePeriodTest(attributes.timePeriod, cell)
    default:
      return undefined
  }
}
