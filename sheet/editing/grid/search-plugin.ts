import { GridPlugin } from '../../grid/grid-plugin.ts'
import { HighlightCellBlocks } from '../../grid/plugins/highlight-blocks.ts'
import type { Coord } from '../../model/range/coord.ts'
import './search-plugin.css'

/** A workbook that searches its sheets */
interface SearchableWorkbook {
  getSearchingResults?(sheetId: string): readonly Coord[] | undefined
}

/** Marks what a search has found on the sheet that is shown. */
export class SearchPlugin extends GridPlugin {
  static override readonly pluginName = 'orliSearch'

  readonly _cellHighlightHandler = new HighlightCellBlocks(this.hot, {
    className: 'orli-o-sh-search-result',
  })

  override initHook(): void {
    this.hot.addHook('afterRender', () => this.update())
  }

  update(): void {
    const { sheetId } = this.hot
    const workbook = this.getWorkbook() as SearchableWorkbook | undefined
    const hits = sheetId === undefined ? [] : workbook?.getSearchingResults?.(sheetId)
    this._cellHighlightHandler.showBlocks(hits ?? [])
  }

  override destroy(): void {
    this._cellHighlightHandler.destroy()
  }
}
