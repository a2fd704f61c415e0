import { pxFromPt } from '#common/css-units.ts'
import { longestCellText } from '#common/longest-cell-text.ts'
import { getTextDirection, type TextDirection } from '#common/text/characters/text-direction.ts'
import { joinLines } from '#common/text/join-lines.ts'
import type { CellRoom } from '#office/text/cells/cell-text.ts'
import type { RichCellText } from '#office/text/cells/rich-cell-text.ts'
import { firstLetters } from '#office/text/cells/shown-letters.ts'
import type { TextBlock } from '#office/text/cells/text-block.ts'
import type { CellTextDesc } from '../cell/cell-text-desc.ts'
import { layoutOwnText } from '../cell/laid-out-text.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { CellStyle } from '../model/style/cell-style.ts'
import type { AlignmentValues } from '../model/style/part-records.ts'
import { isRichText } from '../model/style/rich-text.ts'
import { SheetConstants } from '../shared/constants.ts'

/** Letters that a screen can show of a line, and some more. */
export const longestLine = 2000

/** Letters below each other. In any size that can be read, fewer fill the highest row. */
const mostStacked = 1000

/** What a cell shows, laid out. */
export interface DrawnText {
  readonly desc: CellTextDesc
  readonly block: TextBlock
}

interface LayoutOptions extends CellRoom {
  readonly isBold?: boolean
  /** letters of the text that are laid out at most */
  readonly longest?: number
  /** The result isn't kept with the cell, whose usual layout stays there. */
  readonly isTrial?: boolean
}

/**
 * A cell's text as it is painted, null where the cell shows nothing. Of one that is too high for its cell the
 * start shows, so that lines below the highest row are never needed.
 */
export function layoutCell(
  sheet: Sheet,
  row: number,
  col: number,
  {
    isBold = false,
    width,
    height = SheetConstants.MAX_ROW_HEIGHT,
    longest = longestCellText,
    isTrial = false,
  }: LayoutOptions = {},
): DrawnText | null {
  const desc = sheet.getCellTextDesc(row, col)
  if (!desc?.v) return null
  const cfStyle = sheet.getCfStyle(row, col)
  const style = sheet.getComputedCellStyle(row, col)
  const { halign } = style.getAlignment()
  const text = findText(desc.v, sheet, row, col, style)
  const direction = findDirection(sheet, row, col, desc.v)
  const most = width === undefined ? Math.min(longest, longestLine) : longest
  const block = layoutOwnText(
    sheet.getWorkbook(),
    isTrial ? { laidOut: undefined } : desc,
    width === undefined ? cutLines(text, most, halign, direction) : firstLetters(text, most),
    {
      font: style.getFont(),
      forceBold: isBold || Boolean(cfStyle?.bold),
      forceItalic: Boolean(cfStyle?.italic),
    },
    direction,
    {
      // Two lines of digits would read as two numbers.
      width: desc.isNumber() ? undefined : width,
      height,
      longest: desc.v.length > most ? most : undefined,
    },
  )
  return { desc, block }
}

/** The shown text with its own fonts, where it has any, and with a line end after each letter of a stacked one. */
function findText(
  shown: string,
  sheet: Sheet,
  row: number,
  col: number,
  style: CellStyle,
): string | RichCellText {
  if (style.getAlignment().rotation === 'stacked') {
    return [...shown.slice(0, mostStacked)].join('\n')
  }
  const value = sheet.getDataAtCell(row, col)
  return isRichText(value) ? value : findLines(shown, sheet, row, style)
}

/**
 * Other programs show a text that doesn't wrap in a single line, unless its row has room for more. Texts from files
 * have been joined when these were read; what formulas give is only known now.
 */
function findLines(text: string, sheet: Sheet, row: number, style: CellStyle): string {
  const height = sheet.getWorkbook().fileFormulas && sheet.getDataModel().getRowInfo(row)?.h
  if (!height || !text.includes('\n') || style.getAlignment().wrap === 'wrap') return text
  const size = style.getFont().size ?? SheetConstants.DEFAULT_FONT_SIZE
  const fits = text.split('\n').length * pxFromPt(size) <= height
  return fits ? text : joinLines(text)
}

/** Cuts lines to what a screen can show of them, by the side of the cell on which the text stands. */
function cutLines(
  text: string | RichCellText,
  longest: number,
  side: AlignmentValues['halign'],
  direction: TextDirection,
): string | RichCellText {
  if (typeof text !== 'string') return firstLetters(text, longest)
  if (text.length <= longest) return text
  const endSide = direction === 'rtl' ? 'left' : 'right'
  return text
    .split('\n')
    .map(line => {
      const surplus = Math.max(line.length - longest, 0)
      const from = side === endSide ? surplus : side === 'center' ? Math.floor(surplus / 2) : 0
      return line.slice(from, from + longest)
    })
    .join('\n')
}

/** Cells outside the view were perhaps never looked at, and those that a formula fills have no record. */
function findDirection(sheet: Sheet, row: number, col: number, text: string): TextDirection {
  const known = sheet.getCellProperty(row, col, 'dir')
  if (known) return known
  return getTextDirection(text, sheet.getComputedCellStyle(row, col).getAlignment().readingOrder)
}
