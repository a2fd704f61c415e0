import type { CellFormats } from './cell-formats.ts'

/** Neighbours that are alike. */
interface StoredColumns {
  readonly first: number
  readonly count: number
  /** what `<col>` says besides its range and style */
  readonly attributes: string
}

/** The columns of one sheet, with the styles of cells that have none of their own. */
export class SheetColumns {
  readonly #formats: CellFormats
  readonly #stored: StoredColumns[] = []
  /** by column */
  readonly #styles: (string | undefined)[] = []
  /** of the cells in the row that repeats to the end of the sheet, by column */
  #endStyles: readonly (string | undefined)[] | undefined

  constructor(formats: CellFormats) {
    this.#formats = formats
  }

  /** how many there are by now */
  get count(): number {
    return this.#styles.length
  }

  /** Adds so many equal columns behind the others. */
  add(count: number, style: string | undefined, attributes: string): void {
    this.#stored.push({ first: this.count, count, attributes })
    for (let index = 0; index < count; index++) this.#styles.push(style)
  }

  styleOf(col: number): string | undefined {
    return this.#styles[col]
  }

  /**
   * How many of `count` empty cells have to be written from `col` on, if they have no style of their own: all up to the
   * last one whose column shows something.
   */
  countSeen(col: number, count: number): number {
    const styles = this.#styles.slice(col, col + count)
    return styles.findLastIndex(style => this.#formats.isSeen(style)) + 1
  }

  /** The style that `count` columns from `col` on have in common, if it shows something. */
  commonStyle(col: number, count: number): string | undefined {
    const style = this.#styles[col]
    if (this.count < col + count || !this.#formats.isSeen(style)) return undefined
    return this.#styles.slice(col, col + count).every(other => other === style) ? style : undefined
  }

  /**
   * Takes the styles of the cells in a row that repeats to the end of the sheet. Then the row needn't be written, as the
   * columns show them. False where a cell shows something and its column doesn't: such a row has to be written.
   */
  takeEnd(styles: readonly (string | undefined)[]): boolean {
    const isLeftToColumns = styles.every(
      (style, col) => this.#formats.isSeen(this.#styles[col]) || !this.#formats.isSeen(style),
    )
    // The very last row may stand alone behind the one that repeats up to it: that one's styles count.
    if (isLeftToColumns) this.#endStyles ??= styles
    return isLeftToColumns
  }

  /**
   * Writes `<col>` elements. Their styles are seen down to the end of the sheet, while in OpenDocument files those of
   * columns only count where there are rows. So a column that shows something gets the style of its last cells.
   */
  write(): string[] {
    return this.#stored.flatMap(({ first, count, attributes }) => {
      const own = this.#styles[first]
      const isSeen = this.#formats.isSeen(own)
      const styleAt = (col: number) => (isSeen ? this.#endStyles?.[col] : own)
      const columns: string[] = []
      // Equal columns may end in cells of different styles.
      for (let col = first, next = first; col < first + count; col = next) {
        const style = styleAt(col)
        while (next < first + count && styleAt(next) === style) next++
        const number = this.#formats.numberOf(style)
        columns.push(`<col min="${col + 1}" max="${next}"${attributes} style="${number}"/>`)
      }
      return columns
    })
  }
}
