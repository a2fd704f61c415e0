import { isRecord } from '#common/is-record.ts'
import type { Axis } from '../../../range/coord.ts'
import type { MoveSections } from '../../../range/move-sections.ts'
import type { RuleJson, RuleProps } from '../../workbook/access.ts'
import type { ProtectionRule } from './protection-rule.ts'
import { RangeProtectionRule } from './range-protection-rule.ts'
import { WorksheetProtectionRule } from './worksheet-protection-rule.ts'

/** The protection rules of a workbook, in the order in which they were made. */
export class RuleStore {
  rules: ProtectionRule[] = []

  /** Null for a kind of rule that doesn't exist. */
  static createRule(json: RuleJson): ProtectionRule | null {
    if (json.type === 'range') return new RangeProtectionRule(json)
    return json.type === 'worksheet' ? new WorksheetProtectionRule(json) : null
  }

  /** Entries of a damaged file that are no rules are left out. */
  init(list: readonly RuleJson[]): void {
    this.rules = list
      .filter(isRecord)
      .map(json => RuleStore.createRule(json))
      .filter(rule => rule !== null)
  }

  list(): readonly ProtectionRule[] {
    return this.rules
  }

  /** Null where there is a rule with the id already, or where the kind of rule doesn't exist. */
  create(json: RuleJson | null | undefined): ProtectionRule | null {
    if (!json || this.find(json.ruleId)) return null
    const rule = RuleStore.createRule(json)
    if (rule) this.rules.push(rule)
    return rule
  }

  update(ruleId: string, props: Partial<RuleProps>): ProtectionRule | null {
    const rule = this.find(ruleId)
    rule?.update(props)
    return rule ?? null
  }

  find(ruleId: string): ProtectionRule | undefined {
    return this.rules.find(rule => rule.id === ruleId)
  }

  delete(ruleId: string): ProtectionRule | null {
    const rule = this.find(ruleId)
    this.rules = this.rules.filter(one => one !== rule)
    return rule ?? null
  }

  toJSON(): RuleJson[] {
    return this.rules.map(rule => rule.toJSON())
  }

  onInsertRowCol(
    sheetId: string,
    axis: Axis,
    index: number,
    amount: number,
    reference?: number,
  ): void {
    for (const rule of this.listOf(sheetId)) rule.onInsertRowCol(axis, index, amount, reference)
  }

  onRemoveRowCol(sheetId: string, axis: Axis, index: number, amount: number): void {
    // The rules follow the removal while they are asked whether anything of them is left.
    this.rules = this.rules.filter(
      rule => rule.sheetId !== sheetId || rule.onRemoveRowCol(axis, index, amount),
    )
  }

  onMoveRowCol(sheetId: string, axis: Axis, sections: MoveSections): void {
    for (const rule of this.listOf(sheetId)) rule.onMoveRowCol(axis, sections)
  }

  listOf(sheetId: string): ProtectionRule[] {
    return this.rules.filter(rule => rule.sheetId === sheetId)
  }

  getStateJSON(uid: number, gids: readonly number[]) {
    const toState = (rule: ProtectionRule) => ({
      ...rule.toJSON(),
      isGrantable: rule.isGrantable(uid, gids),
    })
    return { rules: this.rules.map(toState) }
  }
}
