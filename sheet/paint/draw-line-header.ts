/*
 * Paints one row or column header: its background and border, its label, and arrows where
 * neighbouring lines are hidden. The place in the rendered lines gives the bounds, while the index
 * found there decides the label, the filter colours and the arrows. Later steps paint over earlier
 * ones, so the background has to come first.
 */
import { CellBackDesc } from '../cell/cell-back-desc.ts'
import type { Axis } from '../range/coord.ts'
import { CELL_DEFAULTS, type HeaderColors } from '../shared/grid-look.ts'
import { columnIndexToLabel, rowIndexToLabel } from '../syntax/labels.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import { drawArrowSpreader } from './header-spreader.ts'
import type { RenderScene } from './render-scene.ts'
import type { RenderedLines } from './rendered-lines.ts'

export function drawLineHeader(
  drawer: CanvasDrawer,
  scene: RenderScene,
  lines: RenderedLines,
  place: number,
  colors: HeaderColors,
  isSelected: boolean,
): void {
  const { axis } = lines
  const index = lines.indices[place]!
  const { cellBound, clipBound } = lines.headers[place]!
  // Lines within the filter's range take their own pair of colours, and selection then picks one
  // of that pair.
  const fills = isFiltered(scene, axis, index) ? colors.filter : colors.normal
  // The line between headers and cells is drawn over both, last.
  const lineBound =
    axis === 'row'
      ? { ...cellBound, width: cellBound.width - 1 }
      : { ...cellBound, height: cellBound.height - 1 }
  const back = new CellBackDesc()
  back.setFill(isSelected ? fills.select : fills.fill)
  // Each header draws just the border towards the next one: the bottom for a row, the right for a
  // column.
  if (axis === 'row') back.setBottomBorder(CELL_DEFAULTS.BORDER_COLOR)
  else back.setRightBorder(CELL_DEFAULTS.BORDER_COLOR)
  drawer.drawCellBackground(back, clipBound)
  drawer.drawCellBorder(back, lineBound, clipBound)
  const label = axis === 'row' ? rowIndexToLabel(index) : columnIndexToLabel(index)
  drawer.drawHeaderText(label, cellBound, clipBound, colors.font)
  // The start is tried first, then the end. Both arrows show on a header with hidden lines on
  // either side.
  for (const isAtEnd of [false, true]) {
    if (hasArrow(scene, axis, index, isAtEnd)) {
      drawArrowSpreader(drawer, axis, isAtEnd, cellBound, clipBound, false)
    }
  }
}

function isFiltered({ filterPadding }: RenderScene, axis: Axis, index: number): boolean {
  if (!filterPadding) return false
  // Both ends belong to the range: with top 2 and bottom 5, the rows 2 to 5 count as filtered.
  const [top, left, bottom, right] = filterPadding.range
  return axis === 'row' ? top <= index && index <= bottom : left <= index && index <= right
}

/** Arrows point away from what is hidden: up, or left, where that follows the header's line. */
function hasArrow({ sheet }: RenderScene, axis: Axis, index: number, after: boolean): boolean {
  const hidden = sheet.getPlugin('orliHideRowCol')
  if (!hidden) return false
  if (axis === 'row') return after ? hidden.hasUpArrow(index) : hidden.hasDownArrow(index)
  return after ? hidden.hasLeftArrow(index) : hidden.hasRightArrow(index)
}
