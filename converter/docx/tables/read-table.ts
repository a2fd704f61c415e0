/*
 * Turns a table element into a table node. The grid of cells is read first, since styles, borders,
 * margins and column widths are all worked out from it. These results are gathered in one
 * `CellSurroundings`, which `readRows` hands on to the reading of each cell. That object also
 * carries a running `RowExcess`, so rows have to be read from top to bottom, and each table needs
 * its own.
 */
import { once } from 'es-toolkit'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { hasOn, propertyValue, readPx } from '../property-values.ts'
import type { Palette } from '../styles/palette.ts'
import { type BordersOfCells, doubleBorders, hasCellLines, resolveBorders } from './cell-borders.ts'
import { readMargins } from './cell-margins.ts'
import { cellStyles } from './cell-styles.ts'
import { columnRooms, roomsApart } from './column-rooms.ts'
import { type CellSurroundings, marginsOf } from './read-cell.ts'
import { type CellStyles, readRows, showsNothing } from './read-rows.ts'
import { RowExcess } from './row-excess.ts'
import type { TablePlace } from './stated-place.ts'
import { readBorders } from './table-borders.ts'
import { type GridCell, readTableGrid, type TableGrid } from './table-grid.ts'
import { isAtFoot, placeColumns } from './table-place.ts'
import type { TableStyle } from './table-style.ts'

/** px that cells keep from their edges where their lines still look like a double one */
const widestGap = 1.5

/**
 * Undefined for a table without rows, and for one at the foot of a page that shows nothing: it takes no room from the text.
 */
export function readTable(
  element: XmlElement,
  source: DocxSource,
  frame: Frame,
  readBlocks: CellSurroundings['readBlocks'],
): NodeJson | undefined {
  const grid = readTableGrid(element, source)
  if (grid.rows.length === 0) return undefined
  const properties = childElement(element, 'w:tblPr')
  const style = source.tableStyles.of(propertyValue(properties, 'w:tblStyle'))
  const styles = cellStyles(grid, style, properties)
  // A missing or negative spacing counts as 0, so later code can take `spacing > 0` to mean that
  // the cells stand apart.
  const gap = readPx(childElement(properties, 'w:tblCellSpacing')?.attributes['w:w'])
  const spacing = Math.max(0, gap ?? 0)
  const borders = bordersOfCells(grid, style, styles, properties, spacing, source.palette)
  const margins = readMargins(childElement(properties, 'w:tblCellMar'), style.margins)
  // Measuring looks at the cells' texts, so it waits until something asks for it; `once` keeps the
  // result for further calls.
  const measure = once(() =>
    roomsApart(
      columnRooms(grid, margins, cell => styles.get(cell)!.text, source),
      spacing,
    ),
  )
  const placed = style.withPlace(properties)
  const measured = { element, grid, margins, measure }
  const { place, widths } = placeColumns(measured, placed, source, frame)

  // What a row says in its exceptions goes over the margins of the table, which go over those of
  // the style.
  const ofRows = grid.rows.map(({ exceptions }) =>
    readMargins(childElement(exceptions, 'w:tblCellMar'), margins),
  )
  const lines = linesAbove(grid, borders)
  const runsLeft = hasOn(properties, 'w:bidiVisual')
  const table: CellSurroundings = {
    source,
    frame,
    grid,
    widths,
    margins: ofRows,
    tops: source.settings.keepsCellTops ? grid.rows.map(() => 0) : topsOf(grid, styles, ofRows),
    spacing,
    lines,
    runsLeft,
    readBlocks,
    rowExcess: new RowExcess(),
  }
  const rows = readRows(table, styles, borders)
  // Whether a table shows nothing is judged by its finished rows, so they are read even if the
  // table is then dropped.
  const belongsAtFoot = isAtFoot(properties)
  if (belongsAtFoot && rows.every(showsNothing)) return undefined
  // `readRows` mirrors the cells of such a table, so its widths have to turn with them: [50, 100]
  // becomes [100, 50].
  const attrs = tableAttrs(place, runsLeft ? widths.toReversed() : widths)
  if (belongsAtFoot) attrs.isAtFoot = true
  return { type: 'table', attrs, content: rows }
}

function tableAttrs({ align, indent }: TablePlace, widths: readonly number[]): AttrsJson<'table'> {
  const attrs: AttrsJson<'table'> = { colgroup: widths.map(width => ({ width })) }
  if (align) attrs.align = align
  if (indent) attrs.indent = round(indent)
  return attrs
}

function bordersOfCells(
  grid: TableGrid,
  style: TableStyle,
  styles: CellStyles,
  properties: XmlElement | undefined,
  spacing: number,
  palette: Palette,
): BordersOfCells {
  const own = readBorders(childElement(properties, 'w:tblBorders'), palette)
  // The table's own borders come last, to win over those of its style.
  const lines = { ...style.borders, ...own }
  const borders = resolveBorders(grid, lines, styles, palette)
  // A spacing of 1 px can make double lines, while 0 or 2 px leaves the borders as they were
  // resolved.
  const isParted = spacing > 0 && spacing <= widestGap && hasCellLines(grid, lines, palette)
  return isParted ? doubleBorders(borders, spacing) : borders
}

/** px by row: the texts of all its cells begin below the widest margin. */
function topsOf(
  { rows }: TableGrid,
  styles: CellStyles,
  margins: CellSurroundings['margins'],
): readonly number[] {
  const topOf = (cell: GridCell) => marginsOf(cell, styles.get(cell)!, margins)?.top ?? 0
  // The 0 stands for rows without cells of their own, where `Math.max` would give -Infinity. Tops
  // of 2 and 7 px give 7 for the whole row.
  return rows.map(({ slots }) => Math.max(0, ...slots.filter(cell => !!cell).map(topOf)))
}

/** px by row: the widest line above any of its cells. All of the row stands below that. */
function linesAbove({ rows }: TableGrid, borders: BordersOfCells): readonly number[] {
  const widthOf = (cell: GridCell) => {
    const { width = 0, excess = 0 } = borders.get(cell)?.top ?? {}
    return width - excess
  }
  return rows.map(({ slots }) => Math.max(0, ...slots.filter(cell => !!cell).map(widthOf)))
}
