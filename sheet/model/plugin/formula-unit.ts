import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { CrossChanges } from './cross-changes.ts'

/** Something other than a cell that has formulas: a rule, a chart or a link. It is told of changes. */
export interface FormulaUnit {
  getSheet(): Sheet
  /**
   * Lines came, or with a negative delta they went. New ones take their look from the line `reference`, and so tell
   * whether they join what stands above them or below.
   */
  notifyAlterGrid(
    axis: Axis,
    sheet: Sheet,
    index: number,
    delta: number,
    reference: number | undefined,
    changes: CrossChanges,
  ): void
  notifyMove(axis: Axis, sheet: Sheet, sections: MoveSections, changes: CrossChanges): void
  /** A sheet that the formulas may name is called otherwise now. */
  notifyRename(oldName: string, newName: string, changes: CrossChanges): void
  /** Cells were moved. What `keepMovingPart` asks for is said at `changeFormulaRange`. */
  notifyMoveFormulaRange(
    source: CellRangeRef,
    target: CellRangeRef,
    keepMovingPart: boolean,
    changes: CrossChanges,
  ): void
  notifyRemoveFormulaRange(range: CellRangeRef, changes: CrossChanges): void
  /** Notes what the formulas read now, for an undo. */
  saveTexts(changes: CrossChanges): void
  /** A sheet that a formula names may exist now. */
  notifyRecalcUnknown(): void
  /** A sheet whose cells the formulas read was deleted. */
  notifyDeleteSheet(): void
}
