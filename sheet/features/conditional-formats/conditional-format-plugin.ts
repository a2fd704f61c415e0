import { isList } from '#common/is-list.ts'
import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getLocaleConverter } from '../../model/locale/locale-converter.ts'
import { saveRemovedLines } from '../../model/plugin/removed-lines.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import { getRangesAfterRemove } from '../rules/follow-lines.ts'
import { planRuleMove, type RuleMove } from '../rules/plan-rule-move.ts'
import { readRanges } from '../rules/read-ranges.ts'
import type { RelativeTexts } from '../rules/relative-texts.ts'
import { testValidationRule } from '../rules/rule-condition.ts'
import { type FollowRanges, type FormerTexts, RulePlugin } from '../rules/rule-plugin.ts'
import { type CfJson, readCfs } from './cf-json.ts'
import { CfRule, cfPluginName, getCfRefCell } from './cf-rule.ts'
import { type CopiedCfs, copyCfs } from './copy-cfs.ts'
import { localizeCf } from './localize-cf.ts'

/** A rule as it comes back, with its sheet or after it went. */
interface FormerCfJson extends CfJson {
  /**
   * Its formulas in relative form. The other members have them as the rule's first cell reads them, where they
   * lose what would lie outside of the sheet.
   */
  readonly texts?: RelativeTexts
}

/** A rule that a removal changed, and its place in the list. */
interface RemovedCf {
  readonly cf: FormerCfJson
  readonly index: number
}

/** The conditional formats of a sheet. The result for a cell is null where no rule holds. */
export class ConditionalFormatPlugin extends RulePlugin<CfRule, ConditionalStyle | null> {
  static readonly pluginName = cfPluginName

  /** The first one wins over all others. */
  cfs: readonly CfRule[] = []

  constructor(sheet: Sheet) {
    super(sheet, ConditionalFormatPlugin.pluginName, null)
  }

  override enablePlugin(): void {
    super.enablePlugin()
    this.onStart(snapshot => this.initData(snapshot))
    this.addHook('afterSort', (_: Sheet, order: readonly number[], range: SheetRange) => {
      for (const rule of this.cfs) {
        rule.matrix.sort(range.toArray(), order)
        rule.lineOutcomes.clear()
      }
      this.onResultChange()
    })
    saveRemovedLines(this, (axis, start, count) => {
      const removed = this.cfs.flatMap((rule, index): RemovedCf[] =>
        getRangesAfterRemove(rule.ranges, axis, start, count) === rule.ranges
          ? []
          : [{ cf: describeFormer(rule), index }],
      )
      return removed.length > 0 ? removed : undefined
    })
  }

  /** Answers whether the snapshot has a list of rules, even an empty one. */
  initData(snapshot: SheetSnapshot): boolean {
    if (!isList(snapshot.cfs)) return false
    const rules = readCfs(snapshot).map(json => this.#createRule(json))
    this.#setRules([...this.cfs, ...rules.filter(rule => rule !== undefined)])
    return true
  }

  /** What the rules lay over a cell, stored or not. */
  getComputedCfStyle(row: number, col: number): ConditionalStyle | null {
    return this.cfs.length === 0 ? null : this.getResult(row, col)
  }

  /** Evaluates the rules before the cell is painted. */
  afterDataRenderer(row: number, col: number): void {
    this.getComputedCfStyle(row, col)
  }

  findIndexById(id: string): number {
    return this.cfs.findIndex(rule => rule.id === id)
  }

  findCfById(id: string): CfRule | undefined {
    return this.cfs.find(rule => rule.id === id)
  }

  findCfJSON(id: string): CfJson | undefined {
    return this.findCfById(id)?.serialize()
  }

  /** The first rule that does the same as one in its relative form. */
  findCfByJSON(json: CfJson): CfRule | undefined {
    return this.cfs.find(rule => rule.isRelativeEqual(json))
  }

  getCfsJSON(): CfJson[] {
    return this.cfs.map(rule => rule.serialize())
  }

  /** For the snapshot of the sheet */
  serialize(): CfJson[] {
    return this.cfs.map(rule => (rule.readsBeyondSheet ? describeFormer(rule) : rule.serialize()))
  }

  getStateJSON(): { cfs: CfJson[] } {
    return { cfs: this.getCfsJSON() }
  }

  /** With operands as the user types them. */
  getGridData(): { total: number; cfs: CfJson[] } {
    const converter = getLocaleConverter(this.sheet.getWorkbook().getLocale())
    return {
      total: this.cfs.length,
      cfs: this.getCfsJSON().map(json => localizeCf(json, converter)),
    }
  }

  collectColor(colors: Set<string>): void {
    for (const { style } of this.cfs) {
      for (const color of [style.color, style.bgColor]) if (color) colors.add(color.toLowerCase())
    }
  }

  collectRangeInfo(range: SheetRange, skipRow?: (row: number) => boolean): CopiedCfs {
    return copyCfs(this.sheet.sheetId, this.cfs, this.coverage, range, skipRow)
  }

  /**
   * The rule comes to the place `index` of the list, or to its end where the list has no such place. A silent
   * addition isn't recorded for an undo.
   */
  addCf(json: FormerCfJson, index?: number, silent = false): void {
    const rule = this.#createRule(json)
    if (!rule) return
    const place = index !== undefined && this.cfs[index] ? index : this.cfs.length
    this.#setRules(this.cfs.toSpliced(place, 0, rule))
    if (!silent) this.sheet.runHooks('afterCreateConditionalFormat', { ...json }, index)
    this.#notify()
    this.sheet.getWorkbook().getNotifier()?.onColorAdded()
  }

  removeCf(id: string, silent = false): void {
    const index = this.findIndexById(id)
    const rule = this.cfs[index]
    if (!rule) return
    const json = describeFormer(rule)
    rule.destroy()
    this.#setRules(this.cfs.toSpliced(index, 1))
    if (!silent) this.sheet.runHooks('afterRemoveConditionalFormat', id, { ...json }, index)
    this.#notify()
  }

  updateCfRanges(id: string, ranges: readonly SheetRange[]): void {
    const rule = this.findCfById(id)
    if (!rule) return
    if (ranges.length === 0) {
      this.removeCf(id)
      return
    }
    const former = rangesToLabels(rule.ranges)
    this.#updateRanges(new Map([[rule, ranges.map(range => range.clone())]]))
    this.sheet.runHooks('afterUpdateCfRanges', id, rangesToLabels(ranges), former)
  }

  /** Gives rules that lost removed lines the form that they had. */
  repairRow(removed: readonly RemovedCf[]): void {
    for (const { cf, index } of removed) {
      this.removeCf(cf.cfId, true)
      this.addCf(cf, index, true)
    }
  }

  repairCol(removed: readonly RemovedCf[]): void {
    this.repairRow(removed)
  }

  /** Undefined where the rule covers nothing of the sheet: there is no cell for which it is written. */
  #createRule({ texts = {}, ...json }: FormerCfJson): CfRule | undefined {
    const ranges = readRanges(json.ranges, this.sheet)
    if (ranges.length === 0) {
      console.warn(
        `The conditional format "${json.cfId}" covers no cells of "${this.sheet.getName()}".`,
      )
      return undefined
    }
    const rule = new CfRule(this.sheet, json, ranges, (row, col) => this.onResultChange(row, col))
    rule.formulas.updateByRelativeFormula(texts)
    return rule
  }

  #setRules(rules: readonly CfRule[]): void {
    this.cfs = rules
    this.onRulesChange()
  }

  protected override listRules(): readonly CfRule[] {
    return this.cfs
  }

  protected override computeResult(row: number, col: number): ConditionalStyle | null {
    let joined: ConditionalStyle | undefined
    for (const rule of this.coverage.at(row, col)) {
      // What this rule would set, more important ones have set already. That saves much with colour scales, which
      // have a rule for each shade.
      if (joined && rule.isCoveredBy(joined)) continue
      if (this.#holds(rule, row, col)) joined = joined ? { ...rule.style, ...joined } : rule.style
    }
    return joined ?? null
  }

  #holds(rule: CfRule, row: number, col: number): boolean {
    // The formula would get an error, which rules with `ISERROR` would take for a match.
    if (rule.formulas.missesSheet) return false
    const known = rule.lineOutcomes.get(row, col)
    if (known !== undefined) return known
    const condition = rule.getConditionObject(row, col)
    const holds = testValidationRule(this.sheet, row, col, condition)
    // From now on the cells that it reads are known.
    if (condition.item) condition.item.needUpdate = false
    rule.lineOutcomes.set(row, col, holds)
    return holds
  }

  #notify(): void {
    this.sheet.notifyPluginChanges(['cf'])
  }

  /** A rule that has no ranges left is removed. */
  #updateRanges(changes: ReadonlyMap<CfRule, readonly SheetRange[]>): void {
    if (changes.size === 0) return
    for (const [rule, ranges] of changes) {
      if (ranges.length > 0) rule.updateRanges(ranges)
      else rule.destroy()
    }
    this.#setRules(this.cfs.filter(rule => changes.get(rule)?.length !== 0))
    this.#notify()
  }

  protected override followLines(
    axis: Axis,
    index: number,
    delta: number,
    follow: FollowRanges,
  ): void {
    const changes = new Map<CfRule, readonly SheetRange[]>()
    for (const rule of this.cfs) {
      const ranges = follow(rule.ranges)
      if (ranges !== rule.ranges) changes.set(rule, ranges)
      // `RulePlugin` has forgotten all results before, so none has to be dropped for the items that go.
      rule.matrix.filterSafeAndShift(axis, index, delta, () => {})
      rule.lineOutcomes.clear()
    }
    this.#updateRanges(changes)
  }

  protected override readFormerTexts(record: unknown): FormerTexts {
    const { cfId: id, ...texts } = record as { readonly cfId: string } & RelativeTexts
    return { id, texts }
  }

  protected override planMove(
    axis: Axis,
    sections: MoveSections,
    saved: unknown,
  ): RuleMove<CfRule> {
    // From the last rule on: `applyMove` puts each part that is split off before all rules that are there by then, so
    // the parts end in the order of the rules that they come from.
    const rules = [...this.cfs].reverse()
    return planRuleMove(this.sheet, rules, axis, sections, saved, getCfRefCell)
  }

  /** The parts that are split off win over all other rules: apps know them at the front. */
  protected override applyMove({ split, removed, ranges }: RuleMove<CfRule>): void {
    for (const { id } of removed) this.removeCf(id, true)
    for (const { rule, id, texts, ranges: parts } of split) {
      const json = { ...rule.serialize(), ...texts, cfId: id, ranges: rangesToLabels(parts) }
      this.addCf(json, 0, true)
    }
    this.#updateRanges(ranges)
  }
}

function describeFormer(rule: CfRule): FormerCfJson {
  return { ...rule.serialize(), texts: rule.formulas.texts }
}
