import { isRecord } from '#common/is-record.ts'
import type { Axis, Coord } from '../../../range/coord.ts'
import type { PlacedRef } from '../../../syntax/references.ts'
import type { RuleJson, RuleProps, UserInfo } from '../../workbook/access.ts'
import type { FeatureJson } from '../../workbook/snapshot.ts'
import { isCommandAllowed } from './command-protection.ts'
import { ProtectionResult } from './protection-result.ts'
import type { ProtectionRule } from './protection-rule.ts'
import { parseRefRangeText } from './range-text.ts'
import type { RuleStore } from './rule-store.ts'

export type RuleEvents = {
  createRule: [json: RuleJson]
  updateRule: [ruleId: string, old: RuleProps, now: Partial<RuleProps>]
  removeRule: [rule: ProtectionRule]
}

export interface ProtectionOptions {
  /** A rule that doesn't count, such as the one that is changed. */
  readonly ruleId?: string | undefined
  /** True where the user isn't asked to confirm anything, whatever the name says. */
  readonly warning?: boolean | undefined
}

/** A command that makes, changes or removes a rule. */
export interface RuleCommand {
  readonly cmd: string
  readonly ruleId?: string
  readonly rule?: RuleJson
  readonly props?: Partial<RuleProps>
}

const ruleCommands = new Set(['create_rule', 'update_rule', 'remove_rule'])

/** The largest number that a user may have stands for nobody in particular. */
const unknownUser = 2 ** 32 - 1

/** Changes the protection rules, and tells how a change that someone wants to make meets them. */
export abstract class RuleManager {
  abstract getStore(): RuleStore
  abstract emit<Name extends keyof RuleEvents>(name: Name, ...args: RuleEvents[Name]): void

  isGrantable(ruleId: string | undefined, uid: number, gids: readonly number[]): boolean {
    return this.#find(ruleId)?.isGrantable(uid, gids) ?? false
  }

  create(json: RuleJson): void {
    if (this.getStore().create(json)) this.emit('createRule', json)
  }

  delete(ruleId: string): void {
    const rule = this.getStore().delete(ruleId)
    if (rule) this.emit('removeRule', rule)
  }

  update(ruleId: string, props: Partial<RuleProps>): void {
    const old = this.#find(ruleId)?.getProps()
    if (!old) return
    this.getStore().update(ruleId, props)
    this.emit('updateRule', ruleId, old, props)
  }

  isEmpty(): boolean {
    return this.getStore().list().length === 0
  }

  getNonPermittedRules(sheetId: string, uid: number, gids: readonly number[]): ProtectionRule[] {
    return this.getStore()
      .listOf(sheetId)
      .filter(rule => rule.acl && !rule.validateACL(uid, gids))
  }

  getWarningRules(sheetId: string): ProtectionRule[] {
    return this.getStore()
      .listOf(sheetId)
      .filter(rule => !rule.acl)
  }

  /** `isAllowed` tells whether a rule lets the change pass. */
  checkProtection(
    isAllowed: (rule: ProtectionRule) => boolean,
    sheetId: string,
    { uid, gids, canOrganize }: UserInfo,
    { ruleId, warning = false }: ProtectionOptions = {},
  ): ProtectionResult {
    if (this.isEmpty()) return ProtectionResult.NOTHING
    const passes = (rule: ProtectionRule) => rule.id === ruleId || isAllowed(rule)
    if (!canOrganize && !this.getNonPermittedRules(sheetId, uid, gids).every(passes)) {
      return ProtectionResult.REJECT
    }
    const isQuiet = warning || this.getWarningRules(sheetId).every(passes)
    return isQuiet ? ProtectionResult.NOTHING : ProtectionResult.WARNING
  }

  checkProtectRefRange(
    refs: PlacedRef | readonly PlacedRef[],
    sheetId: string,
    user: UserInfo,
    ruleId?: string,
  ): ProtectionResult {
    const list = [refs].flat() as readonly PlacedRef[]
    const isAllowed = (rule: ProtectionRule) => list.every(ref => rule.isRangeAllowed(ref))
    return this.checkProtection(isAllowed, sheetId, user, { ruleId })
  }

  /** With `strict` rules for parts of the sheet count too. */
  checkProtectedWorksheet(
    sheetId: string,
    strict: boolean,
    user: UserInfo,
    ruleId?: string,
  ): ProtectionResult {
    const isAllowed = (rule: ProtectionRule) => !strict && rule.getType() !== 'worksheet'
    return this.checkProtection(isAllowed, sheetId, user, { ruleId })
  }

  checkProtectedWorksheets(
    sheetIds: readonly string[],
    strict: boolean,
    user: UserInfo,
    ruleId?: string,
  ): ProtectionResult {
    const answers = sheetIds.map(id => this.checkProtectedWorksheet(id, strict, user, ruleId))
    return Math.max(ProtectionResult.NOTHING, ...answers) as ProtectionResult
  }

  checkProtectedCoords(
    sheetId: string,
    cells: readonly Readonly<Coord>[],
    user: UserInfo,
    options?: ProtectionOptions,
  ): ProtectionResult {
    const isAllowed = (rule: ProtectionRule) =>
      cells.every(({ row, col }) => rule.isCoordsAllowed(row, col))
    return this.checkProtection(isAllowed, sheetId, user, options)
  }

  checkProtectedInsertable(
    sheetId: string,
    axis: Axis,
    index: number,
    user: UserInfo,
    options?: ProtectionOptions,
  ): ProtectionResult {
    return this.checkProtection(rule => rule.isInsertable(axis, index), sheetId, user, options)
  }

  validateRuleCommand(command: RuleCommand, user: UserInfo): ProtectionResult {
    const { cmd, ruleId, rule, props } = command
    if (user.uid === unknownUser) return ProtectionResult.REJECT
    if (cmd === 'create_rule') {
      return rule ? this.validateRuleAction(rule, user) : ProtectionResult.REJECT
    }
    if (!user.canOrganize && !this.isGrantable(ruleId, user.uid, user.gids)) {
      return ProtectionResult.REJECT
    }
    if (cmd !== 'update_rule') return ProtectionResult.NOTHING
    const current = this.#find(ruleId)
    if (!current) return ProtectionResult.REJECT
    // Without its id: the rule as it is now counts like the others.
    return this.validateRuleAction({ ...current.toJSON(), ...props }, user)
  }

  /** Whoever protects something must be allowed to change it. */
  validateRuleAction(json: RuleJson, user: UserInfo, ruleId?: string): ProtectionResult {
    const { type, sheetId, range } = json
    if (type === 'worksheet') return this.checkProtectedWorksheet(sheetId, true, user, ruleId)
    // A rule whose range can't be read protects nothing, so it takes nothing from anybody.
    return this.checkProtectRefRange(parseRefRangeText(range) ?? [], sheetId, user, ruleId)
  }

  /**
   * Whether the rules let the user do a command and, where it is made of others, all of these. Organizers may change the
   * rules, but are bound by them here like everybody else.
   */
  validateCommand(
    command: FeatureJson,
    uid: number,
    gids: readonly number[],
    canOrganize: boolean,
  ): boolean {
    const waiting = [command]
    for (const one of waiting) {
      // Whoever sends commands may put anything into their lists.
      if (!isRecord(one)) return false
      if (one.cmd !== 'compound') {
        if (!this.#isAllowed(one, { uid, gids, canOrganize })) return false
        continue
      }
      if (!Array.isArray(one.actions)) return false
      for (const action of one.actions) waiting.push(action)
    }
    return true
  }

  #isAllowed(command: FeatureJson, user: UserInfo): boolean {
    const { cmd, id } = command
    // Unlike in `checkProtection`, rules hold for organizers, too, unless they name them.
    const rules = typeof id === 'string' ? this.getNonPermittedRules(id, user.uid, user.gids) : []
    if (!rules.every(rule => isCommandAllowed(rule, command))) return false
    if (!ruleCommands.has(String(cmd))) return true
    const answer = this.validateRuleCommand(command as unknown as RuleCommand, user)
    return answer !== ProtectionResult.REJECT
  }

  #find(ruleId: string | undefined): ProtectionRule | undefined {
    return ruleId === undefined ? undefined : this.getStore().find(ruleId)
  }
}
