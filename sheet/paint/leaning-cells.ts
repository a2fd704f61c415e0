import { white } from './cell-layers.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import { isMergedStart, type MergedCellInfo } from './merged-areas.ts'
import type { CellBeside, RenderScene } from './render-scene.ts'
import type { SheetBound } from './render-types.ts'
import { findShift, isSlanting } from './turned-text.ts'

/**
 * A cell whose text leans between lines at its sides: these lean with it, as in the heads of narrow
 * columns, and so does the fill. The cell stands on its lower edge and reaches over the cells
 * beside it.
 */
export interface LeaningCell extends SheetBound {
  /** px that its upper edge lies further right than its lower one */
  readonly shift: number
  readonly fill: string
  readonly left: string | null
  readonly right: string | null
  readonly top: string | null
}

/** Leaning cells of the same rows in one pane, from the start of the sheet on. */
export interface LeaningRow {
  /** What shows of these rows in the pane: no cell leans out of it. */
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
      if (from < to) found.push(...readRow(scene, rowPlace, from, to))
    }
  }
  return found
}

function countLeaning({ infos }: RenderScene): number {
  let count = 0
  for (const info of infos) if (info && hasLeaningSides(info)) count++
  return count
}

/** One for the cells of the row alone, and others for those that are merged with cells below. */
function readRow(scene: RenderScene, rowPlace: number, from: number, to: number): LeaningRow[] {
  const { cols, merged } = scene
  const cellsByEnd = new Map<number, LeaningCell[]>()
  const add = (cell: LeaningCell | undefined, endPlace = rowPlace): void => {
    if (!cell) return
    const cells = cellsByEnd.get(endPlace)
    if (cells) cells.push(cell)
    else cellsByEnd.set(endPlace, [cell])
  }
  const addBeside = ({ info, area }: CellBeside): void => {
    if (area) add(leanMerged(scene, info, area), area.endRowIndex)
    else add(leanSides(scene, info))
  }
  const beside = from === cols.fixedCount ? scene.leaningIn[rowPlace] : undefined
  beside?.before.forEach(addBeside)
  for (let place = from; place < to; place++) {
    const area = merged.at(rowPlace, place)
    const info = scene.infoAt(rowPlace, place)
    if (!info) continue
    if (!area) add(leanSides(scene, info))
    else if (isMergedStart(area, rowPlace, place)) {
      add(leanMerged(scene, info, area), area.endRowIndex)
    }
  }
  beside?.after.forEach(addBeside)
  return Array.from(cellsByEnd, ([endPlace, cells]) => ({
    clip: scene.findPaneRows(from, rowPlace, endPlace),
    cells,
    uprightFills: listUprightFills(scene, rowPlace, endPlace, from, to),
  }))
}

function listUprightFills(
  scene: RenderScene,
  firstRow: number,
  lastRow: number,
  from: number,
  to: number,
): LeaningRow['uprightFills'] {
  const fills = []
  for (let rowPlace = firstRow; rowPlace <= lastRow; rowPlace++) {
    const { y, height } = scene.rows.headers[rowPlace]!.clipBound
    for (let place = from; place < to; place++) {
      const info = scene.contentAt(rowPlace, place)
      if (!info || info.foreInfo?.leansWithCell || info.backInfo.fill === white) continue
      const { x, width } = scene.cols.headers[place]!.clipBound
      fills.push({ bound: { x, y, width, height }, fill: info.backInfo.fill })
    }
  }
  return fills
}

function hasLeaningSides(
  { foreInfo, backInfo }: CellRenderInfo,
  right = backInfo.borderRightColor,
): boolean {
  return isSlanting(foreInfo?.rotation ?? 0) && Boolean(backInfo.borderLeftColor || right)
}

/** Of a merged cell, the whole leans, and the lines are those of the cells at its edges. */
function leanMerged(
  scene: RenderScene,
  info: CellRenderInfo,
  area: MergedCellInfo,
): LeaningCell | undefined {
  const { startRow, endCol, startRowIndex, endRowIndex, startColIndex, endColIndex } = area
  // What is drawn on the right may be the grid line, which merged cells have as their own.
  const [, right = null] = scene.sheet.getComputedCellStyle(startRow, endCol).getBorder().b ?? []
  const cell = leanSides(scene, info, right)
  if (!cell) return undefined
  for (let rowPlace = startRowIndex; rowPlace <= endRowIndex; rowPlace++) {
    for (let place = startColIndex; place <= endColIndex; place++) {
      const edge = scene.infoAt(rowPlace, place)
      if (edge) removeUprightLines(edge)
    }
  }
  return cell
}

function leanSides(
  { sheet }: RenderScene,
  info: CellRenderInfo,
  right = info.backInfo.borderRightColor,
): LeaningCell | undefined {
  if (!hasLeaningSides(info, right)) return undefined
  const { foreInfo, textBound, backInfo } = info
  const { borderLeftColor: left, borderTopColor: top, fill } = backInfo
  foreInfo!.leansWithCell = true
  removeUprightLines(info)
  const shift = findShift(foreInfo!.rotation, textBound.height)
  // In a mirrored sheet letters still lean to the same side.
  return { ...textBound, shift: sheet.isRtl() ? -shift : shift, fill, left, right, top }
}

function removeUprightLines({ backInfo }: CellRenderInfo): void {
  backInfo.setTopBorder(null)
  backInfo.setLeftBorder(null)
  backInfo.setRightBorder(null)
}
