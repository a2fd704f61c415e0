import type { Sheet } from '../model/cells/sheet.ts'
import type { Axis } from '../range/coord.ts'
import { CellPaddingSet } from './cell-padding-set.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import type { DrawnText } from './layout-cell.ts'
import { MergedAreas, type MergedCellInfo } from './merged-areas.ts'
import type { RenderMode, SheetBound } from './render-types.ts'
import type { RenderedLines } from './rendered-lines.ts'
import { isSlanting } from './turned-text.ts'

export interface CellBeside {
  readonly info: CellRenderInfo
  /** of a merged cell */
  readonly area: MergedCellInfo | undefined
}

/** Cells that begin in a row beside the scrolled ones in view, from the start of the sheet on. */
interface CellsBeside {
  readonly before: CellBeside[]
  readonly after: CellBeside[]
}

/** What the steps of one render share: the cells that are drawn, by place, row after row. */
export class RenderScene {
  readonly merged: MergedAreas
  /** null where filters have no buttons */
  readonly filterPadding: CellPaddingSet | null
  /** Degrees from the horizontal; undefined in most workbooks, where no text slants. */
  readonly flattestSlant: number | undefined
  readonly texts: (DrawnText | null)[] = []
  /** Of a merged cell, its start and the cells at its edges have one: these draw its lines. The cells inside have none. */
  readonly infos: (CellRenderInfo | undefined)[] = []
  /** By the place of the row: cells out of view whose slanting texts reach into it. */
  readonly leaningIn: (CellsBeside | undefined)[] = []

  constructor(
    readonly sheet: Sheet,
    readonly mode: RenderMode,
    readonly gridColor: string | null,
    readonly rows: RenderedLines,
    readonly cols: RenderedLines,
  ) {
    this.flattestSlant = findFlattestSlant(sheet)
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

  /** What shows of some rows in the pane that the column belongs to. */
  findPaneRows(colPlace: number, firstRow: number, lastRow = firstRow): SheetBound {
    const { rows, cols } = this
    const { y } = rows.headers[firstRow]!.clipBound
    const last = rows.headers[lastRow]!.clipBound
    const edge = cols.start + cols.fixedSize
    const [x, end] = colPlace < cols.fixedCount ? [cols.start, edge] : [edge, cols.end]
    return { x, y, width: end - x, height: last.y + last.height - y }
  }

  /** As `infoAt`, but for any cell inside a merged one that of its start. */
  contentAt(rowPlace: number, colPlace: number): CellRenderInfo | undefined {
    if (rowPlace < 0 || colPlace < 0) return undefined
    const area = this.merged.at(rowPlace, colPlace)
    return area
      ? this.infoAt(area.startRowIndex, area.startColIndex)
      : this.infoAt(rowPlace, colPlace)
  }
}

function findFlattestSlant(sheet: Sheet): number | undefined {
  let flattest: number | undefined
  for (const { rotation } of sheet.getWorkbook().getStyleManager().getStyle('alignments')) {
    if (typeof rotation !== 'number' || !isSlanting(rotation)) continue
    flattest = Math.min(flattest ?? 90, Math.abs(rotation))
  }
  return flattest
}
