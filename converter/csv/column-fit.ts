import type { ColSpanJson } from '#sheet/model/workbook/snapshot.ts'

/** px */
const leastWidth = 64
/** Longer texts are cut: a wider column would fill a screen. */
const mostWidth = 400
/** px of a letter of the usual font, and the air at both sides */
const letterWidth = 7
const padding = 12
const measuredRows = 200

/** Columns as wide as the texts of the first rows, where the file itself says nothing of it. */
export class ColumnFit {
  /** of the longest text in each column */
  readonly #letters: number[] = []

  add(row: number, col: number, text: string): void {
    if (row >= measuredRows) return
    // Signs of East Asia are twice as wide.
    const letters =
      text.length + (text.match(/[\u1100-\u11ff\u2e80-\ud7ff\uff01-\uff60]/g)?.length ?? 0)
    this.#letters[col] = Math.max(this.#letters[col] ?? 0, letters)
  }

  get colCount(): number {
    return this.#letters.length
  }

  toJSON(): ColSpanJson[] {
    return Array.from(this.#letters, (count = 0, col) => {
      const width = count * letterWidth + padding
      return { start: col + 1, end: col + 1, w: Math.min(mostWidth, Math.max(leastWidth, width)) }
    })
  }
}
