import type { Sheet } from '../../model/cells/sheet.ts'
import type { FilterCondition } from '../../model/plugin/filter-records.ts'
import { quoteFormulaString } from '../../syntax/string-literal.ts'
import { compareByOperator } from '../rules/compare-by-operator.ts'
import { meetsFormulaForA1 } from '../rules/rule-condition.ts'
import { buildTextRuleFormula } from '../rules/rule-templates.ts'
import { readTextTest } from '../rules/text-rules.ts'

/** The conditions that a column can have. Any other one hides nothing. */
type ColumnCondition =
  | { readonly type: 'value'; readonly value: readonly string[] }
  | {
      readonly type: 'text'
      readonly operator?: readonly string[]
      readonly value?: readonly unknown[]
    }
  | {
      readonly type: 'custom'
      readonly operator?: readonly string[]
      readonly value?: readonly unknown[]
      /** All comparisons must hold, not just one. */
      readonly and?: boolean
    }
  | {
      readonly type: 'color'
      /** six hex digits in lower case */
      readonly color: string
      /** Of the cell, not of its text. */
      readonly cellColor?: boolean
    }

/** Whether a cell stays in view. */
type CellTest = (sheet: Sheet, row: number, col: number) => boolean

/** A column that gets another condition gets another object, so what is kept here is never out of date. */
const tests = new WeakMap<FilterCondition, CellTest>()

export function isHiddenByCondition(
  condition: FilterCondition,
  sheet: Sheet,
  row: number,
  col: number,
): boolean {
  let test = tests.get(condition)
  if (!test) {
    test = createTest(condition as ColumnCondition)
    tests.set(condition, test)
  }
  return !test(sheet, row, col)
}

/** What a cell shows, as lists of values have it. */
export function getTrimmedText(sheet: Sheet, row: number, col: number): string {
  return (sheet.renderCache?.getCellText(row, col) ?? '').trim()
}

function createTest(condition: ColumnCondition): CellTest {
  switch (condition.type) {
    case 'value': {
      const texts = new Set(condition.value)
      return (sheet, row, col) => texts.has(getTrimmedText(sheet, row, col))
    }
    case 'text': {
      const operator = condition.operator?.[0] ?? ''
      const text = String(condition.value?.[0] ?? '')
      const test = readTextTest(operator, text)
      if (test) return (sheet, row, col) => test(sheet.getCellFormulaValue(row, col))
      const formula = buildTextRuleFormula(operator, 'A1', quoteFormulaString(text))
      return (sheet, row, col) => meetsFormulaForA1(sheet, row, col, formula)
    }
    case 'custom': {
      const { operator: operators = [], value: values = [], and } = condition
      const comparisons = values.map((formula1, at) => ({
        operator: operators[at] ?? 'equal',
        formula1,
        strictType: true,
      }))
      return (sheet, row, col) => {
        const value = sheet.getCellFormulaValue(row, col)
        const holds = (comparison: (typeof comparisons)[number]) =>
          compareByOperator(value, comparison)
        return and ? comparisons.every(holds) : comparisons.some(holds)
      }
    }
    case 'color': {
      const { color, cellColor } = condition
      return (sheet, row, col) =>
        cellColor
          ? sheet.getComputedBackgroundColor(row, col).toLowerCase() === color
          : sheet.getComputedTextColors(row, col).some(one => one.toLowerCase() === color)
    }
    default:
      return () => true
  }
}
