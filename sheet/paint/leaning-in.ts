import type { Sheet } from '../model/cells/sheet.ts'
import { applyPivot, createBackInfo, createTextInfo } from './cell-descs.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import { longestLine } from './layout-cell.ts'
import { layoutInWidth } from './measure-texts.ts'
import type { RenderScene } from './render-scene.ts'
import { findShift, isSlanting, keepStart } from './turned-text.ts'

/** Cells that one render looks at. Only a sheet of the narrowest columns has more of them within reach. */
const mostAsked = 5000

/** Finds the cells beside the view whose slanting texts, and sides, reach into it. */
export function findCellsLeaningIn(scene: RenderScene): void {
  const { sheet, rows, cols, flattestSlant, leaningIn } = scene
  leaningIn.length = 0
  if (flattestSlant === undefined || cols.count === cols.fixedCount) return
  const firstScrolled = (cols.indices[cols.fixedCount - 1] ?? -1) + 1
  const first = cols.headers[cols.fixedCount]!.cellBound
  let asked = 0
  for (let rowPlace = 0; rowPlace < rows.count; rowPlace++) {
    const row = rows.indices[rowPlace]!
    const reach = findShift(flattestSlant, rows.sizeOf(row))
    const before: CellRenderInfo[] = []
    const after: CellRenderInfo[] = []
    let x = first.x
    for (let col = cols.indices[cols.fixedCount]! - 1; col >= firstScrolled; col--) {
      if (x + reach <= cols.start + cols.fixedSize || asked++ > mostAsked) break
      const width = cols.sizeOf(col)
      x -= width
      if (width > 0 && isSlantingCell(sheet, row, col)) {
        before.unshift(createInfo(scene, rowPlace, col, x, width))
      }
    }
    x = cols.end
    for (let col = cols.indices.at(-1)! + 1; col < sheet.countCols(); col++) {
      if (x - reach >= cols.end || asked++ > mostAsked) break
      const width = cols.sizeOf(col)
      if (width > 0 && isSlantingCell(sheet, row, col)) {
        after.push(createInfo(scene, rowPlace, col, x, width))
      }
      x += width
    }
    if (before.length > 0 || after.length > 0) leaningIn[rowPlace] = { before, after }
  }
}

function isSlantingCell(sheet: Sheet, row: number, col: number): boolean {
  const { rotation } = sheet.getComputedCellStyle(row, col).getAlignment()
  return (
    typeof rotation === 'number' &&
    isSlanting(rotation) &&
    !sheet.getMergePlugin()?.getMergedRange(row, col)
  )
}

function createInfo(
  scene: RenderScene,
  rowPlace: number,
  col: number,
  x: number,
  width: number,
): CellRenderInfo {
  const { sheet, rows, cols } = scene
  const row = rows.indices[rowPlace]!
  const { y, height } = rows.headers[rowPlace]!.cellBound
  const bound = { x, y, width, height }
  const text = layoutInWidth(scene, row, col, { endRow: row, endCol: col }, longestLine)
  const foreInfo = createTextInfo(sheet, row, col, text)
  applyPivot(foreInfo, sheet, sheet.getCellProperty(row, col, 'pivot'))
  if (text) keepStart(foreInfo, text.block, bound)
  return {
    foreInfo,
    backInfo: createBackInfo(sheet, row, col),
    cellBound: bound,
    textBound: bound,
    borderBound: bound,
    textClipBound: scene.findPaneRows(cols.fixedCount, rowPlace),
  }
}
