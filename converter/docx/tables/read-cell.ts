import type { Size } from '#common/size.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import {
  childElement,
  childrenNamed,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import { hasOn, propertyValue, readPx } from '../property-values.ts'
import { type Border, type CellBorders, noBorder } from '../styles/borders.ts'
import { CellLines } from './cell-lines.ts'
import {
  additionalMargins,
  addSpacing,
  gapsToLines,
  lowerTop,
  type Margins,
  readMargins,
  sideRoom,
} from './cell-margins.ts'
import { cropHeight, cropSpaceBelow } from './cropped-cell.ts'
import type { RowExcess } from './row-excess.ts'
import type { GridCell, TableGrid } from './table-grid.ts'
import type { CellStyle } from './table-style.ts'
import { type TurnedText, turnedAlign, turnedTextOf } from './turned-cell.ts'

/** px that the text of a cell has in any case */
export const leastWidth = 10

/** px that a line of text needs */
export const usualRow = 18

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
  /** Its first column stands at the right. */
  readonly runsLeft: boolean
  readonly rows: RowExcess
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
  const ownMargins = lowerTop(marginsOf(cell, style, table.margins), table.tops[cell.row]!)
  const margins = table.spacing > 0 ? addSpacing(ownMargins, table.spacing, edges) : ownMargins
  const seenEdges = table.runsLeft ? mirroredEdges(edges) : edges
  const gaps = gapsToLines(margins, seenEdges)
  const { top = noBorder, bottom = noBorder } = edges
  // Each is shared with a neighbour.
  const lines = new CellLines(table.rows.excess + ((top.excess ?? 0) + (bottom.excess ?? 0)) / 2)
  const sideLines = ((edges.left?.width ?? 0) + (edges.right?.width ?? 0)) / 2
  const frame = { ...frameOf(cell, style, margins, background, table), gaps, lines, sideLines }
  const isExact = table.grid.rows
    .slice(cell.row, cell.row + cell.rows)
    .every(({ properties }) => isExactRow(properties))
  const turned = turnedTextOf(
    cell.element,
    cell.properties,
    heightOf(cell, table.grid) - (margins?.top ?? 0) - (margins?.bottom ?? 0),
    isExact,
    frame,
    source,
  )
  const content = isFlatCell(cell)
    ? [flatParagraph()]
    : table.readBlocks(cell.element, frame, turned)
  if (cell.rows === 1 && !turned && !isExact) table.rows.add(lines)
  const height = heightOf(cell, table.grid) - (top.width + bottom.width) / 2
  const attrs: AttrsJson<'table_cell'> = {
    verticalAlign: turned
      ? turnedAlign(turned, cell.element, source, style.text)
      : alignOf(cell, style),
    ...edgeAttrs(seenEdges),
  }
  if (cell.columns > 1) attrs.colspan = cell.columns
  if (cell.rows > 1) attrs.rowspan = cell.rows
  if (background && background !== 'none') attrs.backgroundColor = background
  const diagonals = diagonalsOf(cell.properties, table.runsLeft)
  if (diagonals) attrs.diagonals = diagonals
  if (margins?.top) attrs.marginTop = round(margins.top)
  if (margins?.bottom) attrs.marginBottom = round(margins.bottom)
  if (isExact) {
    const { left = 0, right = 0 } = frame.margins ?? {}
    const room = {
      width: left + frame.width + right,
      height: height - (margins?.top ?? 0) - (margins?.bottom ?? 0),
    }
    const most = cropContent(content, height, room, source)
    if (most !== undefined) attrs.maxHeight = round(Math.max(0, most))
  }
  return { type: 'table_cell', attrs, content }
}

const isExactRow = (row: XmlElement | undefined): boolean =>
  childElement(row, 'w:trHeight')?.attributes['w:hRule'] === 'exact'

/** Gives the px that the engine is to show of a cell which is `height` px high, where it has to cut something off. */
function cropContent(
  content: readonly NodeJson[],
  height: number,
  room: Size,
  { paragraphs: { usual } }: DocxSource,
): number | undefined {
  const most = cropHeight(height, content, room.width, usual)
  if (most === undefined) cropSpaceBelow(room.height, content, room.width, usual)
  return most
}

/** Whether it is empty, and the sign of its end takes no line either. */
function isFlatCell({ element, properties }: GridCell): boolean {
  const blocks = elements(element).filter(({ name }) => name !== 'w:tcPr')
  return (
    hasOn(properties, 'w:hideMark') &&
    blocks.length === 1 &&
    blocks[0]!.name === 'w:p' &&
    elements(blocks[0]!).every(isEmptyRun)
  )
}

const isEmptyRun = (run: XmlElement): boolean =>
  (run.name === 'w:pPr' && !childElement(run, 'w:numPr')) ||
  (run.name === 'w:r' &&
    run.children.every(child => isElement(child) && (child.name === 'w:rPr' || isEmptyText(child))))

const isEmptyText = (element: XmlElement): boolean =>
  element.name === 'w:t' && ownText(element) === ''

/** Which lines run through the cell. Where the table begins at the right, so do they. */
function diagonalsOf(
  properties: XmlElement | undefined,
  runsLeft: boolean,
): 'down' | 'up' | 'both' | undefined {
  const borders = childElement(properties, 'w:tcBorders')
  const has = (name: string) => {
    const kind = propertyValue(borders, name)
    return kind !== undefined && !/^(?:nil|none)$/.test(kind)
  }
  const [down, up] = [has('w:tl2br'), has('w:tr2bl')]
  if (down && up) return 'both'
  if (down) return runsLeft ? 'up' : 'down'
  return up ? (runsLeft ? 'down' : 'up') : undefined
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

/** px that a cell has at least */
function heightOf({ row, rows }: GridCell, grid: TableGrid): number {
  const heights = grid.rows.slice(row, row + rows).map(({ properties }) => rowHeight(properties))
  // Rows that don't say how high they are have a line of text.
  return rows === 1
    ? heights[0]!
    : heights.reduce((sum, height) => sum + Math.max(height, usualRow), 0)
}

/** px; hardly a page is as high */
const highestRow = 2000

/** px that the row is high at least */
export function rowHeight(properties: XmlElement | undefined): number {
  const height = readPx(propertyValue(properties, 'w:trHeight')) ?? 0
  return Math.max(1, Math.min(height, highestRow))
}

function edgeAttrs({ left, top, right, bottom }: CellBorders) {
  return {
    ...borderAttrs('Left', left),
    ...borderAttrs('Top', top),
    ...borderAttrs('Right', right),
    ...borderAttrs('Bottom', bottom),
  }
}

const mirroredEdges = ({ left, right, ...others }: CellBorders): CellBorders => ({
  ...others,
  left: right,
  right: left,
})

type Side = 'Left' | 'Top' | 'Right' | 'Bottom'

export function borderAttrs(side: Side, border: Border = noBorder): AttrsJson<'table_cell'> {
  const attrs: AttrsJson<'table_cell'> = {}
  attrs[`border${side}Width`] = border.width
  if (border.width === 0) return attrs
  if (border.style !== 'solid') attrs[`border${side}Style`] = border.style
  attrs[`border${side}Color`] = border.color
  return attrs
}
