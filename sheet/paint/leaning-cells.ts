import type { CanvasDrawer } from './canvas-drawer.ts'
import { white } from './cell-layers.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import type { RenderScene } from './render-scene.ts'
import type { SheetBound } from './render-types.ts'
import { findShift, isSlanting } from './turned-text.ts'

/**
 * A cell whose text leans between lines at its sides: these lean with it, as in the heads of narrow
 * columns, and so does the fill. The cell stands on its lower edge and reaches over the cells
 * beside it.
 */
interface LeaningCell {
  readonly x: number
  readonly width: number
  /** px that its upper edge lies further right than its lower one */
  readonly shift: number
  readonly fill: string
  readonly left: string | null
  readonly right: string | null
  readonly top: string | null
}

/** The leaning cells of a row in one pane, from its start on. */
export interface LeaningRow {
  readonly y: number
  readonly height: number
  /** What shows of the row in the pane: no cell leans out of it. */
  readonly clip: SheetBound
  readonly cells: readonly LeaningCell[]
  /** The colours of upright cells, over which others lean. */
  readonly uprightFills: readonly { readonly bound: SheetBound; readonly fill: string }[]
}

/**
 * More of them in view are too small for anything to be read in them. They stay upright, as each has
 * an outline of its own to be drawn.
 */
const mostLeaning = 5000

/** Takes the upright lines away that lean instead. Cells beside them keep their own. */
export function findLeaningRows(scene: RenderScene): LeaningRow[] {
  const { rows, cols } = scene
  const found: LeaningRow[] = []
  if (scene.flattestSlant === undefined || countLeaning(scene) > mostLeaning) return found
  for (let rowPlace = 0; rowPlace < rows.count; rowPlace++) {
    for (const [from, to] of [
      [0, cols.fixedCount],
      [cols.fixedCount, cols.count],
    ] as const) {
      const row = from < to && readRow(scene, rowPlace, from, to)
      if (row) found.push(row)
    }
  }
  return found
}

function countLeaning({ infos }: RenderScene): number {
  let count = 0
  for (const info of infos) if (info && hasLeaningSides(info)) count++
  return count
}

function readRow(
  scene: RenderScene,
  rowPlace: number,
  from: number,
  to: number,
): LeaningRow | undefined {
  const cells: LeaningCell[] = []
  const add = (info: CellRenderInfo | undefined): void => {
    const cell = info && leanSides(scene, info)
    if (cell) cells.push(cell)
  }
  const beside = from === scene.cols.fixedCount ? scene.leaningIn[rowPlace] : undefined
  beside?.before.forEach(add)
  for (let place = from; place < to; place++) {
    if (!scene.merged.at(rowPlace, place)) add(scene.infoAt(rowPlace, place))
  }
  beside?.after.forEach(add)
  if (cells.length === 0) return undefined
  const { y, height } = scene.rows.headers[rowPlace]!.cellBound
  const clip = scene.findPaneRow(rowPlace, from)
  const uprightFills = []
  for (let place = from; place < to; place++) {
    const info = scene.contentAt(rowPlace, place)
    if (!info || info.foreInfo?.leansWithCell || info.backInfo.fill === white) continue
    const { x, width } = scene.cols.headers[place]!.clipBound
    uprightFills.push({ bound: { ...clip, x, width }, fill: info.backInfo.fill })
  }
  return { y, height, clip, cells, uprightFills }
}

function hasLeaningSides({ foreInfo, backInfo }: CellRenderInfo): boolean {
  return (
    isSlanting(foreInfo?.rotation ?? 0) &&
    Boolean(backInfo.borderLeftColor || backInfo.borderRightColor)
  )
}

function leanSides({ sheet }: RenderScene, info: CellRenderInfo): LeaningCell | undefined {
  if (!hasLeaningSides(info)) return undefined
  const { x, width, height } = info.cellBound
  const { backInfo } = info
  const { borderLeftColor: left, borderRightColor: right, borderTopColor: top, fill } = backInfo
  const { rotation } = info.foreInfo!
  info.foreInfo!.leansWithCell = true
  backInfo.setTopBorder(null)
  backInfo.setLeftBorder(null)
  backInfo.setRightBorder(null)
  const shift = findShift(rotation, height)
  // In a mirrored sheet letters still lean to the same side.
  return { x, width, shift: sheet.isRtl() ? -shift : shift, fill, left, right, top }
}

export function drawLeaningRows(
  drawer: CanvasDrawer,
  { gridColor }: RenderScene,
  rows: readonly LeaningRow[],
): void {
  for (const row of rows) {
    drawer.withClip(row.clip, () => {
      if (gridColor) clearGrid(drawer, row)
      drawFills(drawer, row)
      drawSides(drawer, row)
    })
    // It lies above the row.
    if (row.clip.y === row.y) drawLeaningTops(drawer, row, row.y)
  }
}

/** The upper lines at a place that isn't covered by headers. */
export function drawLeaningTops(
  drawer: CanvasDrawer,
  { clip, cells }: LeaningRow,
  y: number,
): void {
  for (const { x, width, shift, top } of cells) {
    const from = Math.max(x + shift, clip.x)
    const to = Math.min(x + shift + width, clip.x + clip.width)
    if (top && from < to) drawer.drawAxisLine(from, y, to, y, top)
  }
}

/**
 * The grid has no upright lines where these cells would stand, nor where they lean to. Upright cells
 * below them keep their colours.
 */
function clearGrid(drawer: CanvasDrawer, row: LeaningRow): void {
  const { context } = drawer
  const { y, height, clip, cells, uprightFills } = row
  context.save()
  context.beginPath()
  for (const cell of cells) {
    context.rect(cell.x, y, cell.width, height)
    if (cell.fill === white) addOutline(context, row, cell)
  }
  context.clip()
  drawer.fillBound(clip, white)
  for (const { bound, fill } of uprightFills) drawer.fillBound(bound, fill)
  context.restore()
}

function drawFills({ context }: CanvasDrawer, row: LeaningRow): void {
  for (const cell of row.cells) {
    if (cell.fill === white) continue
    context.fillStyle = cell.fill
    context.beginPath()
    addOutline(context, row, cell)
    context.fill()
  }
}

function addOutline(
  context: CanvasRenderingContext2D,
  { y, height }: LeaningRow,
  { x, width, shift }: LeaningCell,
): void {
  context.moveTo(x, y + height)
  context.lineTo(x + shift, y)
  context.lineTo(x + shift + width, y)
  context.lineTo(x + width, y + height)
  context.closePath()
}

/** After all fills, as each reaches to the lines of the next cell. */
function drawSides(drawer: CanvasDrawer, { y, height, cells }: LeaningRow): void {
  const { context } = drawer
  const thickness = drawer.snapWidth(1)
  context.lineWidth = thickness
  const drawSide = (color: string | null, edge: number, shift: number): void => {
    if (!color) return
    const foot = edge - thickness / 2
    context.strokeStyle = color
    context.beginPath()
    context.moveTo(foot, y + height)
    context.lineTo(foot + shift, y)
    context.stroke()
  }
  let before: LeaningCell | undefined
  for (const cell of cells) {
    const { x, width, shift, left, right } = cell
    // Drawn twice, a slanting line would be thicker than others.
    const isDrawn = before?.right && before.shift === shift && before.x + before.width === x
    if (!isDrawn) drawSide(left, x, shift)
    drawSide(right, x + width, shift)
    before = cell
  }
}
