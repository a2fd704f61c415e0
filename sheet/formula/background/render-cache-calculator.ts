import type { Sheet } from '../../model/cells/sheet.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { TaskHandlerBase } from './task-handler.ts'

/** The missing texts of a sheet, one with each step. */
interface SheetTexts {
  readonly sheet: Sheet
  readonly steps: Iterator<unknown>
  /** The sheet that people saw when the work began */
  readonly shown: Sheet | null
}

/** Works out the texts of cells before anyone sees them. */
export class RenderCacheCalculator extends TaskHandlerBase {
  readonly #workbook: Workbook
  /** Kept from turn to turn, as finding out which texts are missing takes a walk through all cells. */
  #current: SheetTexts | undefined

  constructor(workbook: Workbook) {
    super()
    this.#workbook = workbook
  }

  override hasTask(): boolean {
    return this.#findTexts() !== undefined
  }

  override *runTask(): Generator<undefined, void> {
    const texts = this.#findTexts()
    while (texts && !texts.steps.next().done) yield
    this.#current = undefined
  }

  #findTexts(): SheetTexts | undefined {
    const shown = this.#workbook.getCurrentSheet()
    const { sheet, shown: formerShown } = this.#current ?? {}
    if (sheet && shown === formerShown && this.#workbook.hasSheet(sheet.sheetId)) {
      return this.#current
    }
    this.#current = this.#beginSheet(shown)
    return this.#current
  }

  /** The one that is shown comes first. */
  #beginSheet(shown: Sheet | null): SheetTexts | undefined {
    for (const sheet of [shown, ...this.#workbook.listSheets()]) {
      const cache = sheet?.renderCache
      if (!cache?.getNeedRenderSize()) continue
      return { sheet: sheet!, steps: cache.calcNeedRenderCell()[Symbol.iterator](), shown }
    }
    return undefined
  }
}
