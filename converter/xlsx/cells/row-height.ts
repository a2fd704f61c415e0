import { pxFromPt } from '#common/css-units.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { usualRowHeight } from '../sheets/sheet-size.ts'
import type { CellFormat } from '../styles/cell-format.ts'
import type { CellContent } from './cell-values.ts'
import { plainText } from './rich-text.ts'
import type { Tag } from './tag-scanner.ts'

/** The height of rows for which the file gives none. */
export interface UsualRow {
  /** px */
  readonly height: number | undefined
  /** Somebody chose this height, whatever letters need. */
  readonly isFixed: boolean
  /** pt of the workbook's first font */
  readonly fontSize: number
  /** The program that wrote the file has line breaks also in cells that don't wrap. */
  readonly writerShowsBreaks: boolean
}

/** The height of the lowest lines that fonts have, as a multiple of their size. */
const lowestLine = 1.1

/**
 * Rows are as high as the file's own program made them for their texts. Only texts of several lines are
 * measured anew: on this device they may have more. Turned ones wrap to the height that the row has. Line
 * breaks in cells that don't wrap are nothing to some programs, which made their rows too low for them.
 */
export class RowHeight {
  readonly #usual: UsualRow
  /** pt of the largest letters that the usual height is made for */
  readonly #usualSize: number
  /** px that the file gives for the current row */
  #stored: number | undefined
  #isFixed = false
  /** Some cell wraps its text. */
  #hasLines = false
  /** px that the lines take at least in cells that don't wrap */
  #broken = 0
  /** Some letters may need more than the usual height. */
  #hasLarge = false
  #hasTurned = false

  constructor(usual: UsualRow) {
    this.#usual = usual
    const { height, isFixed, fontSize } = usual
    // Scripts choose another first font and leave the height as it was.
    const isMadeFor = !height || isFixed || pxFromPt(fontSize) * lowestLine <= height
    this.#usualSize = isMadeFor ? fontSize : 0
  }

  startRow(row: Tag): void {
    const points = Number(row.attribute('ht'))
    this.#stored = points > 0 ? Math.round(pxFromPt(points)) : undefined
    this.#isFixed = readFlag(row.attribute('customHeight'))
    this.#hasLines = false
    this.#broken = 0
    this.#hasLarge = false
    this.#hasTurned = false
  }

  addCell({ font, alignment }: CellFormat, content: CellContent): void {
    if (alignment.t) this.#hasTurned = true
    else if (alignment.w) this.#hasLines = true
    else this.#addUnwrapped(font.sz ?? this.#usual.fontSize, content)
  }

  #addUnwrapped(size: number, content: CellContent): void {
    if (size > this.#usualSize || typeof content === 'object') this.#hasLarge = true
    const lines = countLines(content)
    if (lines > 1) this.#broken = Math.max(this.#broken, pxFromPt(lines * size))
  }

  /** Whether the line breaks of cells that don't wrap are to be seen. Known once all cells of the row are added. */
  get showsBreaks(): boolean {
    const room = this.#stored ?? (this.#usual.writerShowsBreaks ? this.#broken : usualRowHeight)
    return this.#broken > 0 && this.#broken <= room
  }

  /** px; undefined for a row that the engine has to measure. Known once all cells of the row are added. */
  get px(): number | undefined {
    const isStored = this.#isFixed || (this.#hasTurned && this.#stored !== undefined)
    if ((this.#hasLines || this.showsBreaks) && !isStored) return undefined
    return this.#stored ?? (this.#hasLarge || this.#hasTurned ? undefined : this.#usual.height)
  }
}

function countLines(content: CellContent): number {
  const text = typeof content === 'object' ? plainText(content) : content
  return typeof text === 'string' && text.includes('\n') ? text.split('\n').length : 1
}
