import type { CanvasDrawer } from './canvas-drawer.ts'
import { white } from './cell-layers.ts'
import type { LeaningCell, LeaningRow } from './leaning-cells.ts'
import type { RenderScene } from './render-scene.ts'

export function drawLeaningRows(
  drawer: CanvasDrawer,
  { gridColor }: RenderScene,
  rows: readonly LeaningRow[],
): void {
  // Before all fills: merged cells lean over others of the same row.
  if (gridColor) for (const row of rows) drawer.withClip(row.clip, () => clearGrid(drawer, row))
  for (const row of rows) {
    drawer.withClip(row.clip, () => {
      drawFills(drawer, row)
      drawSides(drawer, row)
    })
    drawLeaningTops(drawer, row, row.clip.y)
  }
}

/**
 * The upper lines of cells that begin where the rows do, and aren't scrolled out. They lie above them, or
 * at `y` where headers cover that place.
 */
export function drawLeaningTops(
  drawer: CanvasDrawer,
  { clip, cells }: LeaningRow,
  y: number,
): void {
  for (const cell of cells) {
    const from = Math.max(cell.x + cell.shift, clip.x)
    const to = Math.min(cell.x + cell.shift + cell.width, clip.x + clip.width)
    if (cell.top && cell.y === clip.y && from < to) drawer.drawAxisLine(from, y, to, y, cell.top)
  }
}

/**
 * The grid has no upright lines where these cells would stand, nor where they lean to. Upright cells
 * below them keep their colours.
 */
function clearGrid(drawer: CanvasDrawer, { clip, cells, uprightFills }: LeaningRow): void {
  const { context } = drawer
  context.beginPath()
  for (const cell of cells) {
    context.rect(cell.x, cell.y, cell.width, cell.height)
    if (cell.fill === white) addOutline(context, cell)
  }
  context.clip()
  drawer.fillBound(clip, white)
  for (const { bound, fill } of uprightFills) drawer.fillBound(bound, fill)
}

function drawFills({ context }: CanvasDrawer, { cells }: LeaningRow): void {
  for (const cell of cells) {
    if (cell.fill === white) continue
    context.fillStyle = cell.fill
    context.beginPath()
    addOutline(context, cell)
    context.fill()
  }
}

function addOutline(
  context: CanvasRenderingContext2D,
  { x, y, width, height, shift }: LeaningCell,
): void {
  context.moveTo(x, y + height)
  context.lineTo(x + shift, y)
  context.lineTo(x + shift + width, y)
  context.lineTo(x + width, y + height)
  context.closePath()
}

/** After all fills, as each reaches to the lines of the next cell. */
function drawSides(drawer: CanvasDrawer, { cells }: LeaningRow): void {
  const { context } = drawer
  const thickness = drawer.snapWidth(1)
  context.lineWidth = thickness
  const drawSide = (
    color: string | null,
    edge: number,
    { y, height, shift }: LeaningCell,
  ): void => {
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
    if (!isDrawn) drawSide(left, x, cell)
    drawSide(right, x + width, cell)
    before = cell
  }
}
