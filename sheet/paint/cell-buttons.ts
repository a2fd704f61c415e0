import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import {
  type DropdownButton,
  FilterDropdownButton,
  filterButtonSize,
  filterDropdownBound,
  ValidationDropdownButton,
} from '../cell/dropdown-buttons.ts'
import { foldRadius, pivotFoldButtonPosition } from '../cell/pivot-indent.ts'
import { HEADER_SELECT_FILL } from '../shared/grid-look.ts'
import { buttonRadius, disabledOpacity, drawFoldIcon } from './fold-icon.ts'
import { gridLineWidth } from './place-text.ts'
import type { SheetBound } from './render-types.ts'
import type { SharpCanvas } from './sharp-canvas.ts'

type Clip = SheetBound | null | undefined

/** px; it is half as high */
const arrowWidth = 6
/** px between the arrow of a list and the grid line at the cell's right edge */
const arrowMargin = 3

// Each button is painted over the cell's fill, so that it can be painted again when the pointer comes or
// goes, without the cell.

export function drawDropdown(
  painter: SharpCanvas,
  cellBound: SheetBound,
  textBound: SheetBound,
  button: DropdownButton,
  fill: string,
  clip: Clip,
): void {
  if (button instanceof FilterDropdownButton) {
    drawFilterDropdown(painter, cellBound, button, fill, clip)
  } else if (button instanceof ValidationDropdownButton) {
    drawValidationDropdown(painter, cellBound, textBound, button, fill, clip)
  }
}

export function drawFilterDropdown(
  painter: SharpCanvas,
  cellBound: SheetBound,
  button: FilterDropdownButton,
  fill: string,
  clip: Clip,
): void {
  const { x, y, width, height } = filterDropdownBound(cellBound)
  const box = { x: x - 0.5, y: y - 0.5, width: width + 1, height: height + 1 }
  painter.withClip(clip, () => {
    painter.fillRoundRect(box, buttonRadius, fill)
    painter.withOpacity(button.disabled ? disabledOpacity : 1, () => {
      painter.fillRoundRect(box, buttonRadius, button.getBgColor())
      if (button.isActive) drawFunnel(painter, x, y, button.getColor())
      else drawFilterLines(painter, x, y, button.getColor())
    })
  })
}

/** In px from the corner of the button, whose side is `filterButtonSize` */
function drawFunnel(painter: SharpCanvas, x: number, y: number, color: string): void {
  painter.fillPolygon(
    color,
    [x + 2, y + 2],
    [x + 11, y + 2],
    [x + 11, y + 3.68],
    [x + 7.14, y + 7.54],
    [x + 7.14, y + 10.36],
    [x + 6.5, y + 11],
    [x + 5.86, y + 11],
    [x + 5.86, y + 7.54],
    [x + 2, y + 3.68],
  )
}

/** Three lines, each shorter than the one above */
function drawFilterLines(painter: SharpCanvas, x: number, y: number, color: string): void {
  for (const [down, inset] of [
    [3.5, 2],
    [6.5, 3],
    [9.5, 4],
  ] as const) {
    painter.drawHorizontalLine(y + down, x + inset, x + filterButtonSize - inset, color)
  }
}

/** A small arrow at the middle of the text, which may lie above what is left of a merged cell. */
export function drawValidationDropdown(
  painter: SharpCanvas,
  cellBound: SheetBound,
  textBound: SheetBound,
  button: ValidationDropdownButton,
  fill: string,
  clip: Clip,
): void {
  const gridLine = cellBound.x + cellBound.width - gridLineWidth
  const x = gridLine - arrowMargin - arrowWidth
  const y = textBound.y + textBound.height / 2
  if (y <= cellBound.y) return
  painter.withClip(clip, () => {
    for (const color of [fill, button.getColor()]) {
      const half = arrowWidth / 2
      painter.fillPolygon(color, [x, y], [x + arrowWidth, y], [x + half, y + half])
    }
  })
}

export function drawPivotFold(
  painter: SharpCanvas,
  fore: CellForeDesc,
  textBound: SheetBound,
  fill: string,
  clip: Clip,
): void {
  const { fold, indent, valign, text } = fore
  if (!fold) return
  const textHeight = text?.getHeight() ?? 0
  const { x, y } = pivotFoldButtonPosition(textBound, indent, valign, textHeight)
  const { collapsed, disabled, hover = false } = fold
  painter.withClip(clip, () =>
    drawFoldIcon(painter, x, y, {
      size: 2 * foldRadius + 1,
      collapsed,
      disabled,
      color: findFoldColor(collapsed, hover),
      background: fill,
    }),
  )
}

function findFoldColor(collapsed: boolean, hover: boolean): string {
  if (collapsed) return hover ? 'rgb(86, 88, 90)' : 'rgba(86, 88, 90, 0.85)'
  return hover ? HEADER_SELECT_FILL : 'rgba(255, 255, 255, 0.85)'
}
