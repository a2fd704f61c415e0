import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { isValueChanged } from '../../model/cells/value-change.ts'
import { isRichText } from '../../model/style/rich-text.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { SheetConstants } from '../../shared/constants.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import { type EditedValue, writeEdit } from './write-edit.ts'

/** How links look */
export const linkFont = { underline: true, color: SheetConstants.HYPER_LINK_COLOR }

/** What an edit was begun with */
export interface BegunEdit {
  readonly sheet: Sheet
  /** Changes the workbook of the cell, even if the grid shows another one when the edit ends */
  readonly action: WorkbookAction
  /** More than a cell where cells are merged */
  readonly range: SheetRange
  readonly isLink: boolean
  /** What the input held when the edit began. Empty where a first letter began it. */
  readonly original: EditedValue
}

/** Ends edits: brings the grid back to the sheet of the cell, and writes what was typed into it. */
export class EditEnding {
  readonly #grid: GridInstance
  #settled: Promise<void> = Promise.resolve()
  #back: Promise<void> = Promise.resolve()

  constructor(grid: GridInstance) {
    this.#grid = grid
  }

  /** Fulfilled when all edits that have ended are written, or have failed */
  get settled(): Promise<void> {
    return this.#settled
  }

  /** Fulfilled when the grid shows the sheet of the last edit again: a formula may have led to others. */
  get back(): Promise<void> {
    return this.#back
  }

  /** A dropped edit comes with its original value. */
  end(edit: BegunEdit, value: EditedValue, isDropped: boolean): Promise<void> {
    const ending = this.#end(edit, value, isDropped)
    const former = this.#settled
    this.#settled = ending.catch(() => {}).then(() => former)
    return ending
  }

  async #end(edit: BegunEdit, value: EditedValue, isDropped: boolean): Promise<void> {
    const { sheet, action, original, isLink } = edit
    const { sheetId } = sheet
    try {
      // Others may have removed it meanwhile.
      if (sheet.getWorkbook().getSheetById(sheetId) !== sheet) return
      // The grid may show another sheet, for a formula's references: it goes back for the next cell. Somebody who ends
      // the edit by leaving its sheet isn't brought back, because `grid.sheetId` is still that sheet's then.
      if (this.#grid.sheetId !== sheetId) {
        const returning = this.#grid.setActiveSheet(sheetId)
        this.#back = returning.catch(() => {})
        await returning
      }
      if (!isValueChanged(value, original)) return
      // A link's own look goes with the link.
      if (isLink && isRichText(value) && value.v.length === 1) value.removeStyle(linkFont)
      await writeEdit(this.#grid, action, sheet, edit.range.from, value)
    } finally {
      action.getUIBridge().onFinishEditing(sheetId, isDropped)
    }
  }
}
