import { coordToLabel, type LabelBound, rangeToBound } from '../../formula/syntax/coord-labels.ts'
import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { compareWithCell, readComparison } from '../rules/compare-by-operator.ts'
import { isFormulaOperand, quoteFormulaString } from '../rules/rule-operand.ts'
import { buildTextRuleFormula } from '../rules/rule-templates.ts'
import { readTextTest } from '../rules/text-rules.ts'
import type { CfJson } from './cf-rule.ts'

type Test = (value: unknown) => boolean

interface PlainRule {
  readonly areas: readonly LabelBound[]
  readonly holds: Test
  readonly style: ConditionalStyle
}

/** All of them are tried for each cell. */
const mostAreas = 1000

/**
 * Conditional formats that compare cells with constants or look for texts in them, as most do: they can be
 * shown before there are formulas.
 */
export class PlainFormats {
  readonly #rules: readonly PlainRule[]

  private constructor(rules: readonly PlainRule[]) {
    this.#rules = rules
  }

  /** Undefined for a sheet without rules, and where one of them takes formulas. */
  static read({ cfs }: SheetSnapshot): PlainFormats | undefined {
    const rules: PlainRule[] = []
    let areaCount = 0
    for (const json of (cfs ?? []) as unknown as readonly CfJson[]) {
      const areas = json.ranges.map(rangeToBound)
      areaCount += areas.length
      const holds = readComparingTest(json) ?? readLookingTest(json, areas[0])
      if (!holds || areaCount > mostAreas) return undefined
      rules.push({ areas, holds, style: json.style ?? {} })
    }
    return rules.length > 0 ? new PlainFormats(rules) : undefined
  }

  /** What they lay over a cell. */
  getStyle(row: number, col: number, readValue: () => unknown): ConditionalStyle | null {
    const rules = this.#rules.filter(({ areas }) => areas.some(area => covers(area, row, col)))
    if (rules.length === 0) return null
    const value = readValue()
    return joinStyles(rules.filter(({ holds }) => holds(value)))
  }
}

/** Of rules that hold together, each value from the first that has it. */
export function joinStyles(
  rules: readonly { readonly style: ConditionalStyle }[],
): ConditionalStyle | null {
  if (rules.length < 2) return rules[0]?.style ?? null
  return Object.assign({}, ...rules.map(({ style }) => style).reverse())
}

function readComparingTest({ op, f1, f2 }: CfJson): Test | undefined {
  if (isFormulaOperand(f1) || isFormulaOperand(f2)) return undefined
  const comparison = readComparison(op, f1, f2)
  return value => compareWithCell(value, comparison)
}

/** Such a rule also has a formula, which counts where it says something else than the rule's kind does. */
function readLookingTest({ type = '', f1, text }: CfJson, first?: LabelBound): Test | undefined {
  const test = typeof text === 'string' ? readTextTest(type, text) : undefined
  if (!test || !first) return undefined
  const tested = coordToLabel({ row: first.top ?? 0, col: first.left ?? 0 })
  const usual = buildTextRuleFormula(type, tested, quoteFormulaString(String(text)))
  return withoutBrackets(String(f1)) === withoutBrackets(usual) ? test : undefined
}

/** Programs set them differently. */
function withoutBrackets(formula: string): string {
  return formula.replace(/[()]/g, '').toUpperCase()
}

/** Whole rows and columns name no more than these. */
function covers({ top, left, bottom, right }: LabelBound, row: number, col: number): boolean {
  if (top === undefined && left === undefined) return false
  return (
    (top === undefined || (top <= row && row <= bottom!)) &&
    (left === undefined || (left <= col && col <= right!))
  )
}
