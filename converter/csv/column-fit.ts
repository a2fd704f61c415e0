import { pxFromPt } from '#common/css-units.ts'
import type { ColSpanJson } from '#sheet/model/workbook/snapshot.ts'
import { SheetConstants } from '#sheet/shared/constants.ts'
import { LetterWidths } from '../fonts/letter-widths.ts'
import type { FontJson } from '../xlsx/styles/cell-format.ts'

/** px: the usual width of a column in office programs */
const leastWidth = 64
/** Longer texts are cut: a wider column would fill a screen. */
const mostWidth = 400
/** px of air at both sides together */
const padding = 12
/** px that no letter is wider than: all texts have the usual size */
const widestLetter = 20
/** No text of fewer letters is wider than the widest column. */
const leastWide = mostWidth / widestLetter
/** Letters of a line that are measured. Hardly one is narrower than 1 px: so many fill the widest column. */
const mostMeasured = mostWidth
/** Lines of a field that are measured */
const mostLines = 100
/** Letters. A longer text would make its row as high as a phone's screen. */
const mostWrapped = 1000

const usualFont: FontJson = {}

/** Columns as wide as their texts, where the file itself says nothing of it: nobody can widen them. */
export class ColumnFit {
  /** px of the longest text in each column */
  readonly #widths: number[] = []
  /** px of the longest text that has a row to itself */
  #alone = 0
  readonly #fonts = new Map<FontJson, LetterWidths>()

  add(col: number, text: string, font = usualFont): void {
    this.#widths[col] = this.#widen(this.#widths[col] ?? 0, text, font)
  }

  /** A title or note in the first column. It runs over the others, if there are any. */
  addAlone(text: string): void {
    this.#widths[0] ??= 0
    this.#alone = this.#widen(this.#alone, text, usualFont)
  }

  /** Whether a text is to be seen in several lines. */
  wraps(text: string, font = usualFont): boolean {
    if (text.includes('\n')) return true
    if (text.length < leastWide || text.length > mostWrapped) return false
    return this.#lettersOf(font).ofText(text.slice(0, mostMeasured)) > mostWidth - padding
  }

  get colCount(): number {
    return this.#widths.length
  }

  toJSON(): ColSpanJson[] {
    const widths = this.colCount === 1 ? [Math.max(this.#widths[0]!, this.#alone)] : this.#widths
    return Array.from(widths, (longest = 0, col) => {
      const width = Math.ceil(longest) + padding
      return { start: col + 1, end: col + 1, w: Math.min(mostWidth, Math.max(leastWidth, width)) }
    })
  }

  #widen(width: number, text: string, font: FontJson): number {
    if (text.length * widestLetter <= width || width >= mostWidth) return width
    const letters = this.#lettersOf(font)
    const widths = text
      .split('\n', mostLines)
      .map(line => letters.ofText(line.slice(0, mostMeasured)))
    return Math.max(width, ...widths)
  }

  #lettersOf(font: FontJson): LetterWidths {
    let letters = this.#fonts.get(font)
    if (!letters) {
      const { n = SheetConstants.DEFAULT_FONT_NAME, sz = SheetConstants.DEFAULT_FONT_SIZE } = font
      letters = new LetterWidths(n, pxFromPt(sz), font.b === true)
      this.#fonts.set(font, letters)
    }
    return letters
  }
}
