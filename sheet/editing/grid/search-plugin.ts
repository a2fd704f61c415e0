import { partitionPoint } from '#common/partition-point.ts'
import { GridPlugin } from '../../grid/grid-plugin.ts'
import { HighlightCellBlocks } from '../../grid/plugins/highlight-blocks.ts'
import { getFrozenCount } from '../../grid/view/visible-lines.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import './search-plugin.css'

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
    const sheet = this.getSheet()
    const found = sheet ? this.getWorkbook()!.getSearchingResults(sheet.sheetId) : []
    this._cellHighlightHandler.showBlocks(found.length > 0 ? this.#listInView(sheet!, found) : [])
  }

  /**
   * `found` is sorted by row. It may have a hundred thousand cells, and is searched with each step of scrolling:
   * hence the binary search.
   */
  #listInView(sheet: Sheet, found: readonly Coord[]): Coord[] {
    const view = this.getView()
    const frozen = getFrozenCount(view.viewport, sheet, 'row')
    const first = Math.max(view.getFirstVisibleRow(), frozen)
    const inRows = (from: number, end: number) =>
      found.slice(
        partitionPoint(found, ({ row }) => row < from),
        partitionPoint(found, ({ row }) => row < end),
      )
    // Merged cells may begin above the first row in view and reach into it. What is found in them stands at their corner.
    const merged = sheet.getMergePlugin()?.getOverlap(sheet.getLineRange('row', first, first)) ?? []
    const reachingDown = merged
      .map(range => range.from)
      .filter(
        ({ row, col }) =>
          frozen <= row && row < first && inRows(row, row + 1).some(cell => cell.col === col),
      )
    return [...inRows(0, frozen), ...reachingDown, ...inRows(first, view.getLastVisibleRow() + 1)]
  }

  override destroy(): void {
    this._cellHighlightHandler.destroy()
  }
}
