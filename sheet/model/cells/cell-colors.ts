import type { CellTextDesc } from '../../cell/cell-text-desc.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { getRichTextColors, isRichText } from '../style/rich-text.ts'
import type { ConditionalStyle } from './cell-properties.ts'
import type { SheetBase } from './sheet-base.ts'

/** A sheet that knows what its cells show. */
interface ColoredSheet extends SheetBase {
  getCfStyle(row: number, col: number): ConditionalStyle | null
  getCellTextDesc(row: number, col: number): CellTextDesc | undefined
}

/** The fill that shows behind a cell, six hex digits. */
export function getBackgroundColor(sheet: ColoredSheet, row: number, col: number): string {
  return (
    sheet.getCfStyle(row, col)?.bgColor ||
    sheet.getComputedCellStyle(row, col).getFill().bg ||
    SheetConstants.DEFAULT_FILL_COLOR
  )
}

/** The colours that a cell's text is drawn in, each once and in the order of the text. */
export function getTextColors(sheet: ColoredSheet, row: number, col: number): string[] {
  const cell = sheet.getCellModel(row, col)
  // Apps rely on it that 0 and FALSE have none either, so filters by colour leave them out.
  if (!cell?.value) return []
  const conditional = sheet.getCfStyle(row, col)?.color
  if (conditional) return [conditional]

  const text = sheet.getCellTextDesc(row, col)
  const formatted = text?.getColor()
  // Number formats write the colours that have a name with three digits.
  if (formatted) return [formatted.length === 3 ? formatted.replace(/./g, '$&$&') : formatted]

  const { color } = cell.getCellStyle().getFont()
  const base = color || SheetConstants.DEFAULT_FONT_COLOR
  if (isRichText(cell.value)) return getRichTextColors(cell.value, base)
  return [text?.isLink() ? color || SheetConstants.HYPER_LINK_COLOR : base]
}
