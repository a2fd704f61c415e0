import { seenBrightness } from '#common/seen-brightness.ts'
import { CellBackDesc } from '../cell/cell-back-desc.ts'
import { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { FilterDropdownButton, ValidationDropdownButton } from '../cell/dropdown-buttons.ts'
import type { PivotCellMeta } from '../cell/pivot-cell-meta.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { DrawnText } from './layout-cell.ts'
import type { MergedCellInfo } from './merged-areas.ts'
import type { RenderScene } from './render-scene.ts'

/**
 * The fill of the conditional format, else of the cell, else of the pivot table. The cell's own lines count before
 * those of the pivot table.
 */
export function createBackInfo(sheet: Sheet, row: number, col: number): CellBackDesc {
  const back = new CellBackDesc()
  const pivotStyle = sheet.getCellProperty(row, col, 'pivot')?.style
  if (pivotStyle?.fill?.bg) back.setFill(`#${pivotStyle.fill.bg}`)
  if (pivotStyle?.border?.b) back.setBorder({ b: pivotStyle.border.b })
  back.setStyle(sheet.getComputedCellStyle(row, col), false)
  const bgColor = sheet.getCfStyle(row, col)?.bgColor
  if (bgColor) back.setFill(`#${bgColor}`)
  return back
}

/** The steps come in order: later ones win. */
export function createForeInfo(
  scene: RenderScene,
  row: number,
  col: number,
  text: DrawnText | null,
  fill: string,
): CellForeDesc {
  const { sheet, mode } = scene
  const cell = sheet.getCellModel(row, col)
  const fore = createTextInfo(sheet, row, col, text)
  if (mode !== 'print') {
    fore.setNotifyByMeta({
      comment: hasAny(cell?.properties?.comment),
      note: cell?.note,
      orliInvalid: sheet.getValidationPlugin()?.getCellInvalid(row, col),
    })
    addDropdown(fore, scene, row, col, fill)
  }
  applyPivot(fore, sheet, cell?.getProperty('pivot'))
  return fore
}

/** How a cell's text looks, wherever it is drawn. */
export function createTextInfo(
  sheet: Sheet,
  row: number,
  col: number,
  text: DrawnText | null,
): CellForeDesc {
  const style = sheet.getComputedCellStyle(row, col)
  const fore = new CellForeDesc(text?.block)
  fore.font = style.getFont()
  if (text) fore.setTextDesc(text.desc)
  fore.cfStyle = sheet.getCfStyle(row, col)
  fore.setAlignmentStyle(style.getAlignment())
  return fore
}

export function applyPivot(
  fore: CellForeDesc,
  sheet: Sheet,
  pivot: PivotCellMeta | null | undefined,
): void {
  if (!pivot) return
  if (pivot.indent > 0) fore.indent = pivot.indent
  if (pivot.foldBtn !== 'None') {
    const collapsed = pivot.foldBtn === 'Unfold'
    fore.fold = { collapsed, disabled: !canUsePivot(sheet, pivot), isMirrored: sheet.isRtl() }
  }
  if (pivot.style) fore.tableFont = pivot.style.font ?? null
}

function hasAny(comments: unknown): boolean {
  return Array.isArray(comments) && comments.length > 0
}

function addDropdown(
  fore: CellForeDesc,
  { sheet, mode, filterPadding }: RenderScene,
  row: number,
  col: number,
  fill: string,
): void {
  const pivot = sheet.getCellProperty(row, col, 'pivot')
  if (pivot) {
    if (mode === 'history' || pivot.filterBtn === 'None') return
    const isActive = pivot.filterBtn === 'Filtered'
    fore.dropdown = new FilterDropdownButton({ isActive, disabled: !canUsePivot(sheet, pivot) })
    return
  }
  // The heads of a filter are bold. Their buttons are drawn after all texts, by `drawHeaderButtons`.
  if (filterPadding?.has(row, col)) {
    fore.bold = true
    fore.dropdownPadding = FilterDropdownButton.getPadding()
    return
  }
  if (sheet.getValidationPlugin()?.hasDropdown(row, col)) {
    fore.dropdown = new ValidationDropdownButton({ isOnDark: isDark(fill) })
  }
}

/** Whether the buttons of the cell do something, and its text can be changed. */
export function canUsePivot(sheet: Sheet, { tableId }: PivotCellMeta): boolean {
  const workbook = sheet.getWorkbook()
  return (
    !workbook.isReadonly() &&
    workbook.isPivotTableEnabled() &&
    !(tableId && workbook.getPivotTableManager().isIncompatibleTable(tableId))
  )
}

/** Of 255 */
const middleBrightness = 128

/** `fill` is "#" and six digits. */
function isDark(fill: string): boolean {
  const rgb = Number.parseInt(fill.slice(1), 16)
  return seenBrightness(rgb >> 16, (rgb >> 8) & 0xff, rgb & 0xff) < middleBrightness
}

/** Their places in a `BorderList` */
const [topSide, rightSide, bottomSide, leftSide] = [0, 1, 2, 3] as const

/**
 * Gives one of several merged cells the lines at the edges of the whole, and none inside. On the right and below
 * the grid's line stands in for a missing one, as the fill of the whole covers the grid lines there.
 */
export function adjustMergedBackInfo(
  { sheet, gridColor, rows, cols }: RenderScene,
  rowPlace: number,
  colPlace: number,
  area: MergedCellInfo,
  back: CellBackDesc,
): void {
  const row = rows.indices[rowPlace]!
  const col = cols.indices[colPlace]!
  const { startRow, startCol, endRow, endCol } = area
  const sideOf = (r: number, c: number, side: number): string | null =>
    sheet.getComputedCellStyle(r, c).getBorder().b?.[side] || null
  back.setTopBorder(rowPlace === area.startRowIndex ? sideOf(startRow, col, topSide) : null)
  back.setLeftBorder(colPlace === area.startColIndex ? sideOf(row, startCol, leftSide) : null)
  back.setRightBorder(
    colPlace === area.endColIndex ? sideOf(row, endCol, rightSide) || gridColor : null,
  )
  back.setBottomBorder(
    rowPlace === area.endRowIndex ? sideOf(endRow, col, bottomSide) || gridColor : null,
  )
}
