import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossOutput } from '../../model/plugin/cross-changes.ts'
import type { MoveCommands } from '../../model/plugin/editing-plugins.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import type { MoveRecord } from '../../model/plugin/sheet-hooks.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { Axis } from '../../range/coord.ts'
import { createMoveSections } from '../../range/move-sections.ts'

type MoveArguments = Parameters<MoveCommands['moveRow']>

/** Lets two neighbouring blocks of rows, or of columns, change places. */
export class MovePlugin extends SheetPlugin implements MoveCommands {
  constructor(sheet: Sheet) {
    super(sheet, 'orliManualMove')
  }

  moveRow(...args: MoveArguments): void {
    this.#move('row', args)
  }

  moveCol(...args: MoveArguments): void {
    this.#move('col', args)
  }

  #move(axis: Axis, [start, amount1, wanted, isBackward, data]: MoveArguments): void {
    const { sheet } = this
    // Nothing moves beyond the sheet's end, where nobody would see it again.
    const amount2 = Math.min(wanted, sheet.countLines(axis) - start - amount1)
    if (amount2 <= 0) return
    const sections = createMoveSections(start, amount1, amount2, isBackward)
    // The listeners put in what an undo of this move needs. The undo gets it as its `data`.
    const collected: CrossOutput = {}
    const move = [sections, data as MoveRecord, collected] as const
    sheet.runHooks(getLineHook('beforeMove', axis), ...move)
    const cells = sheet.getDataModel()
    if (axis === 'row') cells.moveRow(start, amount1, amount2)
    else cells.moveCol(start, amount1, amount2)
    sheet.getHyperlinkModel().moveRowCol(axis, sections)
    sheet.runHooks(getLineHook('afterMove', axis), ...move)
    // An undo brings back the formulas as they were: a range may have lost lines to the move, and moving these back
    // wouldn't return them to it.
    const { cross } = (data ?? {}) as CrossOutput
    if (cross) sheet.controller.repairCrossData({ crossInfo: cross })
    sheet.notifyAlterGrid()
  }
}
