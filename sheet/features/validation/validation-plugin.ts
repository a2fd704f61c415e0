import { isDefined } from '#common/is-defined.ts'
import { isRecord } from '#common/is-record.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { saveRemovedLines } from '../../model/plugin/removed-lines.ts'
import type { FeatureJson, SheetSnapshot } from '../../model/workbook/snapshot.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import { lostReference } from '../../syntax/rewrite-references.ts'
import { planRuleMove, type RuleMove } from '../rules/plan-rule-move.ts'
import { readRanges } from '../rules/read-ranges.ts'
import type { RelativeTexts } from '../rules/relative-texts.ts'
import { type FollowRanges, type FormerTexts, RulePlugin } from '../rules/rule-plugin.ts'
import { createValidationRule } from './create-validation-rule.ts'
import { refuseInvalidChanges } from './refuse-changes.ts'
import type { ValidationJson, ValidationView } from './validation-json.ts'
import { getTopLeftBound, type ValidationRule, validationPluginName } from './validation-rule.ts'

/** The cells that a rule lost with removed lines. */
interface RemovedValidation {
  readonly validId: string
  readonly ranges: readonly string[]
}

/** What the cells of a sheet may hold. The result for a cell is whether it breaks its rule. */
export class ValidationPlugin extends RulePlugin<ValidationRule, boolean> {
  static readonly pluginName = validationPluginName

  /** A cell belongs to one of them at most; where a file says otherwise, to the last. */
  readonly validationMap = new Map<string, ValidationRule>()

  constructor(sheet: Sheet) {
    super(sheet, ValidationPlugin.pluginName, false)
  }

  override enablePlugin(): void {
    super.enablePlugin()
    this.onStart(snapshot => this.initData(snapshot))
    this.addHook('beforeChangeForValid', (_, rows, source) =>
      refuseInvalidChanges(this, rows, source),
    )
    this.addHook('afterSort', () => this.forgetCells())
    saveRemovedLines(this, (axis, start, count) => {
      const lines = this.sheet.getLineRange(axis, start, start + count - 1)
      const removed = this.listRules().flatMap(({ id, ranges }): RemovedValidation[] => {
        const parts = ranges.map(range => range.getOverlap(lines)).filter(part => part !== null)
        return parts.length > 0 ? [{ validId: id, ranges: rangesToLabels(parts) }] : []
      })
      // Also an empty list: it tells `repairRow` that the lines had no rule.
      return this.validationMap.size > 0 ? removed : undefined
    })
  }

  /** Answers whether the snapshot has any rules. */
  initData({ validation }: SheetSnapshot): boolean {
    if (!isRecord(validation)) return false
    const entries = Object.entries(validation as Readonly<Record<string, ValidationJson | null>>)
    for (const [validId, json] of entries) {
      if (!json) continue
      const ranges = readRanges(json.ranges, this.sheet)
      const rule = this.getValidationFromJson({ ...json, validId }, ranges)
      if (rule) this.validationMap.set(validId, rule)
      else console.warn(`The validation "${validId}" covers no cells of "${this.sheet.getName()}".`)
    }
    this.onRulesChange()
    return entries.length > 0
  }

  /** Has the result there before the cell is drawn. */
  afterDataRenderer(row: number, col: number): void {
    this.getCellInvalid(row, col)
  }

  getValidation(validId: string): ValidationRule | undefined {
    return this.validationMap.get(validId)
  }

  /** The rule of a cell, whether or not that is stored. */
  getCellValidation(row: number, col: number): ValidationRule | undefined {
    return this.validationMap.size > 0 ? this.coverage.lastAt(row, col) : undefined
  }

  /** Whether the cell holds what its rule doesn't allow. */
  getCellInvalid(row: number, col: number): boolean {
    return this.getCellValidation(row, col) !== undefined && this.getResult(row, col)
  }

  protected override computeResult(row: number, col: number): boolean {
    return this.getCellValidation(row, col)?.validate(row, col) === false
  }

  /** The cell has a button for a list of values. */
  hasDropdown(row: number, col: number): boolean {
    return this.getCellValidation(row, col)?.hasDropdown() ?? false
  }

  isDropdownValidation(validId: string): boolean {
    return this.getValidation(validId)?.hasDropdown() ?? false
  }

  getValidationView(
    validId: string,
    row: number,
    col: number,
  ): (ValidationJson & ValidationView) | undefined {
    const rule = this.getValidation(validId)
    return (
      rule && {
        ...rule.cloneRelative(),
        displayF1: rule.getDisplayF1({ row, col }),
        displayF2: rule.getDisplayF2({ row, col }),
        displayList: rule.getDisplayList(),
      }
    )
  }

  getStateJSON(): { validations: Record<string, ValidationJson & ValidationView> } {
    return {
      validations: Object.fromEntries(
        Array.from(this.validationMap, ([id, rule]) => [
          id,
          { ...rule.cloneRelative(), ...rule.getDisplayView() },
        ]),
      ),
    }
  }

  /** The rules of a block of cells, to be put on others. */
  collectRangeInfo(
    range: SheetRange,
    skipRow: (row: number) => boolean = () => false,
  ): { validIds: (string | undefined)[][]; validations: ValidationJson[] } {
    const rows = range.listRows().filter(row => !skipRow(row))
    const cols = range.listCols()
    return {
      validIds: rows.map(row => cols.map(col => this.getCellValidation(row, col)?.id)),
      validations: this.collectRangeValidation(rows, cols),
    }
  }

  collectRangeValidation(rows: readonly number[], cols: readonly number[]): ValidationJson[] {
    const found = new Set(rows.flatMap(row => cols.map(col => this.getCellValidation(row, col))))
    return [...found].filter(isDefined).map(rule => rule.cloneRelative())
  }

  getValidationFromJson(
    json: ValidationJson,
    ranges: readonly SheetRange[],
  ): ValidationRule | undefined {
    return createValidationRule(json, ranges, this.sheet, (row, col) =>
      row === undefined ? this.onRulesChange() : this.onResultChange(row, col),
    )
  }

  /** The id of a rule that says the same. */
  checkExistValid(rule: ValidationRule): string | undefined {
    return this.listRules().find(other => other.isEqual(rule))?.id
  }

  /** Takes the cells from all other rules. An equal rule gets them, where there is one. */
  createValidation(json: ValidationJson & FeatureJson, range: SheetRange): void {
    for (const rule of this.validationMap.values()) rule.removeValidRange(range)
    const rule = this.getValidationFromJson(json, [range.clone().normalize()])
    if (!rule) return
    const existing = json.validId || this.checkExistValid(rule)
    if (existing && this.validationMap.has(existing)) {
      rule.destroy()
      // Named by its id alone the rule gets cells back that were taken from it.
      if (json.type) this.addValidRange(existing, range)
      else this.#returnRange(existing, range)
      return
    }
    this.updateValidationMap(rule.id, rule)
    this.sheet.runHooks('afterCreateValidation', rule.cloneConfig(), range)
  }

  addValidRange(validId: string, range: SheetRange): void {
    const rule = this.getValidation(validId)
    if (!rule) return
    const refused = rule.addValidRange(range)
    if (refused.length > 0) this.createErrorValidation(rule, refused)
    this.#notify()
    if (refused[0]?.includesRange(range)) return
    const taken = range.clone().normalize()
    // Each refused part is cut off at the top or at the left, over the whole breadth of what is left then.
    for (const part of refused) {
      const axis = part.to.row < taken.to.row ? 'row' : 'col'
      taken.from[axis] = part.to[axis] + 1
    }
    this.sheet.runHooks('afterCreateValidation', rule.cloneConfig(), taken)
  }

  #returnRange(validId: string, range: SheetRange): void {
    const rule = this.getValidation(validId)!
    rule.takeBackRange(range.clone().normalize())
    this.#notify()
    this.sheet.runHooks('afterCreateValidation', rule.cloneConfig(), range)
  }

  /** Gives cells the rule with #REF! for its formulas, which would refer to cells outside the sheet from there. */
  createErrorValidation(rule: ValidationRule, ranges: readonly SheetRange[]): void {
    const { validId: _, f1: __, f2, ...json } = rule.cloneConfig()
    const lost = { ...json, f1: lostReference, ...(f2 ? { f2: lostReference } : {}) }
    for (const range of ranges) this.createValidation(lost, range)
  }

  removeValidation(validId: string, range: SheetRange): void {
    const rule = this.getValidation(validId)
    if (!rule) return
    rule.removeValidRange(range)
    this.#notify()
    this.sheet.runHooks('afterRemoveValidation', validId, range)
  }

  /** Sets the rule that has an id, or removes it where none is given. */
  updateValidationMap(validId: string, rule?: ValidationRule): void {
    const former = this.validationMap.get(validId)
    if (former !== rule) former?.destroy()
    if (rule) this.validationMap.set(validId, rule)
    else this.validationMap.delete(validId)
    this.onRulesChange()
    this.#notify()
  }

  calcRefCell(ranges: readonly SheetRange[]): Coord {
    return getTopLeftBound(ranges)
  }

  /** Gives rules their cells in lines that came back, as far as no other rule has them. */
  repairRow(removed: readonly RemovedValidation[], index: number, count: number): void {
    this.#repairLines('row', removed, index, count)
  }

  repairCol(removed: readonly RemovedValidation[], index: number, count: number): void {
    this.#repairLines('col', removed, index, count)
  }

  #repairLines(
    axis: Axis,
    removed: readonly RemovedValidation[],
    index: number,
    count: number,
  ): void {
    const lines = this.sheet.getLineRange(axis, index, index + count - 1)
    // New lines join the rules around them, where these may have had a gap.
    for (const rule of this.listRules()) rule.removeValidRange(lines)
    for (const { validId, ranges } of removed) {
      const rule = this.getValidation(validId)
      for (const range of rule ? readRanges(ranges, this.sheet) : []) {
        const part = range.getOverlap(lines)
        const isFree =
          part && !this.listRules().some(other => other.ranges.some(one => one.overlaps(part)))
        if (isFree) rule!.takeBackRange(part)
      }
    }
    this.#notify()
  }

  protected override listRules(): readonly ValidationRule[] {
    return [...this.validationMap.values()]
  }

  #notify(): void {
    this.sheet.notifyPluginChanges(['validation'])
  }

  protected override followLines(
    axis: Axis,
    index: number,
    delta: number,
    follow: FollowRanges,
  ): void {
    if (this.validationMap.size === 0) return
    for (const rule of this.validationMap.values()) {
      rule.followLines(axis, index, delta, follow(rule.ranges))
    }
    this.#notify()
  }

  protected override readFormerTexts(record: unknown): FormerTexts {
    const { validId: id, ...texts } = record as { readonly validId: string } & RelativeTexts
    return { id, texts }
  }

  protected override planMove(
    axis: Axis,
    sections: MoveSections,
    saved: unknown,
  ): RuleMove<ValidationRule> {
    return planRuleMove(this.sheet, this.listRules(), axis, sections, saved, getTopLeftBound)
  }

  protected override applyMove({ split, removed, ranges }: RuleMove<ValidationRule>): void {
    for (const rule of removed) {
      rule.destroy()
      this.validationMap.delete(rule.id)
    }
    for (const [rule, next] of ranges) rule.updateRanges(next)
    for (const { rule, id, texts, ranges: parts } of split) {
      const json = { ...rule.cloneConfig(), ...texts, validId: id }
      const copy = this.getValidationFromJson(json, parts)
      if (copy) this.validationMap.set(id, copy)
    }
    this.onRulesChange()
  }
}
