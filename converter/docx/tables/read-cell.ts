import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import { propertyValue } from '../property-values.ts'
import { type Border, type CellBorders, noBorder } from '../styles/borders.ts'
import { diagonalsOf, edgeAttrs, mirroredEdges } from './cell-edges.ts'
import { CellLines } from './cell-lines.ts'
import {
  addBelow,
  additionalMargins,
  addSpacing,
  gapsToLines,
  lowerTop,
  type Margins,
  readMargins,
  sideRoom,
} from './cell-margins.ts'
import { cropHeight, cropSpaceBelow } from './cropped-cell.ts'
import { isFlatCell } from './flat-cell.ts'
import type { RowExcess } from './row-excess.ts'
import { cellHeight, hasExactHeight } from './row-height.ts'
import type { GridCell, TableGrid } from './table-grid.ts'
import type { CellStyle } from './table-style.ts'
import { type TurnedText, turnedAlign, turnedTextOf } from './turned-cell.ts'

/** px that the text of a cell has in any case */
export const leastWidth = 10

/** What the cells of a table have in common. */
export interface CellSurroundings {
  readonly source: DocxSource
  /** around the table */
  readonly frame: Frame
  readonly grid: TableGrid
  /** px of the columns */
  readonly widths: readonly number[]
  /** of the cells of each row that say nothing else themselves */
  readonly margins: readonly (Margins | undefined)[]
  /** px that the text of each row keeps from its upper edge */
  readonly tops: readonly number[]
  /** px that each cell keeps from its own edge */
  readonly spacing: number
  /** px of the line above each row */
  readonly lines: readonly number[]
  /** Its first column stands at the right. */
  readonly runsLeft: boolean
  readonly rowExcess: RowExcess
  /** Reads the blocks of a cell. */
  readonly readBlocks: (
    cell: XmlElement,
    frame: Frame,
    turned: TurnedText | undefined,
  ) => NodeJson[]
}

/** What the cell keeps free, with what its row, its table and the style of that say. */
export function marginsOf(
  { properties, row }: GridCell,
  style: CellStyle,
  ofRows: CellSurroundings['margins'],
): Margins | undefined {
  const said = [...style.margins, ...childrenNamed(properties, 'w:tcMar')]
  return said.reduce((below, each) => readMargins(each, below), ofRows[row])
}

/** `style` and `edges` are what the table gives the cell. */
export function readCell(
  cell: GridCell,
  style: CellStyle,
  edges: CellBorders,
  table: CellSurroundings,
): NodeJson {
  const { source } = table
  const shading = childElement(cell.properties, 'w:shd')
  const background = shading ? source.palette.shading(shading) : style.background
  const isExact = hasExactHeight(cell, table.grid)
  const margins = marginsInRow(cell, style, edges, table)
  const seenEdges = table.runsLeft ? mirroredEdges(edges) : edges
  const lines = new CellLines(table.rowExcess.excess + sharedBy('excess', edges.top, edges.bottom))
  const frame: Frame = {
    ...frameOf(cell, style, margins, background, table),
    gaps: gapsToLines(margins, seenEdges),
    lines,
    sideLines: sharedBy('width', edges.left, edges.right),
  }
  const height = cellHeight(cell, table.grid)
  const align = alignOf(cell, style)
  const turned = turnedTextOf(cell, align, heightWithin(height, margins), isExact, frame, source)
  const content = isFlatCell(cell)
    ? [flatParagraph()]
    : table.readBlocks(cell.element, frame, turned)
  if (cell.rows === 1 && !turned && !isExact) table.rowExcess.add(lines)
  const attrs: AttrsJson<'table_cell'> = {
    verticalAlign: turned ? turnedAlign(turned, cell.element, source, style.text) : align,
    ...edgeAttrs(seenEdges),
    ...ownAttrs(cell, background, margins, table.runsLeft),
  }
  if (isExact) {
    const inner = height - sharedBy('width', edges.top, edges.bottom)
    const most = cropContent(content, inner, frame, margins, source)
    if (most !== undefined) attrs.maxHeight = round(Math.max(0, most))
  }
  return { type: 'table_cell', attrs, content }
}

/** What the engine is to keep free in the cell: with the space between cells, or with what its row's widest border takes. */
function marginsInRow(
  cell: GridCell,
  style: CellStyle,
  edges: CellBorders,
  table: CellSurroundings,
): Margins | undefined {
  const own = lowerTop(marginsOf(cell, style, table.margins), table.tops[cell.row]!)
  if (table.spacing > 0) return addSpacing(own, table.spacing, edges)
  if (cell.rows > 1 || hasExactHeight(cell, table.grid)) return own
  // The row is higher by the widest border above it, but the engine gives the cell only half of each of its own.
  const missing = table.lines[cell.row]! - sharedBy('width', edges.top, edges.bottom)
  return addBelow(own, missing)
}

/** px that two opposite lines take from the cell, or have too much: it shares each with a neighbour. */
const sharedBy = (of: 'width' | 'excess', one: Border = noBorder, other: Border = noBorder) =>
  ((one[of] ?? 0) + (other[of] ?? 0)) / 2

/** px between what the cell keeps free above and below its text */
const heightWithin = (height: number, margins: Margins | undefined): number =>
  height - (margins?.top ?? 0) - (margins?.bottom ?? 0)

function ownAttrs(
  { properties, columns, rows }: GridCell,
  background: string | undefined,
  margins: Margins | undefined,
  runsLeft: boolean,
): AttrsJson<'table_cell'> {
  const attrs: AttrsJson<'table_cell'> = {}
  if (columns > 1) attrs.colspan = columns
  if (rows > 1) attrs.rowspan = rows
  if (background && background !== 'none') attrs.backgroundColor = background
  const diagonals = diagonalsOf(properties, runsLeft)
  if (diagonals) attrs.diagonals = diagonals
  if (margins?.top) attrs.marginTop = round(margins.top)
  if (margins?.bottom) attrs.marginBottom = round(margins.bottom)
  return attrs
}

/** Gives the px that the engine is to show of a cell which is `height` px high, where it has to cut something off. */
function cropContent(
  content: readonly NodeJson[],
  height: number,
  frame: Frame,
  margins: Margins | undefined,
  { paragraphs: { usual } }: DocxSource,
): number | undefined {
  const { left = 0, right = 0 } = frame.margins ?? {}
  const width = left + frame.width + right
  const most = cropHeight(height, content, width, usual)
  if (most === undefined) cropSpaceBelow(heightWithin(height, margins), content, width, usual)
  return most
}

/** The room for the cell's text, and what its paragraphs take from the cell. */
function frameOf(
  { column, columns }: GridCell,
  { text }: CellStyle,
  margins: Margins | undefined,
  background: string | undefined,
  { frame, widths }: CellSurroundings,
): Frame {
  const whole = widths.slice(column, column + columns).reduce((sum, width) => sum + width, 0)
  return {
    width: Math.max(whole - sideRoom(margins), leastWidth),
    depth: frame.depth + 1,
    isBody: false,
    grid: frame.grid,
    cell: text,
    margins: additionalMargins(margins),
    ground: background === undefined || background === 'none' ? frame.ground : background,
    textColor: frame.textColor,
  }
}

function alignOf({ properties }: GridCell, style: CellStyle): 'top' | 'middle' | 'bottom' {
  const align = propertyValue(properties, 'w:vAlign') ?? style.verticalAlign
  return align === 'center' ? 'middle' : align === 'bottom' ? 'bottom' : 'top'
}
