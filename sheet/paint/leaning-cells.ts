import { isDefined } from '#common/is-defined.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import type { RenderScene } from './render-scene.ts'
import type { SheetBound } from './render-types.ts'
import { findShift } from './turned-text.ts'

/**
 * A cell whose text leans between lines at its sides: these lean with it, as in the heads of narrow
 * columns, and so does the fill. The cell stands on its lower edge and reaches over the cells
 * beside it.
 */
export interface LeaningCell {
  readonly bound: SheetBound
  /** px that its upper edge lies further right than its lower one */
  readonly shift: number
  readonly fill: string
  readonly left: string | null
  readonly right: string | null
  readonly top: string | null
  /** The part that shows: all that the cells beside it in the same pane have. */
  readonly clip: SheetBound
}

/** Takes the upright lines away that lean instead, also where the cells beside have them. */
export function findLeaningCells(scene: RenderScene): LeaningCell[] {
  const { cols, infos } = scene
  const found = infos.map((info, at) => info && readLeaning(scene, info, at))
  found.forEach((leaning, at) => {
    if (!leaning) return
    const [rowPlace, colPlace] = [Math.floor(at / cols.count), at % cols.count]
    const { foreInfo, backInfo } = infos[at]!
    foreInfo!.leansWithCell = true
    backInfo.setTopBorder(null)
    backInfo.setLeftBorder(null)
    backInfo.setRightBorder(null)
    scene.infoAt(rowPlace, colPlace - 1)?.backInfo.setRightBorder(null)
    scene.infoAt(rowPlace, colPlace + 1)?.backInfo.setLeftBorder(null)
  })
  return found.filter(isDefined)
}

function readLeaning(
  { sheet, cols, merged }: RenderScene,
  { foreInfo, backInfo, cellBound, clipBound }: CellRenderInfo,
  at: number,
): LeaningCell | undefined {
  const rotation = foreInfo?.rotation ?? 0
  const { borderLeftColor: left, borderRightColor: right, borderTopColor: top, fill } = backInfo
  if (rotation % 90 === 0 || !(left || right)) return undefined
  const colPlace = at % cols.count
  if (merged.atIndex(at)) return undefined
  const edge = cols.start + cols.fixedSize
  const [start, end] = colPlace < cols.fixedCount ? [cols.start, edge] : [edge, cols.end]
  const { y, height } = clipBound ?? cellBound
  const shift = findShift(rotation, cellBound.height)
  return {
    bound: cellBound,
    // In a mirrored sheet letters still lean to the same side.
    shift: sheet.isRtl() ? -shift : shift,
    fill,
    left,
    right,
    top,
    clip: { x: start, y, width: end - start, height },
  }
}

export function drawLeaningCells(drawer: CanvasDrawer, cells: readonly LeaningCell[]): void {
  const { context } = drawer
  for (const { bound, shift, fill, clip } of cells) {
    const { x, y, width, height } = bound
    drawer.withClip(clip, () => {
      context.fillStyle = fill
      context.beginPath()
      context.moveTo(x, y + height)
      context.lineTo(x + shift, y)
      context.lineTo(x + shift + width, y)
      context.lineTo(x + width, y + height)
      context.fill()
    })
  }
  // After all fills, as each reaches to the lines of the next cell.
  const thickness = drawer.snapWidth(1)
  for (const [at, { bound, shift, left, right, top, clip }] of cells.entries()) {
    const { x, y, width, height } = bound
    const before = cells[at - 1]
    const isDrawn =
      before?.right && before.bound.y === y && before.bound.x + before.bound.width === x
    const drawSide = (color: string | null, foot: number) => {
      if (!color) return
      context.strokeStyle = color
      context.lineWidth = thickness
      context.beginPath()
      context.moveTo(foot - thickness / 2, y + height)
      context.lineTo(foot - thickness / 2 + shift, y)
      context.stroke()
    }
    drawer.withClip(clip, () => {
      // Drawn twice, a slanting line would be thicker than others.
      if (!isDrawn) drawSide(left, x)
      drawSide(right, x + width)
    })
    if (top) drawer.drawAxisLine(x + shift, y, x + shift + width, y, top)
  }
}
