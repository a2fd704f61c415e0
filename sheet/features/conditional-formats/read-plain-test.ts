import { toText } from '../../formula/evaluate/to-text.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { coordToLabel, type LabelBound } from '../../syntax/coord-labels.ts'
import { isErrorLike } from '../../syntax/error-like.ts'
import { isError } from '../../syntax/error-values.ts'
import { quoteFormulaString } from '../../syntax/string-literal.ts'
import { compareWithCell, readComparison } from '../rules/compare-by-operator.ts'
import { isFormulaOperand } from '../rules/rule-operand.ts'
import { buildTextRuleFormula } from '../rules/rule-templates.ts'
import { readTextTest } from '../rules/text-rules.ts'
import type { CfJson } from './cf-json.ts'

/** What a rule says of a value */
export type Test = (value: unknown) => boolean

/**
 * The test of a rule that needs no formula engine: it compares with constants, or looks for a text, an error or an empty
 * cell. Undefined for all others. `first` is the first range of the rule, and `reach` how many letters of a text it may
 * look through.
 */
export function readPlainTest(
  json: CfJson,
  reach: number,
  first: LabelBound | undefined,
): Test | undefined {
  return readComparingTest(json) ?? readLookingTest(json, reach, first) ?? readKindTest(json, first)
}

function readComparingTest({ op, f1, f2 }: CfJson): Test | undefined {
  if (isFormulaOperand(f1) || isFormulaOperand(f2)) return undefined
  const comparison = readComparison(op, f1, f2)
  return value => compareWithCell(value, comparison)
}

/** Such a rule also has a formula, which counts where it says something else than the rule's kind does. */
function readLookingTest(
  { type = '', f1, text }: CfJson,
  reach: number,
  first?: LabelBound,
): Test | undefined {
  const test = typeof text === 'string' ? readTextTest(type, text, reach) : undefined
  if (!test || !first) return undefined
  const usual = buildTextRuleFormula(type, testedCell(first), quoteFormulaString(String(text)))
  return withoutBrackets(String(f1)) === withoutBrackets(usual) ? test : undefined
}

const isBlank: Test = value => toText(getFirstValue(value)).trim() === ''
const hasError: Test = value => isError(getFirstValue(value))
/** As ISERROR does, takes texts that spell an error for one. */
const looksWrong: Test = value => isErrorLike(getFirstValue(value))

/** "@" is the tested cell. */
const kindTests: ReadonlyMap<string, Test> = new Map([
  ['LEN(TRIM(@))=0', value => !hasError(value) && isBlank(value)],
  ['LEN(TRIM(@))>0', value => !hasError(value) && !isBlank(value)],
  ['ISERROR(@)', looksWrong],
  ['NOT(ISERROR(@))', value => !looksWrong(value)],
])

/**
 * Undefined where the formula tests another cell than the rule's first one. In a "cellIs" rule `f1` isn't a test,
 * but the value that cells are compared with.
 */
function readKindTest({ type, f1 }: CfJson, first?: LabelBound): Test | undefined {
  if (!first || type === 'cellIs') return undefined
  return kindTests.get(String(f1).replace(`(${testedCell(first)})`, '(@)'))
}

/** The cell for which the formula is written. */
function testedCell({ top = 0, left = 0 }: LabelBound): string {
  return coordToLabel({ row: top, col: left })
}

/** Programs write them in different places. Those in texts stay. */
function withoutBrackets(formula: string): string {
  return formula.replace(/("[^"]*")|[()]/g, '$1').toUpperCase()
}
