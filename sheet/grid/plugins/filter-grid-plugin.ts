import { HighlightRange } from '../../range/highlight-range.ts'
import { GridPlugin } from '../grid-plugin.ts'

/** Frames the cells that the sheet's filter is about. In history mode, as in the viewer, it has neither frame nor buttons. */
export class FilterGridPlugin extends GridPlugin {
  static override readonly pluginName = 'orliFilter'

  override initHook(): void {
    this.hot.addHook('beforeRefreshSelections', () => {
      const filters = this.getWorkbook()?.isHistoryMode()
        ? undefined
        : this.getSheet()?.getFilterPlugin()
      const range = filters?.getActiveFilterJSON()?.range
      this.hot.selections.filter.cellRange = range ? new HighlightRange(...range) : null
    })
  }
}
