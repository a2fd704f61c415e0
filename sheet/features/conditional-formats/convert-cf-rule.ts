import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import { RangeAddress, rangesToLabels } from '../../syntax/range-address.ts'
import { splitRangeList } from '../../syntax/range-text.ts'
import { inputToFormulaOperand } from '../rules/read-typed-operand.ts'
import { buildTextRuleFormula } from '../rules/rule-templates.ts'
import { type CfJson, textTypes } from './cf-json.ts'
import { getCfRefCell } from './cf-rule.ts'

/** A rule as somebody entered it: operands as typed, and the ranges in one text. */
export interface EnteredCf {
  readonly id: string
  readonly type: string
  readonly operator?: string | undefined
  readonly f1?: unknown
  readonly f2?: unknown
  readonly text?: string | undefined
  readonly ranges: string
  readonly style?: ConditionalStyle | undefined
  readonly altType?: string | undefined
}

/** The rule as commands carry it. Ranges that the sheet doesn't have are left out. */
export function convertCfRule(entered: EnteredCf, workbook: Workbook, sheetId: string): CfJson {
  const { id: cfId, style, text, altType } = entered
  const { type, op } = chooseType(entered)
  const ranges = splitRangeList(entered.ranges)
    .map(label => RangeAddress.textToRangeByWorkbook(label, workbook, sheetId))
    .filter(range => range !== null)
  const rest = { cfId, type, op, ranges: rangesToLabels(ranges), style, text, altType }
  const locale = workbook.getLocale()
  if (!isEmptyValue(entered.f1)) {
    const [f1, f2] = [entered.f1, entered.f2].map(input => inputToFormulaOperand(locale, input))
    return { ...rest, f1, f2 }
  }
  // Rules for texts come without operands: their formula is made of the text that they look for.
  const tested = coordToLabel(ranges.length > 0 ? getCfRefCell(ranges) : { row: 0, col: 0 })
  const operand = inputToFormulaOperand(locale, text, { text: true })
  return { ...rest, f1: buildTextRuleFormula(type, tested, operand), f2: entered.f2 }
}

/** Comparisons with a part of a text are rules of their own kind. */
function chooseType({ type, operator: op }: EnteredCf): { type: string; op: string | undefined } {
  if (type !== 'cellIs') return { type, op }
  const test = op === 'notContains' ? 'notContainsText' : op
  return { type: test && textTypes.has(test) ? test : type, op: test }
}
