/*
 * Validation rules whose operands are constants in the rule itself, so no reference has to be
 * followed to learn what is allowed. A list is parsed once, in the constructor, into the values
 * that are accepted and the texts that are offered. A value rule compares directly. A text rule
 * builds a formula from a template each time it is asked, with either a cell or the quoted new
 * value as the thing tested.
 */
import { writeTypedText } from '../../cell/editor-text.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getInputParser } from '../../model/locale/input-parser.ts'
import { normalSymbols } from '../../model/locale/number-symbols.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import { fromA1ToR1C1 } from '../../syntax/r1c1.ts'
import { quoteFormulaString } from '../../syntax/string-literal.ts'
import { compareByOperator, readComparison } from '../rules/compare-by-operator.ts'
import { meetsFormulaForA1, testValidationRule } from '../rules/rule-condition.ts'
import { readConstant } from '../rules/rule-operand.ts'
import { buildTextRuleFormula } from '../rules/rule-templates.ts'
import { splitListText } from './list-text.ts'
import type { ListItem, ValidationJson } from './validation-json.ts'
import { getTopLeftBound, type ValidationListener, ValidationRule } from './validation-rule.ts'

/** The value is one of a few that are written in the rule. */
export class ListValidationRule extends ValidationRule {
  readonly #items: readonly string[]
  /**
   * Membership is exact: texts differ by case, and the number 5 is not the text "5". Parsed values
   * are therefore stored, not the written ones.
   */
  readonly #values = new Set<unknown>()
  /** As cells would show them: two may have one value, such as 50% and 0.5. */
  readonly #texts = new Set<string>()

  constructor(
    sheet: Sheet,
    json: ValidationJson,
    ranges: readonly SheetRange[],
    onChange: ValidationListener,
  ) {
    super(sheet, json, ranges, onChange)
    // `list` wins over `f1`. A rule with neither gives one empty item, which #readItems drops.
    this.#items = json.list
      ? splitListText(json.list)
      : String(readConstant(json.f1) ?? '').split(',')
    this.#readItems()
  }

  override hasDropdown(): boolean {
    return !this.json.hidesArrow
  }

  override getDisplayList(): readonly string[] {
    return this.#items
  }

  /**
   * Made from the set of texts, so an item written twice is offered once. `getDisplayList` keeps
   * the items as they were split.
   */
  override createListRangeItems(): ListItem[] {
    return Array.from(this.#texts, text => ({ text }))
  }

  protected override accepts(value: unknown): boolean {
    return this.#values.has(value)
  }

  protected override conditionKey(): string {
    return JSON.stringify([this.json.list, this.json.f1])
  }

  #readItems(): void {
    const locale = this.sheet.getWorkbook().getLocale()
    for (const item of this.#items) {
      const trimmed = item.trim()
      // For example, "50%" gives the value 0.5 but keeps the text "50%". A later "0.5" adds no new
      // value, yet it is a second text to choose.
      const parsed = getInputParser(locale).parse(trimmed)
      // Percentages stay as they are written, for their decimals.
      const text = parsed?.fc?.endsWith('%')
        ? trimmed
        : writeTypedText(locale, parsed?.v ?? trimmed, parsed?.datetime && parsed.fc)
      // Blank items, as between two commas, are neither offered nor accepted.
      if (!text) continue
      this.#values.add(parsed?.v ?? trimmed)
      // Files write numbers with a point, whatever the reader's language makes of "1.5" or "0.125".
      if (normalSymbols.plainNumber.test(trimmed)) this.#values.add(Number(trimmed))
      this.#texts.add(text)
    }
  }
}

/** The value compares with constants. */
export class ValueValidationRule extends ValidationRule {
  protected override accepts(value: unknown): boolean {
    const { operator, f1, f2 } = this.json
    // Files leave out the operator where it is "between".
    return compareByOperator(value, readComparison(operator || 'between', f1, f2))
  }

  protected override conditionKey(): string {
    return JSON.stringify([this.json.f1, this.json.f2])
  }
}

/** The value has, or hasn't, some text. */
export class TextConditionRule extends ValidationRule {
  protected override accepts(_value: unknown, row: number, col: number): boolean {
    // While `canTell` says no, the cell passes, so nothing is marked invalid on a guess. The test
    // is written for A1 and applied to the cell at `row` and `col`.
    return !this.canTell() || meetsFormulaForA1(this.sheet, row, col, this.#writeTest('A1'))
  }

  protected override acceptsNew(value: unknown, row: number, col: number): boolean {
    // The new value is not in the cell yet, so it takes the place of the cell in the formula. For
    // "containsText" with "ab" and the value "cab" this is NOT(ISERROR(SEARCH(("ab"),("cab")))).
    const formula1 = this.#writeTest(quoteFormulaString(String(value)))
    return testValidationRule(this.sheet, row, col, { isFormula: true, formula1 })
  }

  protected override conditionKey(): string {
    return JSON.stringify(this.json.text)
  }

  override cloneConfig(): ValidationJson & FeatureJson {
    // Without ranges there is no corner, and A1 stands in for it.
    const cell = this.isActive() ? getTopLeftBound(this.ranges) : { row: 0, col: 0 }
    const f1 = this.#writeTest(coordToLabel(cell))
    return { ...this.cloneConfigBasic(), f1 }
  }

  override cloneRelative(): ValidationJson & FeatureJson {
    // The formula is written for A1 and made relative to row 0 and column 0, the same cell, so the
    // result doesn't depend on where the ranges are.
    const f1 = fromA1ToR1C1(this.#writeTest('A1'), 0, 0)
    return { ...this.cloneConfigBasic(), isFormula: true, f1 }
  }

  override getDisplayF1(_cell: Coord): string {
    return String(this.json.text ?? '')
  }

  override getDisplayF2(_cell: Coord): string {
    return ''
  }

  /**
   * The text is quoted whatever it holds, so "=B1" would be compared as those three letters. A
   * missing text becomes an empty one, and a missing operator gives an empty formula.
   */
  #writeTest(tested: string): string {
    const { operator = '', text } = this.json
    return buildTextRuleFormula(operator, tested, quoteFormulaString(String(text ?? '')))
  }
}
