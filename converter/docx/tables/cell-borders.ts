import { childElement } from '../../xml/xml-element.ts'
import { type Border, noBorder } from '../styles/borders.ts'
import type { Palette } from '../styles/palette.ts'
import type { GridCell, TableGrid } from './table-grid.ts'
import { type Borders, type CellStyle, readBorders } from './table-style.ts'

export interface CellBorders {
  top?: Border
  bottom?: Border
  left?: Border
  right?: Border
}

type Side = keyof CellBorders

/**
 * The borders of every cell. What a cell says itself wins over what its row and its table say. A line that it
 * asks for also wins on the side of a neighbour that says nothing; of two that speak, the wider one is drawn.
 */
export function resolveBorders(
  grid: TableGrid,
  table: Borders,
  palette: Palette,
  styleOf: (cell: GridCell) => CellStyle,
): ReadonlyMap<GridCell, CellBorders> {
  const resolved = new Map<GridCell, CellBorders>()
  const spoken = new Map<GridCell, CellBorders>()
  for (const { slots, exceptions } of grid.rows) {
    const row = { ...table, ...readBorders(childElement(exceptions, 'w:tblBorders'), palette) }
    for (const cell of slots) {
      if (!cell) continue
      const own = readBorders(childElement(cell.properties, 'w:tcBorders'), palette)
      const lowest =
        cell.lowest === cell.properties
          ? own
          : readBorders(childElement(cell.lowest, 'w:tcBorders'), palette)
      const said = { top: own.top, left: own.left, right: own.right, bottom: lowest.bottom }
      const style = styleOf(cell)
      const isLast = cell.row + cell.rows === grid.rows.length
      const isRightmost = cell.column + cell.columns === grid.columns
      spoken.set(cell, said)
      resolved.set(cell, {
        top: said.top ?? style.top ?? (cell.row === 0 ? row.top : row.insideH),
        bottom: said.bottom ?? style.bottom ?? (isLast ? row.bottom : row.insideH),
        left: said.left ?? style.left ?? (cell.column === 0 ? row.left : row.insideV),
        right: said.right ?? style.right ?? (isRightmost ? row.right : row.insideV),
      })
    }
  }
  const owners = ownersOf(grid)
  /** A side beside several cells keeps to the thinnest of their lines, as the wider line of two is drawn. */
  const yieldTo = (
    cell: GridCell,
    side: Side,
    facing: Side,
    { top, bottom, left, right }: Area,
  ) => {
    if (spoken.get(cell)![side]) return
    const own = resolved.get(cell)!
    const usual = own[side]
    let thinnest: Border | undefined
    for (let row = top; row < bottom; row++) {
      for (let column = left; column < right; column++) {
        const other = owners[row]?.[column]
        if (!other) continue
        // Who wants no line only leaves it to the neighbour.
        const said = spoken.get(other)![facing]
        const line = (said?.width ? said : usual) ?? noBorder
        if (!thinnest || line.width < thinnest.width) thinnest = line
      }
    }
    if (thinnest) own[side] = thinnest
  }
  for (const cell of resolved.keys()) {
    const { row: top, column: left } = cell
    const [bottom, right] = [top + cell.rows, left + cell.columns]
    yieldTo(cell, 'top', 'bottom', { top: top - 1, bottom: top, left, right })
    yieldTo(cell, 'bottom', 'top', { top: bottom, bottom: bottom + 1, left, right })
    yieldTo(cell, 'left', 'right', { top, bottom, left: left - 1, right: left })
    yieldTo(cell, 'right', 'left', { top, bottom, left: right, right: right + 1 })
  }
  return resolved
}

/** Rows and columns, without those at `bottom` and `right` */
interface Area {
  readonly top: number
  readonly bottom: number
  readonly left: number
  readonly right: number
}

/** By row and column, the cell that is seen there. */
function ownersOf({ rows, columns }: TableGrid): readonly (readonly (GridCell | undefined)[])[] {
  const owners = rows.map(() => new Array<GridCell | undefined>(columns))
  for (const { slots } of rows) {
    for (const cell of slots) {
      if (!cell) continue
      for (let row = cell.row; row < cell.row + cell.rows; row++) {
        owners[row]?.fill(cell, cell.column, cell.column + cell.columns)
      }
    }
  }
  return owners
}
