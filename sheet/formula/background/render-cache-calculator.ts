import type { Sheet } from '../../model/cells/sheet.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { TaskHandlerBase } from './task-handler.ts'

/** Works out the texts of cells before anyone sees them. */
export class RenderCacheCalculator extends TaskHandlerBase {
  readonly #workbook: Workbook

  constructor(workbook: Workbook) {
    super()
    this.#workbook = workbook
  }

  override hasTask(): boolean {
    return this.#findSheet() !== undefined
  }

  override *runTask(): Generator<unknown, void> {
    const cache = this.#findSheet()?.renderCache
    if (cache) yield* cache.calcNeedRenderCell()
  }

  /** The one that is shown comes first. */
  #findSheet(): Sheet | undefined {
    const hasWork = (sheet: Sheet | null) => Boolean(sheet?.renderCache?.getNeedRenderSize())
    const current = this.#workbook.getCurrentSheet()
    return current && hasWork(current) ? current : this.#workbook.listSheets().find(hasWork)
  }
}
