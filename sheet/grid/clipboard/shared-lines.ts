import type { Sheet } from '../../model/cells/sheet.ts'
import { type CssProperties, toCssColor } from './cell-css.ts'
import type { CopiedCell, CopiedCells } from './copied-cells.ts'

/** The place of each side in a style's list of border colours */
const sidePlaces = { top: 0, right: 1, bottom: 2, left: 3 } as const
type Side = keyof typeof sidePlaces

/**
 * The lines around copied cells. Neighbours share theirs: it belongs to the upper or left one alone, as a
 * table that gives it to both may show it twice. By convention, where both have one, the left cell keeps its
 * own, but the upper cell takes that of the lower.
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

  /** The lines of the cell. Whoever writes it adds the rest of its look to them. */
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
    const colorOf = (side: Side, sides = ownSides) => {
      const place = sidePlaces[side]
      return toCssColor(sides?.[place] || ownSides?.[place] || pivotSides?.[place])
    }
    const own = this.cssOf(cell)
    // Each cell of a merged one has its own lines: those at its end are that cell's, if it has any.
    setLine(own, 'right', colorOf('right', sidesOf(source.row, cols[colPlace + colSpan - 1]!)))
    setLine(own, 'bottom', colorOf('bottom', sidesOf(rows[rowPlace + rowSpan - 1]!, source.col)))

    const left = colorOf('left')
    if (colPlace === 0) setLine(own, 'left', left)
    for (let at = rowPlace; left && colPlace > 0 && at < rowPlace + rowSpan; at++) {
      const neighbour = this.cssOf(this.#cells.at(at, colPlace - 1))
      if (!neighbour.has('border-right')) setLine(neighbour, 'right', left)
    }
    const top = colorOf('top')
    if (rowPlace === 0) setLine(own, 'top', top)
    for (let at = colPlace; top && rowPlace > 0 && at < colPlace + colSpan; at++) {
      setLine(this.cssOf(this.#cells.at(rowPlace - 1, at)), 'bottom', top)
    }
  }
}

function setLine(css: CssProperties, side: Side, color: string | undefined): void {
  if (color) css.set(`border-${side}`, `1px solid ${color}`)
}
