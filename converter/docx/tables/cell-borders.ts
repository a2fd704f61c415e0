import { minBy } from 'es-toolkit'
import { brightnessOf } from '../../drawing/color/brightness.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { type Border, type CellBorders, noBorder } from '../styles/borders.ts'
import type { Palette } from '../styles/palette.ts'
import { type Borders, readBorders } from './table-borders.ts'
import type { GridCell, TableGrid } from './table-grid.ts'
import type { CellStyle } from './table-style.ts'

export type BordersOfCells = ReadonlyMap<GridCell, CellBorders>

type Side = keyof CellBorders

/**
 * The borders of every cell. What a cell says itself wins over what its row and its table say. A line that it
 * asks for also wins on the side of a neighbour that says nothing; of two that speak, the wider one is drawn, and of equally
 * wide ones the darker.
 */
export function resolveBorders(
  grid: TableGrid,
  table: Borders,
  styles: ReadonlyMap<GridCell, CellStyle>,
  palette: Palette,
): BordersOfCells {
  const own = new Map<GridCell, CellBorders>()
  const usual = new Map<GridCell, CellBorders>()
  for (const { slots, exceptions } of grid.rows) {
    const row = { ...table, ...readBorders(childElement(exceptions, 'w:tblBorders'), palette) }
    for (const cell of slots) {
      if (!cell) continue
      own.set(cell, ownBorders(cell, palette))
      usual.set(cell, usualBorders(cell, styles.get(cell)!, row, grid))
    }
  }
  const owners = ownersOf(grid)
  const resolved = new Map<GridCell, CellBorders>()
  for (const [cell, said] of own) {
    const line = (side: Side) => {
      const facing = neighboursAt(cell, side, owners).map(other => own.get(other)![opposite[side]])
      return said[side] ? darkest(said[side], facing) : yieldTo(facing, usual.get(cell)![side])
    }
    resolved.set(cell, {
      top: line('top'),
      bottom: line('bottom'),
      left: line('left'),
      right: line('right'),
    })
  }
  return resolved
}

/** Whether there are lines around cells, not around the table alone. */
export function hasCellLines(
  { rows }: TableGrid,
  { insideH, insideV }: Borders,
  palette: Palette,
): boolean {
  if (insideH?.width || insideV?.width) return true
  const hasOwn = (cell: GridCell | null | undefined) =>
    cell && Object.values(ownBorders(cell, palette)).some(line => line?.width)
  return rows.some(({ slots }) => slots.some(hasOwn))
}

/**
 * Cells that stand `gap` px off their edges have lines of their own: two, where the engine's cells share one. Browsers draw
 * each of the two as wide as a third of the border, which with so narrow a gap is too thin for wider lines.
 */
export function doubleBorders(single: BordersOfCells, gap: number): BordersOfCells {
  /** px: two lines of 1 px, and what is between them */
  const width = 2 + Math.max(1, Math.round(2 * gap))
  const twice = (border: Border | undefined): Border | undefined =>
    border?.width === 1 && border.style === 'solid' ? { ...border, width, style: 'double' } : border
  return new Map(
    Array.from(single, ([cell, { top, bottom, left, right }]) => [
      cell,
      { top: twice(top), bottom: twice(bottom), left: twice(left), right: twice(right) },
    ]),
  )
}

/** What the cell says itself. */
function ownBorders(
  { properties, lowestProperties: lowest }: GridCell,
  palette: Palette,
): CellBorders {
  const read = (cell: XmlElement | undefined) =>
    readBorders(childElement(cell, 'w:tcBorders'), palette)
  const { top, left, right, bottom } = read(properties)
  return { top, left, right, bottom: lowest === properties ? bottom : read(lowest).bottom }
}

/** What it has of the table's style, its row and the table. */
function usualBorders(
  { row, column, rows, columns }: GridCell,
  style: CellStyle,
  { top, bottom, left, right, insideH, insideV }: Borders,
  grid: TableGrid,
): CellBorders {
  return {
    top: style.top ?? (row === 0 ? top : insideH),
    bottom: style.bottom ?? (row + rows === grid.rows.length ? bottom : insideH),
    left: style.left ?? (column === 0 ? left : insideV),
    right: style.right ?? (column + columns === grid.columns ? right : insideV),
  }
}

/**
 * The line of a side about which its cell says nothing. `facing` are those that its neighbours there ask for: it keeps
 * to the thinnest, as the wider line of two is drawn.
 */
function yieldTo(
  facing: readonly (Border | undefined)[],
  usual: Border | undefined,
): Border | undefined {
  // A neighbour that asks for no line doesn't take away this cell's usual one.
  const lines = facing.map(said => (said?.width ? said : usual) ?? noBorder)
  return minBy(lines, ({ width }) => width) ?? usual
}

/** Beside several cells, a line that not all of them have stays as it is. */
function darkest(line: Border, facing: readonly (Border | undefined)[]): Border {
  const [first, ...others] = facing
  if (!first || first.width !== line.width || first.color === line.color) return line
  if (others.some(other => other?.color !== first.color || other.width !== first.width)) return line
  return brightnessOf(first.color) < brightnessOf(line.color) ? first : line
}

const opposite = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const

type Owners = readonly (readonly (GridCell | undefined)[])[]

/** The cells along one side of another: one that is merged stands there more than once. */
function neighboursAt(
  { row, column, rows, columns }: GridCell,
  side: Side,
  owners: Owners,
): GridCell[] {
  if (side === 'top' || side === 'bottom') {
    const beside = owners[side === 'top' ? row - 1 : row + rows] ?? []
    return beside.slice(column, column + columns).filter(other => other !== undefined)
  }
  const beside = side === 'left' ? column - 1 : column + columns
  const others = owners.slice(row, row + rows).map(slots => slots[beside])
  return others.filter(other => other !== undefined)
}

/** By row and column, the cell that is seen there. */
function ownersOf({ rows, columns }: TableGrid): Owners {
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
