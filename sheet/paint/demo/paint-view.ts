import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { CanvasDrawer } from '../canvas-drawer.ts'
import type { RenderMode, SelectedArea } from '../render-types.ts'
import { SheetRenderer } from '../sheet-renderer.ts'

export interface ViewOptions {
  /** CSS px */
  readonly width: number
  readonly height: number
  /** device pixels for each CSS px */
  readonly ratio?: number
  readonly zoom?: number
  /** What is scrolled to. */
  readonly firstRow?: number
  readonly firstCol?: number
  /** How far the first row is scrolled out itself, px. */
  readonly shift?: number
  readonly mode?: RenderMode
  readonly selections?: readonly SelectedArea[]
}

/** Shows a part of a sheet as the grid does, without anything to scroll or select. */
export function paintView(
  canvas: HTMLCanvasElement,
  sheet: Sheet,
  options: ViewOptions,
): SheetRenderer {
  const { width, height, ratio = 1, zoom = 1, shift = 0, mode = 'history' } = options
  fitCanvas(canvas, width, height, ratio)
  const frozen = sheet.getFreezePlugin()
  const rows = listLines(sheet, 'row', frozen?.fixedRowsTop ?? 0, options.firstRow, height / zoom)
  const cols = listLines(
    sheet,
    'col',
    frozen?.fixedColumnsLeft ?? 0,
    options.firstCol,
    width / zoom,
  )
  for (const [top, bottom] of rows.parts) {
    for (const [left, right] of cols.parts) {
      sheet.calcRenderRanges([new SheetRange(top, left, bottom, right)])
    }
  }
  const scale = ratio * zoom
  const renderer = new SheetRenderer(
    new CanvasDrawer(canvas, { scale, rtl: sheet.isRtl() }),
    sheet,
    rows.indices,
    cols.indices,
    {
      includeHeader: mode !== 'print',
      mode,
      fixedRowIndex: rows.fixedIndex,
      fixedColIndex: cols.fixedIndex,
      bottomRightOffsetY: -shift,
    },
  )
  sheet.setRenderHeights(renderer.measureGrid())
  renderer.generateRenderInfo()
  renderer.drawAll(options.selections ?? [])
  return renderer
}

/** Sets the size only where it changes: each time it is set, the browser gets new memory for the canvas. */
function fitCanvas(canvas: HTMLCanvasElement, width: number, height: number, ratio: number): void {
  const [wide, high] = [Math.ceil(width * ratio), Math.ceil(height * ratio)]
  if (canvas.width !== wide) canvas.width = wide
  if (canvas.height !== high) canvas.height = high
  canvas.style.width = `${width}px`
  canvas.getContext('2d')!.resetTransform()
}

/** The visible lines: the frozen ones, then as many as fit. `parts` has the first and last line of both. */
function listLines(sheet: Sheet, axis: Axis, frozen: number, first = 0, room: number) {
  const isHidden = (index: number) =>
    axis === 'row' ? sheet.isHiddenRow(index) : sheet.isHiddenCol(index)
  const sizeOf = (index: number) =>
    axis === 'row' ? sheet.getRowHeight(index) : sheet.getColWidth(index)
  const indices: number[] = []
  for (let index = 0; index < frozen; index++) if (!isHidden(index)) indices.push(index)
  const fixedIndex = frozen > 0 ? indices.length - 1 : (false as const)
  const start = Math.max(first, frozen)
  let filled = axis === 'row' ? SheetConstants.COL_HEADER_HEIGHT : SheetConstants.ROW_HEADER_WIDTH
  for (const index of indices) filled += sizeOf(index)
  let last = start
  for (let index = start; index < sheet.countLines(axis) && filled < room; index++) {
    if (isHidden(index)) continue
    indices.push(index)
    filled += sizeOf(index)
    last = index
  }
  const parts: [number, number][] = [[start, last]]
  if (frozen > 0) parts.push([0, frozen - 1])
  return { indices, fixedIndex, parts }
}
