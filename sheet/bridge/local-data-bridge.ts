import type { Sheet } from '../model/cells/sheet.ts'
import {
  type LoadingHandle,
  type LoadingOptions,
  loadWorkbookAsync,
} from '../model/workbook/load-snapshot.ts'
import type { WorkbookSnapshot } from '../model/workbook/snapshot.ts'
import type { Workbook } from '../model/workbook/workbook.ts'
import type { SheetRange } from '../range/sheet-range.ts'
import { DataBridgeBase } from './data-bridge-base.ts'

/** The one door between a workbook and all that shows it. Here the workbook lives in the same page. */
export class LocalDataBridge extends DataBridgeBase {
  readonly #workbook: Workbook
  /** Until all sheets are there. */
  #loading: Promise<void> | undefined
  #wantedId: string | undefined

  constructor(workbook: Workbook) {
    super()
    this.#workbook = workbook
  }

  getWorkbook(): Workbook {
    return this.#workbook
  }

  /** The sheet that was asked for last, whether it is there or not. */
  getWantedSheet(): string | undefined {
    return this.#wantedId
  }

  async asyncInit(snapshot: WorkbookSnapshot, options: LoadingOptions): Promise<LoadingHandle> {
    const handle = loadWorkbookAsync(this.#workbook, snapshot, options)
    const end = (): void => {
      this.#loading = undefined
    }
    this.#loading = handle.loaded.then(end, end)
    return handle
  }

  /** A sheet that isn't there yet is shown as soon as it is, unless another one is asked for meanwhile. */
  async setCurrent(sheetId: string): Promise<void> {
    this.#wantedId = sheetId
    if (this.#loading) await this.#loading
    if (this.#wantedId === sheetId && this.#workbook.hasSheet(sheetId)) {
      this.#workbook.setCurrent(sheetId)
    }
  }

  /** Brings what these ranges show up to date. All is done at once, as drawing can't wait for the promise. */
  calcRenderRanges(sheetId: string, ranges: readonly SheetRange[]): Promise<void> {
    this.#workbook.getPivotTableManager().calcRenderRanges(sheetId, ranges)
    this.#workbook.getSheetById(sheetId)?.calcRenderRanges(ranges)
    return Promise.resolve()
  }

  setRenderHeights(
    sheetId: string,
    heights: readonly { row: number; col: number; height: number }[],
  ): Promise<void> {
    this.#workbook.getSheetById(sheetId)?.setRenderHeights(heights)
    return Promise.resolve()
  }

  /** Sheets that are gone are passed over. */
  async *iteratePrintSheet<Entry extends { readonly sheetId: string }>(
    entries: readonly Entry[],
  ): AsyncGenerator<[Sheet, Entry]> {
    for (const entry of entries) {
      const sheet = this.#workbook.getSheetById(entry.sheetId)
      if (sheet) yield [sheet, entry]
    }
  }
}
