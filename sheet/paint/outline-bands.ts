import type { Sheet } from '../model/cells/sheet.ts'
import type { Axis } from '../range/coord.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import { drawGroupInfoArray } from './draw-outline.ts'
import {
  colGroupRenderInfo,
  type GroupLevel,
  outlineHeaderWidth,
  rowGroupRenderInfo,
} from './outline-levels.ts'
import type { RenderScene } from './render-scene.ts'
import type { RenderOptions, SheetBound } from './render-types.ts'
import type { RenderedLines } from './rendered-lines.ts'

/** The bands beside the row headers and above the column headers that show groups. */
export class OutlineBands {
  /** px, 0 where nothing is grouped */
  readonly width: number
  readonly height: number
  /** By the place of the line; one more at the end is for the header before the first line. */
  readonly #groups: Record<Axis, GroupLevel[][]> = { row: [], col: [] }

  /** Printed sheets have none. */
  constructor(sheet: Sheet, { mode, bandWidth, bandHeight }: RenderOptions) {
    const groups = mode === 'print' ? undefined : sheet.getGroupPlugin()
    this.width = groups ? (bandWidth ?? outlineHeaderWidth(groups.getMaxRowGroupLevel())) : 0
    this.height = groups ? (bandHeight ?? outlineHeaderWidth(groups.getMaxColGroupLevel())) : 0
  }

  draw(drawer: CanvasDrawer, { sheet, rows, cols }: RenderScene): void {
    const before = [-1]
    this.#groups.row = [
      ...rowGroupRenderInfo(sheet, rows.indices),
      ...rowGroupRenderInfo(sheet, before),
    ]
    this.#groups.col = [
      ...colGroupRenderInfo(sheet, cols.indices),
      ...colGroupRenderInfo(sheet, before),
    ]
    // Groups that begin with the first row have their button beside the column headers.
    this.#drawLines(drawer, rows, cols.headers[0]?.cellBound)
    this.#drawLines(drawer, cols, rows.headers[0]?.cellBound)
  }

  /** -1 is the header before the first line. */
  groupsAt(axis: Axis, place: number): readonly GroupLevel[] | null {
    return this.#groups[axis].at(place) ?? null
  }

  #drawLines(drawer: CanvasDrawer, { axis, headers }: RenderedLines, before?: SheetBound): void {
    const groups = this.#groups[axis]
    if (before) drawGroupInfoArray(drawer, axis, groups.at(-1)!, before)
    for (const [place, { cellBound, clipBound }] of headers.entries()) {
      const clip = clipBound === cellBound ? undefined : this.#findPart(axis, clipBound)
      drawGroupInfoArray(drawer, axis, groups[place]!, cellBound, clip)
    }
  }

  /** The part of the band beside a header. */
  #findPart(axis: Axis, { x, y, width, height }: SheetBound): SheetBound {
    return axis === 'row'
      ? { x: 0, y, width: this.width, height }
      : { x, y: 0, width, height: this.height }
  }
}
