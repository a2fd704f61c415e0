import type { CellFormats } from './cell-formats.ts'

/** Neighbours that are alike. */
interface StoredColumns {
  readonly first: number
  readonly count: number
  /** those of a column in the file made of it */
  readonly attributes: string
}

/** The columns of one sheet, with the styles of cells that have none of their own. */
export class SheetColumns {
  readonly #formats: CellFormats
  readonly #stored: StoredColumns[] = []
  /** by column */
  readonly #styles: (string | undefined)[] = []
  /** Those of the last rows, where these reach to the end of the sheet. */
  #endStyles: readonly (string | undefined)[] | undefined

  constructor(formats: CellFormats) {
    this.#formats = formats
  }

  /** how many there are by now */
  get count(): number {
    return this.#styles.length
  }

  /** So many come next. */
  add(count: number, style: string | undefined, attributes: string): void {
    this.#stored.push({ first: this.count, count, attributes })
    for (let index = 0; index < count; index++) this.#styles.push(style)
  }

  styleOf(col: number): string | undefined {
    return this.#styles[col]
  }

  /** Columns have the styles of empty cells without one, unless these end with the table. */
  countSeen(col: number, count: number): number {
    const styles = this.#styles.slice(col, col + count)
    return styles.findLastIndex(style => this.#formats.isSeen(style)) + 1
  }

  /**
   * Gives rows that reach to the end of the sheet, whose cells have these styles, to the columns. False where the rows
   * show what their columns don't.
   */
  takeEnd(styles: readonly (string | undefined)[]): boolean {
    const isLeftToColumns = styles.every(
      (style, col) => this.#formats.isSeen(this.#styles[col]) || !this.#formats.isSeen(style),
    )
    if (isLeftToColumns) this.#endStyles ??= styles
    return isLeftToColumns
  }

  /**
   * Those of a modern file, which have their looks down to the end of the sheet. In the file they come from, their
   * styles only count where there are rows.
   */
  write(): string[] {
    return this.#stored.flatMap(({ first, count, attributes }) => {
      const own = this.#styles[first]
      const isSeen = this.#formats.isSeen(own)
      const styleAt = (col: number) => (isSeen ? this.#endStyles?.[col] : own)
      const columns: string[] = []
      // Neighbours may be alike but for their last rows.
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
