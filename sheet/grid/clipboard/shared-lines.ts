import type { Sheet } from '../../model/cells/sheet.ts'
import { type CssProperties, toCssColor } from './cell-css.ts'
import type { CopiedCell, CopiedCells } from './copied-cells.ts'

/**
 * The lines around copied cells. Neighbours share theirs: it belongs to the upper or left one alone, as a
 * table that gives it to both may show it twice.
 */
export class SharedLines {
  readonly #cells: CopiedCells
  /** By the first place of each cell. */
  readonly #css: (CssProperties | undefined)[] = []

  constructor(sheet: Sheet, cells: CopiedCells) {
    this.#cells = cells
    for (const rowPlace of cells.rows.keys()) {
      for (const cell of cells.listRow(rowPlace)) this.#add(sheet, cell)
    }
  }

  /** To which the rest of the cell's look is added. */
  cssOf({ rowPlace, colPlace }: CopiedCell): CssProperties {
    const index = this.#cells.indexOf(rowPlace, colPlace)
    this.#css[index] ??= new Map()
    return this.#css[index]
  }

  #add(sheet: Sheet, cell: CopiedCell): void {
    const { source, rowPlace, colPlace, rowSpan, colSpan } = cell
    const { rows, cols } = this.#cells
    const pivotSides = sheet.getCellProperty(source.row, source.col, 'pivot')?.style?.border?.b
    const sidesOf = (row: number, col: number) => sheet.getComputedCellStyle(row, col).getBorder().b
    const ownSides = sidesOf(source.row, source.col)
    const sideOf = (side: 0 | 1 | 2 | 3, sides = ownSides) =>
      toCssColor(sides?.[side] || ownSides?.[side] || pivotSides?.[side])
    const own = this.cssOf(cell)
    // Each cell of a merged one has its own lines: those at its end are that cell's, if it has any.
    setLine(own, 'right', sideOf(1, sidesOf(source.row, cols[colPlace + colSpan - 1]!)))
    setLine(own, 'bottom', sideOf(2, sidesOf(rows[rowPlace + rowSpan - 1]!, source.col)))

    const left = sideOf(3)
    if (colPlace === 0) setLine(own, 'left', left)
    for (let at = rowPlace; left && colPlace > 0 && at < rowPlace + rowSpan; at++) {
      const neighbour = this.cssOf(this.#cells.at(at, colPlace - 1))
      if (!neighbour.has('border-right')) setLine(neighbour, 'right', left)
    }
    const top = sideOf(0)
    if (rowPlace === 0) setLine(own, 'top', top)
    for (let at = colPlace; top && rowPlace > 0 && at < colPlace + colSpan; at++) {
      setLine(this.cssOf(this.#cells.at(rowPlace - 1, at)), 'bottom', top)
    }
  }
}

function setLine(
  css: CssProperties,
  side: 'top' | 'right' | 'bottom' | 'left',
  color: string | undefined,
): void {
  if (color) css.set(`border-${side}`, `1px solid ${color}`)
}
