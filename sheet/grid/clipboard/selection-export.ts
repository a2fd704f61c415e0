import { beginCopy } from '#common/copying/slow-copy.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { findPlatform, isAndroid } from '../../shared/platform.ts'
import type { GridInstance } from '../grid-instance.ts'
import { ClipboardTableExport } from './clipboard-table-export.ts'
import { listWholeAxes, seekUsedPart } from './cut-to-used.ts'
import { type CopiedDrawing, withDrawnColumn } from './drawing-places.ts'
import { SelectedDrawings } from './selected-drawings.ts'

export interface CopiedContent {
  readonly text: string
  readonly html: string | undefined
  readonly sheet: Sheet
  /** Undefined for a drawing. */
  readonly range?: SheetRange
  readonly isCut: boolean
}

type CopySteps = Iterator<unknown, CopiedContent>

/** The steps are what is left of a copy that takes longer than its event, or waits for cells that still load. */
export type BegunCopy = CopiedContent | CopySteps | Promise<CopySteps>

/** Writes the selected drawing, or else cells with their drawings, as other programs take them. */
export class SelectionExport {
  readonly #grid: GridInstance
  readonly #drawings: SelectedDrawings

  constructor(grid: GridInstance) {
    this.#grid = grid
    this.#drawings = new SelectedDrawings(grid)
  }

  /**
   * Gets the drawings among the cells ready. They have to be when somebody copies: some browsers take nothing after the
   * event.
   */
  prepare(sheet: Sheet, range: SheetRange): void {
    void this.#drawings.find(sheet, range)
  }

  /** Null where there is nothing to copy. */
  begin(sheet: Sheet, range: SheetRange | null, isCut: boolean): BegunCopy | null {
    const html = this.#grid.getPlugin('orliDrawingController')?.exportActiveDrawing()
    // Android takes nothing without a text.
    if (html) return { text: isAndroid ? ' ' : '', html, sheet, isCut }
    if (!range) return null
    const whole = this.#grid.getUIBridge().untilWhole()
    const lastRow = Math.max(range.from.row, range.to.row)
    const hasAllRows = listWholeAxes(sheet, range).includes('row')
    // The range goes on among the rows that still load.
    if (whole && (hasAllRows || lastRow >= sheet.getDataModel().getRowLength())) {
      return this.#writeLater(whole, sheet, range)
    }
    const drawings = this.#drawings.find(sheet, range)
    return drawings instanceof Promise
      ? drawings.then(found => this.#write(sheet, range, isCut, found))
      : beginCopy(this.#write(sheet, range, isCut, drawings))
  }

  /**
   * Waits for the whole workbook, which takes the place of the one with its top alone. Nothing is cut: only workbooks that
   * can't be changed begin with their top.
   */
  async #writeLater(whole: Promise<void>, top: Sheet, range: SheetRange): Promise<CopySteps> {
    const { sheetId } = top
    const wanted = range.clone().normalize()
    const axes = listWholeAxes(top, wanted)
    await whole
    const sheet = this.#grid.getDataBridge()?.getWorkbook().getSheetById(sheetId)
    if (!sheet) throw new Error(`The sheet ${sheetId} is gone.`)
    // Whole columns have got more rows.
    for (const axis of axes) wanted.to[axis] = sheet.countLines(axis) - 1
    return this.#write(sheet, wanted, false, await this.#drawings.find(sheet, wanted))
  }

  *#write(
    sheet: Sheet,
    range: SheetRange,
    isCut: boolean,
    drawings: readonly CopiedDrawing[],
  ): CopySteps {
    const used = yield* seekUsedPart(sheet, range)
    const copied = new ClipboardTableExport(sheet, withDrawnColumn(sheet, used, drawings), {
      newline: findPlatform(navigator) === 'windows' ? '\r\n' : '\n',
      baseUrl: this.#grid.getUIBridge().getBaseAppURL(),
      drawings,
    })
    return { ...(yield* copied.write()), sheet, range, isCut }
  }
}
