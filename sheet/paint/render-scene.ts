import type { Sheet } from '../model/cells/sheet.ts'
import type { Axis } from '../range/coord.ts'
import { CellPaddingSet } from './cell-padding-set.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import type { DrawnText } from './layout-cell.ts'
import { MergedAreas } from './merged-areas.ts'
import type { RenderMode } from './render-types.ts'
import type { RenderedLines } from './rendered-lines.ts'

/** What the steps of one render share: the cells that are drawn, by place, row after row. */
export class RenderScene {
  readonly merged: MergedAreas
  /** null where filters have no buttons */
  readonly filterPadding: CellPaddingSet | null
  readonly texts: (DrawnText | null)[] = []
  /** Nothing inside merged cells. */
  readonly infos: (CellRenderInfo | undefined)[] = []

  constructor(
    readonly sheet: Sheet,
    readonly mode: RenderMode,
    readonly gridColor: string | null,
    readonly rows: RenderedLines,
    readonly cols: RenderedLines,
  ) {
    this.merged = new MergedAreas(sheet, rows, cols)
    const range =
      mode === 'normal' ? sheet.getFilterPlugin()?.getActiveFilterJSON()?.range : undefined
    this.filterPadding = range ? CellPaddingSet.ofFilter(range, sheet.getMergePlugin()) : null
  }

  linesOf(axis: Axis): RenderedLines {
    return axis === 'row' ? this.rows : this.cols
  }

  infoAt(rowPlace: number, colPlace: number): CellRenderInfo | undefined {
    const { rows, cols, infos } = this
    const isDrawn = rowPlace >= 0 && colPlace >= 0 && rowPlace < rows.count && colPlace < cols.count
    return isDrawn ? infos[rowPlace * cols.count + colPlace] : undefined
  }

  /** Of a merged cell, what belongs to its start. */
  contentAt(rowPlace: number, colPlace: number): CellRenderInfo | undefined {
    if (rowPlace < 0 || colPlace < 0) return undefined
    const area = this.merged.at(rowPlace, colPlace)
    return area
      ? this.infoAt(area.startRowIndex, area.startColIndex)
      : this.infoAt(rowPlace, colPlace)
  }
}
