import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { plainText } from '../plain-text.ts'
import { hasContent } from './has-content.ts'
import { readCount } from './read-count.ts'

const mostEmptyRows = 2000
const mostEqualRows = 50_000
/** in all copies of rows in a sheet */
const mostEqualCells = 500_000
/** A content counts as one more cell for each so many letters. */
export const lettersOfCell = 64

/**
 * Bounds the equal rows of a sheet. OpenDocument files have them once with a count, which may reach to the end of the sheet;
 * modern ones have each.
 */
export class EqualRows {
  /** how much of `mostEqualCells` is used up */
  #cells = 0

  /** How many of `count` rows with these cells are written. */
  take(cells: readonly XmlElement[], count: number): number {
    if (!cells.some(hasContent)) return Math.min(count, mostEmptyRows)
    if (count === 1) return 1
    let weight = 1
    for (const cell of cells.filter(hasContent)) {
      const letters = (cell.attributes['table:formula']?.length ?? 0) + plainText(cell).length
      const repeated = readCount(cell.attributes['table:number-columns-repeated'], sheetLimits.cols)
      weight += repeated * (1 + letters / lettersOfCell)
    }
    const left = Math.floor((mostEqualCells - this.#cells) / weight)
    const written = Math.min(count, mostEqualRows, 1 + Math.max(0, left))
    this.#cells += (written - 1) * weight
    return written
  }
}
