/*
 * Paints the dropdown buttons on the first row of the sheet's filter and tells which cells have
 * one. Painting goes by places among the rendered lines, while `isFilterHeader` takes row and
 * column indices of the sheet, so the two kinds of number must not be mixed.
 */
import { FilterDropdownButton } from '../cell/dropdown-buttons.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import { drawFilterDropdown } from './cell-buttons.ts'
import type { RenderScene } from './render-scene.ts'

/** The buttons in the first row of the sheet's filter. */
export function drawHeaderButtons(drawer: CanvasDrawer, scene: RenderScene): void {
  const { rows, cols, filterPadding } = scene
  if (!filterPadding) return
  const [top, left, , right] = filterPadding.range
  const rowPlace = rows.placeOf(top)
  const last = cols.placeUpTo(right)
  // If no column of the filter is rendered, the first place comes after the last and the loop
  // doesn't run.
  for (let colPlace = cols.placeFrom(left); colPlace <= last; colPlace++) {
    drawHeaderButton(drawer, scene, rowPlace, colPlace, false)
  }
}

/** Each column of a merged header has its own. */
export function drawHeaderButton(
  drawer: CanvasDrawer,
  scene: RenderScene,
  rowPlace: number,
  colPlace: number,
  hover: boolean,
): void {
  const { sheet, rows, cols } = scene
  const info = scene.contentAt(rowPlace, colPlace)
  // Comes before the headers are read, which are taken to exist at these places.
  if (!info) return
  // The box comes from the row's and the column's headers, not from the cell's content, which a
  // merged header's columns may share.
  const { y, height } = rows.headers[rowPlace]!.cellBound
  const { x, width } = cols.headers[colPlace]!.cellBound
  // Conditions are kept by the sheet's column index, so the place is translated first. Without a
  // filter plugin the button shows as inactive.
  const isActive = sheet.getFilterPlugin()?.hasCondition(cols.indices[colPlace]!) ?? false
  const button = new FilterDropdownButton({ hover, isActive })
  drawFilterDropdown(drawer, { x, y, width, height }, button, info.backInfo.fill, info.clipBound)
}

/** Whether the cell has one of these buttons. */
export function isFilterHeader({ filterPadding }: RenderScene, row: number, col: number): boolean {
  if (!filterPadding) return false
  const [top, left, , right] = filterPadding.range
  return row === top && left <= col && col <= right
}
