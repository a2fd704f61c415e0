import type { Axis, Coord } from '../../range/coord.ts'
import { lineAfterMove, type MoveSections } from '../../range/move-sections.ts'

/** The tallest text of a row, and the column that it stands in. */
interface TallestText {
  /** px */
  readonly height: number
  readonly col: number
}

/** px of the grid line below a text */
const gridLine = 1

/** What the grid measured of the rows that it drew. A row without an entry waits to be measured. */
export class RowHeights {
  /** null: no text needs more than the usual height. */
  #rows = new Map<number, TallestText | null>()

  /** Answers whether the row is now higher. */
  measure(row: number, col: number, height: number, usualHeight: number): boolean {
    const former = this.#rows.get(row)
    const least = former ? former.height : usualHeight - gridLine
    if (height > least) {
      this.#rows.set(row, { height, col })
      return true
    }
    if (!former) this.#rows.set(row, null)
    return false
  }

  has(row: number): boolean {
    return this.#rows.has(row)
  }

  /** With room for the line below. */
  heightOf(row: number, usualHeight: number): number {
    const text = this.#rows.get(row)
    return text ? Math.max(text.height + gridLine, usualHeight) : usualHeight
  }

  /** Answers whether there was an entry. */
  forgetRow(row: number): boolean {
    return this.#rows.delete(row)
  }

  /**
   * The cell has changed. Its row is to be measured anew if the cell was the tallest, or if none has needed more than
   * the usual height so far.
   */
  forgetCell(row: number, col: number): void {
    const text = this.#rows.get(row)
    if (text === null || text?.col === col) this.#rows.delete(row)
  }

  /** As `forgetCell` for all cells between the two corners. */
  forgetBlock(from: Readonly<Coord>, to: Readonly<Coord>): void {
    for (const [row, text] of this.#rows) {
      if (row < from.row || row > to.row) continue
      if (!text || (text.col >= from.col && text.col <= to.col)) this.#rows.delete(row)
    }
  }

  /** Answers how many of the rows had an entry. */
  forgetRows(from: number, to: number): number {
    const former = this.#rows.size
    for (const row of this.#rows.keys()) if (from <= row && row <= to) this.#rows.delete(row)
    return former - this.#rows.size
  }

  /**
   * Forgets the rows that a text of these columns made high. Answers how many there were. Those of the usual height keep
   * their entry: where a text needs more now, `measure` hears of it when the text is drawn.
   */
  forgetColumns(from: number, to: number): number {
    const former = this.#rows.size
    for (const [row, text] of this.#rows) {
      if (text && text.col >= from && text.col <= to) this.#rows.delete(row)
    }
    return former - this.#rows.size
  }

  /** Gives the rows that had an entry. */
  clear(): number[] {
    const rows = [...this.#rows.keys()]
    this.#rows.clear()
    return rows
  }

  insert(axis: Axis, index: number, count: number): void {
    this.#place(axis, line => (line >= index ? line + count : line))
  }

  remove(axis: Axis, index: number, count: number): void {
    this.#place(axis, line => {
      if (line < index) return line
      return line >= index + count ? line - count : undefined
    })
  }

  move(axis: Axis, sections: MoveSections): void {
    this.#place(axis, line => lineAfterMove(line, sections))
  }

  /** Drops what has no place any more. */
  #place(axis: Axis, placeOf: (line: number) => number | undefined): void {
    const placed = new Map<number, TallestText | null>()
    for (const [row, text] of this.#rows) {
      const line = axis === 'row' ? row : text?.col
      const place = line === undefined ? line : placeOf(line)
      if (axis === 'row') {
        if (place !== undefined) placed.set(place, text)
      } else if (!text) {
        placed.set(row, text)
      } else if (place !== undefined) {
        placed.set(row, { ...text, col: place })
      }
    }
    this.#rows = placed
  }
}
