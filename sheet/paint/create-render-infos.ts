/*
 * Fills the scene's list of cells to draw, row by row, with one entry for each pair of visible row
 * and column. The first drawn cell of a merge stands for all of it, its other edge cells carry
 * only lines, and cells inside get an empty entry. Bounds are built from the headers, and texts
 * are taken from a list in the same order, so both must be there before. The drawing layers then
 * read the entries by position.
 */
import { CellBackDesc } from '../cell/cell-back-desc.ts'
import { adjustMergedBackInfo, createBackInfo, createForeInfo } from './cell-descs.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import { makeRoomForText } from './fit-text.ts'
import type { DrawnText } from './layout-cell.ts'
import { isMergedEdge, isMergedStart, type MergedCellInfo } from './merged-areas.ts'
import type { RenderScene } from './render-scene.ts'
import type { SheetBound } from './render-types.ts'
import { keepStart } from './turned-text.ts'

/** Works out where every cell is, and how it looks. The headers have their places already. */
export function createRenderInfos(scene: RenderScene): void {
  const { rows, cols, merged, texts, infos } = scene
  infos.length = 0
  for (let rowPlace = 0; rowPlace < rows.count; rowPlace++) {
    for (let colPlace = 0; colPlace < cols.count; colPlace++) {
      const area = merged.at(rowPlace, colPlace)
      // Each turn adds exactly one entry, `undefined` included, so the length is the index of the
      // current cell: with 4 columns, row place 2 and column place 1 give 9. Leaving an entry out
      // would shift all later texts and the lookups by `merged.atIndex`.
      const text = texts[infos.length] ?? null
      if (!area) infos.push(createCellInfo(scene, rowPlace, colPlace, text))
      else if (isMergedStart(area, rowPlace, colPlace)) {
        infos.push(createMergedInfo(scene, rowPlace, colPlace, area, text))
      } else if (isMergedEdge(area, rowPlace, colPlace)) {
        infos.push(createEdgeInfo(scene, rowPlace, colPlace, area))
      } else infos.push(undefined)
    }
  }
}

function createCellInfo(
  scene: RenderScene,
  rowPlace: number,
  colPlace: number,
  text: DrawnText | null,
): CellRenderInfo {
  const row = scene.rows.indices[rowPlace]!
  const col = scene.cols.indices[colPlace]!
  const backInfo = createBackInfo(scene.sheet, row, col)
  // The fill is passed on because a validation button is drawn differently on a dark ground.
  const foreInfo = createForeInfo(scene, row, col, text, backInfo.fill)
  const bound = findOwnBound(scene, rowPlace, colPlace)
  makeRoomForText(foreInfo, bound.width)
  if (text) keepStart(foreInfo, text.block, bound)
  return {
    foreInfo,
    backInfo,
    cellBound: bound,
    textBound: bound,
    borderBound: bound,
    clipBound: findClipBound(scene, rowPlace, colPlace, bound),
    textClipBound: undefined,
  }
}

/** The text, fill and marks of a merged cell belong to the first of its cells that is drawn. */
function createMergedInfo(
  scene: RenderScene,
  rowPlace: number,
  colPlace: number,
  area: MergedCellInfo,
  text: DrawnText | null,
): CellRenderInfo {
  const { sheet, rows, cols } = scene
  const { startRow, startCol, endRow, endCol } = area
  const row = rows.indices[rowPlace]!
  const col = cols.indices[colPlace]!
  const backInfo = createBackInfo(sheet, startRow, startCol)
  const foreInfo = createForeInfo(scene, startRow, startCol, text, backInfo.fill)
  // Has to follow `createBackInfo`, as it replaces all four lines of the first cell with those at
  // the edges of the whole.
  adjustMergedBackInfo(scene, rowPlace, colPlace, area, backInfo)

  const borderBound = findOwnBound(scene, rowPlace, colPlace)
  const { x, y } = borderBound
  const width = cols.sizeToEnd(colPlace, area.endColIndex, endCol)
  const height = rows.sizeToEnd(rowPlace, area.endRowIndex, endRow)
  const cellBound = { x, y, width, height }
  // What lies before the first drawn cell is added to the text's box. With x 50, width 200 and 180
  // px before, the box begins at -130 and is 380 wide, so its right end stays at 250.
  const before = cols.sizeOfAll(startCol, col - 1)
  const above = rows.sizeOfAll(startRow, row - 1)
  const textBound = { x: x - before, y: y - above, width: width + before, height: height + above }
  makeRoomForText(foreInfo, textBound.width)
  if (text) keepStart(foreInfo, text.block, { width, height })
  return {
    foreInfo,
    backInfo,
    cellBound,
    textBound,
    borderBound,
    clipBound: findClipBound(scene, rowPlace, colPlace, cellBound),
    textClipBound: undefined,
  }
}

function createEdgeInfo(
  scene: RenderScene,
  rowPlace: number,
  colPlace: number,
  area: MergedCellInfo,
): CellRenderInfo {
  // Starts blank rather than from the sheet: the entry at the start of the merge already paints
  // the fill.
  const backInfo = new CellBackDesc()
  adjustMergedBackInfo(scene, rowPlace, colPlace, area, backInfo)
  const bound = findOwnBound(scene, rowPlace, colPlace)
  return {
    foreInfo: null,
    backInfo,
    cellBound: bound,
    textBound: bound,
    borderBound: bound,
    clipBound: findClipBound(scene, rowPlace, colPlace, bound),
    textClipBound: undefined,
  }
}

function findOwnBound({ rows, cols }: RenderScene, rowPlace: number, colPlace: number): SheetBound {
  const { y, height } = rows.headers[rowPlace]!.cellBound
  const { x, width } = cols.headers[colPlace]!.cellBound
  return { x, y, width, height }
}

/** The part that shows of a cell in the first scrolled row or column. */
function findClipBound(
  { rows, cols }: RenderScene,
  rowPlace: number,
  colPlace: number,
  bound: SheetBound,
): SheetBound | undefined {
  if (rowPlace !== rows.fixedCount && colPlace !== cols.fixedCount) return undefined
  const x = Math.max(bound.x, cols.headers[colPlace]!.clipBound.x)
  const y = Math.max(bound.y, rows.headers[rowPlace]!.clipBound.y)
  // Only the start moves, the far end stays: x 40 and width 90, with a header that shows from 60,
  // give x 60 and width 70.
  return { x, y, width: bound.x + bound.width - x, height: bound.y + bound.height - y }
}
