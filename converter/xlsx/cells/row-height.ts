import type { CellFormat } from '../styles/cell-format.ts'
import type { CellContent } from './cell-values.ts'
import { plainText } from './rich-text.ts'
import type { Tag } from './scan-cells.ts'

/** What rows have that say nothing of their height. */
export interface UsualRow {
  /** px */
  readonly height: number | undefined
  /** pt of the font that this height is made for */
  readonly fontSize: number
}

/**
 * Rows are as high as the file's own program made them for their texts. Only texts of several lines are
 * measured anew: on this device they may have more, and some programs show line breaks in cells that don't
 * wrap as nothing. Turned ones wrap to the height that the row has.
 */
export class RowHeight {
  readonly #usual: UsualRow
  #stored: number | undefined
  #isFixed = false
  #hasLines = false
  #hasLarge = false
  #hasTurned = false

  constructor(usual: UsualRow) {
    this.#usual = usual
  }

  startRow(row: Tag): void {
    const points = Number(row.attribute('ht'))
    this.#stored = points > 0 ? Math.round((points * 4) / 3) : undefined
    this.#isFixed = /^(?:1|true)$/.test(row.attribute('customHeight') ?? '')
    this.#hasLines = false
    this.#hasLarge = false
    this.#hasTurned = false
  }

  addCell({ font, alignment }: CellFormat, content: CellContent): void {
    if (alignment.t) this.#hasTurned = true
    else if (alignment.w || hasBreak(content)) this.#hasLines = true
    else if (font.sz! > this.#usual.fontSize || typeof content === 'object') this.#hasLarge = true
  }

  /** px; undefined for a row that the engine has to measure */
  get px(): number | undefined {
    const isStored = this.#isFixed || (this.#hasTurned && this.#stored !== undefined)
    if (this.#hasLines && !isStored) return undefined
    return this.#stored ?? (this.#hasLarge || this.#hasTurned ? undefined : this.#usual.height)
  }
}

function hasBreak(content: CellContent): boolean {
  return typeof content === 'string'
    ? content.includes('\n')
    : typeof content === 'object' && plainText(content).includes('\n')
}
