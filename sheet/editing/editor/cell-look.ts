import { toCssColor } from '../../grid/clipboard/cell-css.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { applyFont } from './text/render-runs.ts'

const { DEFAULT_FONT_COLOR, DEFAULT_FONT_NAME, DEFAULT_FONT_SIZE } = SheetConstants

/** Gives the element the look of the cell over which it lies. The editor says which way its text runs. */
export function applyCellLook(element: HTMLElement, sheet: Sheet, { row, col }: Coord): void {
  const style = sheet.getComputedCellStyle(row, col)
  const override = sheet.getCfPlugin()?.getComputedCfStyle(row, col) ?? null
  const font = style.getFont()
  applyFont(
    element,
    {
      size: font.size || DEFAULT_FONT_SIZE,
      name: font.name || DEFAULT_FONT_NAME,
      color: toCssColor(font.color) ? font.color : DEFAULT_FONT_COLOR,
      bold: font.bold,
      italic: font.italic,
    },
    { color: override?.color, bold: override?.bold, italic: override?.italic },
  )
  element.style.backgroundColor =
    toCssColor(override?.bgColor) ?? toCssColor(style.getFill().bg) ?? '#fff'
}

/** Formulas look the same in every cell. */
export function clearCellLook(element: HTMLElement): void {
  applyFont(element, null, null)
  element.style.backgroundColor = ''
}
