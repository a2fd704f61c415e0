import type { CellRoom } from '#office/text/cells/cell-text.ts'
import type { TextBlock } from '#office/text/cells/text-block.ts'
import { getTextDirection, type TextDirection } from '#office/text/characters/text-direction.ts'
import type { CellTextDesc } from '../cell/cell-text-desc.ts'
import { layoutOwnText } from '../cell/laid-out-text.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { isRichText } from '../model/style/rich-text.ts'
import { SheetConstants } from '../shared/constants.ts'

/**
 * px. Cells at whose bottom the text stands show its end, so that texts far higher than any row are laid out
 * whole.
 */
export const mostTextHeight = 10 * SheetConstants.MAX_ROW_HEIGHT

/** Letters below each other. In any size that can be read, fewer fill the highest row. */
const mostStacked = 1000

/** What a cell shows, laid out. */
export interface DrawnText {
  readonly desc: CellTextDesc
  readonly block: TextBlock
}

interface LayoutOptions extends CellRoom {
  readonly isBold?: boolean
}

/** A cell's text as it is painted, null where the cell shows nothing. */
export function layoutCell(
  sheet: Sheet,
  row: number,
  col: number,
  { isBold = false, width, height = mostTextHeight }: LayoutOptions = {},
): DrawnText | null {
  const desc = sheet.getCellTextDesc(row, col)
  if (!desc?.v) return null
  const cfStyle = sheet.getCfStyle(row, col)
  const style = sheet.getComputedCellStyle(row, col)
  const value = sheet.getDataAtCell(row, col)
  const isStacked = style.getAlignment().rotation === 'stacked'
  const text = isStacked ? [...desc.v.slice(0, mostStacked)].join('\n') : desc.v
  const block = layoutOwnText(
    desc,
    isRichText(value) && !isStacked ? value : text,
    {
      font: style.getFont(),
      forceBold: isBold || Boolean(cfStyle?.bold),
      forceItalic: Boolean(cfStyle?.italic),
    },
    findDirection(sheet, row, col, desc.v),
    // Two lines of digits would read as two numbers.
    { width: desc.isNumber() ? undefined : width, height },
  )
  return { desc, block }
}

/** Cells outside the view were perhaps never looked at, and those that a formula fills have no record. */
function findDirection(sheet: Sheet, row: number, col: number, text: string): TextDirection {
  const known = sheet.getCellProperty(row, col, 'dir')
  if (known) return known
  return getTextDirection(text, sheet.getComputedCellStyle(row, col).getAlignment().readingOrder)
}
