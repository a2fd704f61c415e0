/*
 * Collects, for each row in view, the cells in scrolled columns out of view that slant far enough
 * to reach into it, and leaves them in the scene's `leaningIn` under the row's place. Single cells
 * come first, found by walking outwards from both edges as far as the flattest slant reaches;
 * merged ones are added later and the lists sorted again. `readRow` puts those before the view
 * ahead of the cells in view and the others behind them, so both lists must run from the start of
 * the sheet on.
 */
import type { Sheet } from '../model/cells/sheet.ts'
import { applyPivot, createBackInfo, createTextInfo } from './cell-descs.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import { longestLine } from './layout-cell.ts'
import { layoutInWidth } from './layout-in-width.ts'
import { findMergedRanges, listParts, type MergedCellInfo, placeMerged } from './merged-areas.ts'
import type { CellBeside, RenderScene } from './render-scene.ts'
import type { SheetBound } from './render-types.ts'
import { findShift, isSlanting, keepStart } from './turned-text.ts'

/** Cells that one render looks at. Only a sheet of the narrowest columns has more of them within reach. */
const mostAsked = 5000
/** Columns that are looked at on either side of the view: `mostAsked` allows no more cells in a single row. */
const mostColumns = 5000

/** A scrolled column out of view. */
interface ColumnBeside {
  readonly col: number
  readonly x: number
  readonly width: number
  /** px between it and the view */
  readonly gap: number
}

/** Both from the start of the sheet on */
interface ColumnsBeside {
  readonly before: readonly ColumnBeside[]
  readonly after: readonly ColumnBeside[]
}

/** Finds the cells beside the view whose slanting texts, and sides, reach into it. */
export function findCellsLeaningIn(scene: RenderScene): void {
  const { sheet, rows, cols, flattestSlant, leaningIn } = scene
  leaningIn.length = 0
  // Without a scrolled column in view there is no header at `fixedCount`, which the steps below
  // read unchecked.
  if (flattestSlant === undefined || cols.count === cols.fixedCount) return
  // The reach for the full height of the rows in view, as a merged cell may span several of them.
  // Each row then narrows it to its own height.
  const beside = findColumnsBeside(scene, findShift(flattestSlant, rows.end - rows.start))
  const columns = [...beside.before, ...beside.after]
  let asked = 0
  for (let rowPlace = 0; rowPlace < rows.count; rowPlace++) {
    const row = rows.indices[rowPlace]!
    const reach = findShift(flattestSlant, rows.sizeOf(row))
    const { y, height } = rows.headers[rowPlace]!.cellBound
    for (const { col, x, width, gap } of columns) {
      // The order matters: only cells within reach are counted, so farther ones don't use up the
      // allowance, and no more styles are looked up once it is spent.
      if (gap >= reach || asked++ > mostAsked || !isSlantingCell(sheet, row, col)) continue
      // Left to `addMergedCells`, as their bounds may span more than this row and column.
      if (sheet.getMergePlugin()?.getMergedRange(row, col)) continue
      const area = { startRow: row, startCol: col, endRow: row, endCol: col }
      const clip = scene.findPaneRows(cols.fixedCount, rowPlace)
      addCell(scene, rowPlace, createInfo(scene, area, { x, y, width, height }, clip))
    }
  }
  addMergedCells(scene, beside)
}

/**
 * Walks away from the view on both sides until the gap is as wide as `reach`. Columns without
 * width are left out, but the walk goes on past them.
 */
function findColumnsBeside({ sheet, cols }: RenderScene, reach: number): ColumnsBeside {
  // The walk to the left stops short of the fixed columns. With none fixed, -1 + 1 gives column 0.
  const firstScrolled = (cols.indices[cols.fixedCount - 1] ?? -1) + 1
  const edge = cols.start + cols.fixedSize
  const before: ColumnBeside[] = []
  const after: ColumnBeside[] = []
  let { x } = cols.headers[cols.fixedCount]!.cellBound
  for (let col = cols.indices[cols.fixedCount]! - 1; col >= firstScrolled; col--) {
    // Taken before `x` moves, so it counts from the column's right side. With the edge at 100 and
    // the first scrolled column in view at 90, a column of 60 px before that has a gap of 10, and
    // the next one 70.
    const gap = edge - x
    if (gap >= reach || before.length > mostColumns) break
    const width = cols.sizeOf(col)
    x -= width
    if (width > 0) before.push({ col, x, width, gap })
  }
  x = cols.end
  for (let col = cols.indices.at(-1)! + 1; col < sheet.countCols(); col++) {
    const gap = x - cols.end
    if (gap >= reach || after.length > mostColumns) break
    const width = cols.sizeOf(col)
    if (width > 0) after.push({ col, x, width, gap })
    x += width
  }
  return { before: before.reverse(), after }
}

/** These may be higher than any row, and belong to their first one in view. */
function addMergedCells(scene: RenderScene, { before, after }: ColumnsBeside): void {
  const { sheet, rows, cols } = scene
  const inView = cols.indices[cols.fixedCount]!
  // The first and last column of each side. A side without columns has no ends to read and gives
  // no range.
  const parts = [before, after].flatMap(part =>
    part.length > 0 ? [[part[0]!.col, part.at(-1)!.col] as const] : [],
  )
  for (const range of findMergedRanges(sheet, listParts(rows), parts)) {
    const area = placeMerged(range, rows, cols)
    const { startRow, startCol, endRow, endCol, startRowIndex, endRowIndex } = area
    const isDrawn = area.startColIndex <= area.endColIndex
    if (isDrawn || startRowIndex > endRowIndex || !isSlantingCell(sheet, startRow, startCol)) {
      continue
    }
    // Height of the merged cell's rows above its first one in view: the bound must start at its
    // real top, as the slant shifts it by its full height.
    const above = rows.sizeOfAll(startRow, rows.indices[startRowIndex]! - 1)
    const width = cols.sizeOfAll(startCol, endCol)
    // Columns out of view have no header, so the widths are summed from the nearest edge that is
    // known.
    const x =
      startCol < inView
        ? cols.headers[cols.fixedCount]!.cellBound.x - cols.sizeOfAll(startCol, inView - 1)
        : cols.end + cols.sizeOfAll(cols.indices.at(-1)! + 1, startCol - 1)
    const y = rows.headers[startRowIndex]!.cellBound.y - above
    const height = above + rows.sizeToEnd(startRowIndex, endRowIndex, endRow)
    const clip = scene.findPaneRows(cols.fixedCount, startRowIndex, endRowIndex)
    const info = createInfo(scene, area, { x, y, width, height }, clip)
    addCell(scene, startRowIndex, info, area)
  }
  // Merged cells were pushed behind the single ones. Rows that nothing leans into may have no
  // entry.
  for (const beside of scene.leaningIn) {
    beside?.before.sort(byPlace)
    beside?.after.sort(byPlace)
  }
}

const byPlace = (one: CellBeside, other: CellBeside): number =>
  one.info.textBound.x - other.info.textBound.x

/**
 * A rotation can also be 'stacked' or unset, and neither leans.
 */
function isSlantingCell(sheet: Sheet, row: number, col: number): boolean {
  const { rotation } = sheet.getComputedCellStyle(row, col).getAlignment()
  return typeof rotation === 'number' && isSlanting(rotation)
}

function addCell(
  { cols, leaningIn }: RenderScene,
  rowPlace: number,
  info: CellRenderInfo,
  area?: MergedCellInfo,
): void {
  leaningIn[rowPlace] ??= { before: [], after: [] }
  const { before, after } = leaningIn[rowPlace]
  // The first column after the view starts exactly at `cols.end`, so an equal `x` belongs to
  // `after`.
  const cells: CellBeside[] = info.textBound.x < cols.end ? before : after
  cells.push({ info, area })
}

type CellSpan = Pick<MergedCellInfo, 'startRow' | 'startCol' | 'endRow' | 'endCol'>

function createInfo(
  scene: RenderScene,
  area: CellSpan,
  bound: SheetBound,
  clip: SheetBound,
): CellRenderInfo {
  const { sheet } = scene
  const { startRow: row, startCol: col } = area
  const text = layoutInWidth(scene, row, col, area, longestLine)
  const foreInfo = createTextInfo(sheet, row, col, text)
  applyPivot(foreInfo, sheet, sheet.getCellProperty(row, col, 'pivot'))
  if (text) keepStart(foreInfo, text.block, bound)
  return {
    foreInfo,
    backInfo: createBackInfo(sheet, row, col),
    cellBound: bound,
    textBound: bound,
    borderBound: bound,
    textClipBound: clip,
  }
}
