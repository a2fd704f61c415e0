import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { SheetConstants } from '#sheet/shared/constants.ts'

const mostColumns = 16_384

/** How large a sheet's rows and columns are, in px, as far as it is known before they are shown. */
export class SheetGrid {
  readonly #sheet: SheetSnapshot
  readonly #usualHeight: number
  #widths: Float64Array | undefined

  constructor(sheet: SheetSnapshot) {
    this.#sheet = sheet
    this.#usualHeight = sheet.global?.h ?? SheetConstants.ROW_HEIGHT
  }

  /** Undefined for a row that is as high as its texts turn out to be. */
  heightOf(row: number): number | undefined {
    const stored = this.storedHeightOf(row)
    return stored && Math.max(stored, SheetConstants.MIN_ROW_HEIGHT)
  }

  /** When the drawings were placed: low rows are shown higher. */
  storedHeightOf(row: number): number | undefined {
    const { rows, cells } = this.#sheet
    const { h, hidden } = rows?.[row] ?? {}
    return hidden ? 0 : (h ?? (cells?.[row] ? undefined : this.#usualHeight))
  }

  widthOf(col: number): number {
    this.#widths ??= this.#readWidths()
    return this.#widths[col] ?? 0
  }

  #readWidths(): Float64Array {
    const { global, colSpans } = this.#sheet
    const usual = global?.w ?? SheetConstants.COL_WIDTH
    const widths = new Float64Array(mostColumns).fill(usual)
    for (const { start, end, w = usual, hidden } of colSpans ?? []) {
      widths.fill(hidden ? 0 : w, start - 1, end)
    }
    return widths
  }
}
