import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { SheetConstants } from '#sheet/shared/constants.ts'

/** Rows that are measured one by one */
const mostRows = 1000

interface RowPlace {
  readonly row: number
  readonly rowOffset: number
}

/** How large a sheet's rows and columns are, in px, as far as it is known before they are shown. */
export class SheetGrid {
  readonly #sheet: SheetSnapshot
  readonly #usualHeight: number
  #widths: Float64Array | undefined

  constructor(sheet: SheetSnapshot) {
    this.#sheet = sheet
    this.#usualHeight = sheet.global?.h ?? SheetConstants.ROW_HEIGHT
  }

  /** 0 for a hidden row, undefined for one that is as high as its texts turn out to be. */
  heightOf(row: number): number | undefined {
    const stored = this.storedHeightOf(row)
    return stored && Math.max(stored, SheetConstants.MIN_ROW_HEIGHT)
  }

  /** As in the file, where the drawings were placed. Very low rows are shown higher than that. */
  storedHeightOf(row: number): number | undefined {
    const { rows, cells } = this.#sheet
    const { h, hidden } = rows?.[row] ?? {}
    return hidden ? 0 : (h ?? (cells?.[row] ? undefined : this.#usualHeight))
  }

  /**
   * px down from one corner to the other. Undefined where a row between them has no stored height, and for more than
   * `mostRows`.
   */
  storedDistance(from: RowPlace, to: RowPlace): number | undefined {
    if (to.row - from.row > mostRows) return undefined
    let distance = 0
    for (let row = from.row; row <= to.row; row++) {
      const height = this.storedHeightOf(row)
      if (height === undefined) return undefined
      // Corners end with their cells.
      if (row === from.row) distance -= Math.min(from.rowOffset, height)
      distance += row === to.row ? Math.min(to.rowOffset, height) : height
    }
    return distance
  }

  /** Rows that are as high as their texts count as usual ones, and so do all beyond `mostRows`. */
  heightBetween(from: number, to: number): number {
    const usual = Math.max(this.#usualHeight, SheetConstants.MIN_ROW_HEIGHT)
    const end = Math.min(to, from + mostRows)
    let height = Math.max(0, to - end) * usual
    for (let row = from; row < end; row++) height += this.heightOf(row) ?? usual
    return height
  }

  widthBetween(from: number, to: number): number {
    let width = 0
    for (let col = from; col < to; col++) width += this.widthOf(col)
    return width
  }

  widthOf(col: number): number {
    this.#widths ??= this.#readWidths()
    return this.#widths[col] ?? 0
  }

  #readWidths(): Float64Array {
    const { global, colSpans } = this.#sheet
    const usual = global?.w ?? SheetConstants.COL_WIDTH
    const widths = new Float64Array(sheetLimits.cols).fill(usual)
    for (const { start, end, w = usual, hidden } of colSpans ?? []) {
      widths.fill(hidden ? 0 : w, start - 1, end)
    }
    return widths
  }
}
