import type { Sheet } from '../../cells/sheet.ts'
import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { FLUSH_TYPE } from '../../workbook/flush-type.ts'
import type { Workbook } from '../../workbook/workbook.ts'
import type { RuleJson } from './protection-rule.ts'
import { type RuleEvents, RuleManager } from './rule-manager.ts'
import type { RuleStore } from './rule-store.ts'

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

  init(): void {
    const { hooks } = this.wbController.workbook
    for (const [name, axis] of [
      ['Row', 'row'],
      ['Col', 'col'],
    ] as const) {
      hooks.add(
        `afterCreate${name}`,
        ({ sheetId }: Sheet, index: number, amount: number, reference?: number) =>
          this.onInsertRowCol(sheetId, axis, index, amount, reference),
      )
      hooks.add(`afterRemove${name}`, ({ sheetId }: Sheet, index: number, amount: number) =>
        this.onRemoveRowCol(sheetId, axis, index, amount),
      )
      hooks.add(`afterMove${name}`, ({ sheetId }: Sheet, sections: MoveSections) =>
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

  emit<Name extends keyof RuleEvents>(name: Name, ...args: RuleEvents[Name]): void {
    this.wbController.emit(name, ...args)
    this.refreshRules()
  }

  refreshRules(): void {
    this.wbController.workbook.notifyDataChange(FLUSH_TYPE.RULE)
  }

  onInsertRowCol(
    sheetId: string,
    axis: Axis,
    index: number,
    amount: number,
    reference?: number,
  ): void {
    this.getStore().onInsertRowCol(sheetId, axis, index, amount, reference)
    this.refreshRules()
  }

  onRemoveRowCol(sheetId: string, axis: Axis, index: number, amount: number): void {
    this.getStore().onRemoveRowCol(sheetId, axis, index, amount)
    this.refreshRules()
  }

  onMoveRowCol(sheetId: string, axis: Axis, sections: MoveSections): void {
    this.getStore().onMoveRowCol(sheetId, axis, sections)
    this.refreshRules()
  }
}
