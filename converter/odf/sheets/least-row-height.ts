import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { plainText } from '../plain-text.ts'
import type { CellFonts } from './cell-fonts.ts'
import { readCount } from './read-count.ts'

/** No font's lines are lower, as a multiple of its size. */
const lowestLine = 1.1
/** Letters are no narrower than this on average, as a share of their size. */
const narrowestLetter = 0.3

/** pt that the letters of a row need in any font. Cells that span more rows don't count, as they have more room. */
export function leastRowHeight(
  cells: readonly XmlElement[],
  fonts: CellFonts,
  styleOf: (cell: XmlElement, col: number) => string | undefined,
): number {
  let col = 0
  let height = 0
  for (const cell of cells) {
    const { attributes } = cell
    const isOwn = Number(attributes['table:number-rows-spanned'] ?? 1) === 1
    if (isOwn && childrenNamed(cell, 'text:p').length > 0) {
      const style = styleOf(cell, col)
      const steepness = fonts.steepnessOf(style)
      const length = steepness && plainText(cell).length * narrowestLetter * steepness
      height = Math.max(height, fonts.sizeOf(style) * Math.max(lowestLine, length))
    }
    col += readCount(attributes['table:number-columns-repeated'], sheetLimits.cols - col)
  }
  return height
}
