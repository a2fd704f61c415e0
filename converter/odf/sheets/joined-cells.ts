import type { CellPlace } from '../../xlsx/sheet-xml.ts'

/** Joined cells, as the rows that they cover see them. */
export interface JoinedArea {
  readonly endRow: number
  readonly endCol: number
  /** the number of their look */
  readonly style: number
}

/** Which joined cells reach into the current row of a sheet, whose rows come in order. */
export class JoinedCells {
  /** those that were met last in each column, by the one that they begin in */
  readonly #latest = new Map<number, JoinedArea>()

  add(col: number, area: JoinedArea): void {
    this.#latest.set(col, area)
  }

  /** Those that begin in the column, unless they end above the row. */
  from({ row, col }: CellPlace): JoinedArea | undefined {
    const area = this.#latest.get(col)
    return area && row <= area.endRow ? area : undefined
  }
}
