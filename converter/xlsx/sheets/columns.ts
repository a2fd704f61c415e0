import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { ColSpanJson } from '../sheet-json.ts'
import type { CellStyles } from '../styles/cell-styles.ts'

/** px of a width in digits, as programs round it: to 1/256 of a digit, then down to whole px. */
export function columnWidth(digits: number, digitWidth: number): number {
  return Math.trunc(((256 * digits + Math.trunc(128 / digitWidth)) / 256) * digitWidth)
}

/** px of the digits that Google Sheets measures columns in, whatever the workbook's font */
const googleDigit = 8
/** by how much the widths that it stores are greater than those that it shows, in such digits */
const googleGap = 0.13
/** Its usual columns are 100 px wide: "12.63", which no other program writes. */
const usualGoogleWidth = (100 / googleDigit + googleGap).toFixed(2)

/** The width of usual columns tells where a sheet comes from. */
export const isFromGoogle = (root: XmlElement): boolean =>
  childElement(root, 's:sheetFormatPr')?.attributes.defaultColWidth === usualGoogleWidth

function widthReader(root: XmlElement, digitWidth: number): (digits: number) => number {
  return isFromGoogle(root)
    ? digits => Math.round((digits - googleGap) * googleDigit)
    : digits => columnWidth(digits, digitWidth)
}

/** px with room for so many digits, 2 px at each side of them and the line between columns, in steps of 8 */
export function roomForDigits(digits: number, digitWidth: number): number {
  return Math.ceil((digits * digitWidth + 5) / 8) * 8
}

/** in digits, where the file doesn't say it */
const usualBaseWidth = 8

/** px of columns that have no width of their own */
export function defaultColumnWidth(root: XmlElement, digitWidth: number): number {
  const { defaultColWidth, baseColWidth } = childElement(root, 's:sheetFormatPr')?.attributes ?? {}
  const stored = Number(defaultColWidth)
  if (stored > 0) return widthReader(root, digitWidth)(stored)
  return roomForDigits(Number(baseColWidth) || usualBaseWidth, digitWidth)
}

/** in digits, as programs allow it */
const widestColumn = 255

export interface StoredColumns {
  readonly span: ColSpanJson
  /** A program measured the width, to show all that stands in the column. */
  readonly isFitted: boolean
}

export function readColumns(
  root: XmlElement,
  digitWidth: number,
  styles: CellStyles,
): StoredColumns[] {
  const toWidth = widthReader(root, digitWidth)
  return childrenNamed(childElement(root, 's:cols'), 's:col').flatMap(({ attributes }) => {
    const { min, max, width, style, hidden, outlineLevel, collapsed, bestFit } = attributes
    const start = Number(min)
    const end = Math.min(Number(max), sheetLimits.cols)
    if (!(start >= 1 && start <= end)) return []
    const digits = Number(width)
    const level = Number(outlineLevel)
    const span = {
      start,
      end,
      ...(digits > 0 && { w: toWidth(Math.min(digits, widestColumn)) }),
      ...((readFlag(hidden) || digits === 0) && { hidden: true }),
      ...(style && style !== '0' && { s: styles.idOf(style) }),
      ...(level > 0 && { outlineLevel: level }),
      ...(readFlag(collapsed) && { collapse: true }),
    }
    return { span, isFitted: readFlag(bestFit) }
  })
}
