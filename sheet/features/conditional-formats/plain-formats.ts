import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { type LabelBound, rangeToBound } from '../../syntax/coord-labels.ts'
import { readCfs } from './cf-json.ts'
import { readPlainTest, type Test } from './read-plain-test.ts'

interface PlainRule {
  readonly areas: readonly LabelBound[]
  readonly holds: Test
  readonly style: ConditionalStyle
}

/** All of them are tried for each row that comes into view. */
const mostAreas = 1000
/** Letters that all rules together look through in one text. No cell holds more than 32,767. */
const mostLetters = 500_000
/** Texts from this length on are tested once, not whenever they are drawn. */
const longText = 256
/** Long texts whose outcomes are kept, until all of these are forgotten */
const mostLongTexts = 10_000

/**
 * Conditional formats that compare cells with constants, or look for texts, errors or empty cells, as most do.
 * They are shown before the formula engine is loaded, and don't have it loaded themselves.
 */
export class PlainFormats {
  readonly #rules: readonly PlainRule[]
  /** The rules for some cell of this row: cells are drawn row by row. */
  #row = -1
  #rowRules: readonly PlainRule[] = []
  /** What rules say of long texts. */
  readonly #found = new Map<string, Map<Test, boolean>>()

  private constructor(rules: readonly PlainRule[]) {
    this.#rules = rules
  }

  /** Undefined for a sheet without rules, and where one of them needs the formula engine. */
  static read(snapshot: SheetSnapshot): PlainFormats | undefined {
    const cfs = readCfs(snapshot)
    const rules: PlainRule[] = []
    let areaCount = 0
    /** Letters of a text that each rule looks through */
    const reach = mostLetters / cfs.length
    for (const json of cfs) {
      const areas = json.ranges.map(rangeToBound)
      areaCount += areas.length
      const holds = readPlainTest(json, reach, areas[0])
      if (!holds || areaCount > mostAreas) return undefined
      rules.push({ areas, holds, style: json.style ?? {} })
    }
    return rules.length > 0 ? new PlainFormats(rules) : undefined
  }

  /** The style that the rules lay over a cell. `readValue` is only called where one of them covers it. */
  getStyle(row: number, col: number, readValue: () => unknown): ConditionalStyle | null {
    if (row !== this.#row) {
      this.#row = row
      this.#rowRules = this.#rules.flatMap(rule => {
        const areas = rule.areas.filter(area => coversRow(area, row))
        return areas.length > 0 ? { ...rule, areas } : []
      })
    }
    const rules = this.#rowRules.filter(({ areas }) => areas.some(area => coversCol(area, col)))
    if (rules.length === 0) return null
    const value = readValue()
    return joinStyles(rules.filter(({ holds }) => this.#test(holds, value)))
  }

  #test(holds: Test, value: unknown): boolean {
    if (typeof value !== 'string' || value.length < longText) return holds(value)
    let found = this.#found.get(value)
    if (!found) {
      if (this.#found.size >= mostLongTexts) this.#found.clear()
      found = new Map()
      this.#found.set(value, found)
    }
    let result = found.get(holds)
    if (result === undefined) {
      result = holds(value)
      found.set(holds, result)
    }
    return result
  }
}

/** Of rules that hold together, each value from the first that has it. */
function joinStyles(
  rules: readonly { readonly style: ConditionalStyle }[],
): ConditionalStyle | null {
  if (rules.length < 2) return rules[0]?.style ?? null
  return Object.assign({}, ...rules.map(({ style }) => style).reverse())
}

/** Whole columns name no rows. */
function coversRow({ top, left, bottom }: LabelBound, row: number): boolean {
  return top === undefined ? left !== undefined : top <= row && row <= bottom!
}

/** Whole rows name no columns. */
function coversCol({ left, right }: LabelBound, col: number): boolean {
  return left === undefined || (left <= col && col <= right!)
}
