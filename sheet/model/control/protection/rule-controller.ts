/*
 * Ties the protection rules of a workbook to its life: line hooks pass inserted, removed and moved
 * lines on to the rule store, and each change ends in a notification that the rules differ.
 * Changes made through the inherited methods are also announced as events on the workbook's
 * controller. A removal takes two steps, as what the rules lose must be announced before the lines
 * go and the store is adapted only afterwards.
 */
import { type Axis, axes } from '../../../range/coord.ts'
import type { MoveSections } from '../../../range/move-sections.ts'
import type { Sheet } from '../../cells/sheet.ts'
import { getLineHook } from '../../plugin/line-hooks.ts'
import type { RuleJson } from '../../workbook/access.ts'
import { FLUSH_TYPE } from '../../workbook/flush-type.ts'
import type { Workbook } from '../../workbook/workbook.ts'
import { type RuleEvents, RuleManager } from './rule-manager.ts'
import { RuleStore } from './rule-store.ts'

/** The controller of the workbook, on which changes are announced. */
interface RuleControllerOwner {
  readonly workbook: Workbook
  emit<Name extends keyof RuleEvents>(name: Name, ...args: RuleEvents[Name]): void
}

/** The protection of a workbook. Its rules follow the rows and columns that they protect. */
export class RuleController extends RuleManager {
  readonly wbController: RuleControllerOwner

  constructor(wbController: RuleControllerOwner) {
    super()
    this.wbController = wbController
  }

  /**
   * Until this has run, the rules stay where they are when lines change.
   */
  init(): void {
    const { hooks } = this.wbController.workbook
    for (const axis of axes) {
      hooks.add(
        getLineHook('afterCreate', axis),
        ({ sheetId }: Sheet, index: number, amount: number, reference?: number) =>
          this.onInsertRowCol(sheetId, axis, index, amount, reference),
      )
      hooks.add(
        getLineHook('beforeRemove', axis),
        ({ sheetId }: Sheet, index: number, amount: number) =>
          this.#keepForUndo(sheetId, axis, index, amount),
      )
      hooks.add(
        getLineHook('afterRemove', axis),
        ({ sheetId }: Sheet, index: number, amount: number) =>
          this.onRemoveRowCol(sheetId, axis, index, amount),
      )
      hooks.add(getLineHook('afterMove', axis), ({ sheetId }: Sheet, sections: MoveSections) =>
        this.onMoveRowCol(sheetId, axis, sections),
      )
    }
  }

  getStore(): RuleStore {
    return this.wbController.workbook.getRuleStore()
  }

  list(): RuleJson[] {
    return this.getStore().toJSON()
  }

  /**
   * The inherited `create`, `update` and `delete` report through here, so they refresh too. The
   * line handlers below refresh without an event.
   */
  emit<Name extends keyof RuleEvents>(name: Name, ...args: RuleEvents[Name]): void {
    this.wbController.emit(name, ...args)
    this.refreshRules()
  }

  refreshRules(): void {
    this.wbController.workbook.notifyDataChange(FLUSH_TYPE.RULE)
  }

  onInsertRowCol(...args: Parameters<RuleStore['onInsertRowCol']>): void {
    this.getStore().onInsertRowCol(...args)
    this.refreshRules()
  }

  onRemoveRowCol(...args: Parameters<RuleStore['onRemoveRowCol']>): void {
    this.getStore().onRemoveRowCol(...args)
    this.refreshRules()
  }

  onMoveRowCol(...args: Parameters<RuleStore['onMoveRowCol']>): void {
    this.getStore().onMoveRowCol(...args)
    this.refreshRules()
  }

  /**
   * An undo brings removed lines back, but not what a rule protected there. So it is told of the rules
   * before they change, and restores them once the lines are there again.
   */
  #keepForUndo(sheetId: string, axis: Axis, index: number, amount: number): void {
    // `listOf` returns a new array, so deleting a rule inside the loop skips none of the others.
    for (const rule of this.getStore().listOf(sheetId)) {
      const props = rule.getProps()
      // The trial runs on a copy, since the rule itself must keep its range until the lines are
      // gone. The type comes from an existing rule, so a copy is always made.
      const rest = RuleStore.createRule(rule.toJSON())!
      if (!rest.onRemoveRowCol(axis, index, amount)) {
        // Announced here with its range still whole; the store would later drop it without any
        // event.
        this.delete(rule.id)
        continue
      }
      // Plays removal and undo through: B3:B10 without the two rows at index 5 is B3:B8, and
      // putting two back there gives B3:B10 again, so nothing needs to be announced.
      rest.onInsertRowCol(axis, index, amount)
      const isRestored = String(rest.getRangeText()) === String(props.range)
      if (!isRestored) this.emit('updateRule', rule.id, props, props)
    }
  }
}
