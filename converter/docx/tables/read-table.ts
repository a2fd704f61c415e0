import type { NodeJson } from '../../document-json.ts'
import { mirrored } from '../../mirrored-row.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import { hasOn, propertyValue, readLength } from '../property-values.ts'
import { type Border, noBorder } from '../styles/borders.ts'
import { type CellBorders, resolveBorders } from './cell-borders.ts'
import { additionalMargins, cellPadding, type Margins, readMargins } from './cell-margins.ts'
import { isCroppedTo } from './cropped-cell.ts'
import { columnWidths, type GridCell, readTableGrid } from './table-grid.ts'
import { readBorders, readTableLook, type TableStyle } from './table-style.ts'
import { type TurnedText, turnedAlign, turnedTextOf } from './turned-cell.ts'

/** px that the text of a cell has in any case */
export const leastWidth = 10

/** px */
const usualRow = 18

/** px that a table which is too wide for the paper keeps from its edge */
const paperEdge = 12

/** Reads the blocks of a cell. */
type CellReader = (cell: XmlElement, frame: Frame, turned: TurnedText | undefined) => NodeJson[]

/** Undefined for a table without rows. */
export function readTable(
  element: XmlElement,
  source: DocxSource,
  frame: Frame,
  readCell: CellReader,
): NodeJson | undefined {
  const grid = readTableGrid(element)
  if (grid.rows.length === 0) return undefined
  const properties = childElement(element, 'w:tblPr')
  const style = source.tableStyles.of(propertyValue(properties, 'w:tblStyle'))
  const look = readTableLook(childElement(properties, 'w:tblLook'))
  const own = readBorders(childElement(properties, 'w:tblBorders'), source.palette)
  const margins = readMargins(childElement(properties, 'w:tblCellMar'), style.margins)
  const stored = columnWidths(element, grid, frame.width)
  const total = stored.reduce((sum, width) => sum + width, 0)
  const place = placeOf(properties, margins, source, frame)
  const room = roomOnPaper(place, source, frame)
  const scale = total > room ? Math.max(room - paperEdge, frame.width) / total : 1
  const widths = stored.map(width => round(width * scale))
  const runsLeft = hasOn(properties, 'w:bidiVisual')
  const size = { top: 0, left: 0, bottom: grid.rows.length - 1, right: grid.columns - 1 }

  const cells = new Map<GridCell, { style: ReturnType<TableStyle['cellAt']> }>()
  const borders = resolveBorders(grid, { ...style.borders, ...own }, source.palette, cell => {
    const cellStyle = style.cellAt(cell.row, cell.column, cell.columns, look, size)
    cells.set(cell, { style: cellStyle })
    return cellStyle
  })

  const rows = grid.rows.map((row): NodeJson => {
    const hasCells = row.slots.some(Boolean)
    const content = row.slots.map((cell): NodeJson => {
      if (cell === null) return covered
      if (cell === undefined) return hasCells ? gap : lineOfGap
      return cellNode(cell, cells.get(cell)!.style, borders.get(cell)!)
    })
    return {
      type: 'table_row',
      attrs: { height: rowHeight(row.properties) },
      content: runsLeft ? mirrored(content) : content,
    }
  })
  const drawnWidths = runsLeft ? widths.toReversed() : widths
  return {
    type: 'table',
    attrs: {
      colgroup: drawnWidths.map(width => ({ width })),
      ...(place.align && { align: place.align }),
      ...(place.indent && { indent: round(place.indent) }),
    },
    content: rows,
  }

  function cellNode(
    cell: GridCell,
    cellStyle: ReturnType<TableStyle['cellAt']>,
    edges: CellBorders,
  ): NodeJson {
    const shading = childElement(cell.properties, 'w:shd')
    const background = shading ? source.palette.shading(shading) : cellStyle.background
    const ground = background === undefined || background === 'none' ? frame.ground : background
    const cellMargins = readMargins(childElement(cell.properties, 'w:tcMar'), margins)
    const additional = additionalMargins(cellMargins)
    let width = -2 * cellPadding - (additional?.left ?? 0) - (additional?.right ?? 0)
    for (let i = 0; i < cell.columns; i++) width += widths[cell.column + i] ?? 0
    const align = propertyValue(cell.properties, 'w:vAlign') ?? cellStyle.verticalAlign
    const attrs: Record<string, unknown> = {
      verticalAlign: align === 'center' ? 'middle' : align === 'bottom' ? 'bottom' : 'top',
      ...borderAttrs('Left', runsLeft ? edges.right : edges.left),
      ...borderAttrs('Top', edges.top),
      ...borderAttrs('Right', runsLeft ? edges.left : edges.right),
      ...borderAttrs('Bottom', edges.bottom),
    }
    if (cell.columns > 1) attrs.colspan = cell.columns
    if (cell.rows > 1) attrs.rowspan = cell.rows
    if (background && background !== 'none') attrs.backgroundColor = background
    const inner: Frame = {
      width: Math.max(width, leastWidth),
      depth: frame.depth + 1,
      isBody: false,
      cell: cellStyle.text,
      margins: additional,
      ground,
      textColor: frame.textColor,
    }
    const { properties } = grid.rows[cell.row]!
    const isExact = childElement(properties, 'w:trHeight')?.attributes['w:hRule'] === 'exact'
    const turned = turnedTextOf(
      cell.element,
      cell.properties,
      heightOf(cell) - (cellMargins?.top ?? 0) - (cellMargins?.bottom ?? 0),
      isExact && cell.rows === 1,
      inner.width,
      source,
    )
    if (turned) attrs.verticalAlign = turnedAlign(turned)
    const content = readCell(cell.element, inner, turned)
    const { top = noBorder, bottom = noBorder } = edges
    const height = rowHeight(properties) - (top.width + bottom.width) / 2
    if (isExact && cell.rows === 1 && isCroppedTo(height, content)) {
      attrs.maxHeight = round(Math.max(0, height))
    }
    return { type: 'table_cell', attrs, content }
  }

  /** px that a cell has at least */
  function heightOf({ row, rows }: GridCell): number {
    const heights = grid.rows.slice(row, row + rows).map(({ properties }) => rowHeight(properties))
    // Rows that don't say how high they are have a line of text.
    return rows === 1
      ? heights[0]!
      : heights.reduce((sum, height) => sum + Math.max(height, usualRow), 0)
  }
}

/** px that the row is high at least */
function rowHeight(properties: XmlElement | undefined): number {
  const height = readLength(propertyValue(properties, 'w:trHeight')) ?? 0
  return Math.max(1, Math.min(height, 2000))
}

/** Where a table stands between the margins. */
interface TablePlace {
  readonly align?: 'center' | 'right'
  /** px from the text's left edge, of a table that is aligned there */
  readonly indent?: number
}

function placeOf(
  properties: XmlElement | undefined,
  margins: Margins | undefined,
  source: DocxSource,
  frame: Frame,
): TablePlace {
  const place = childElement(properties, 'w:tblpPr')?.attributes
  const align = place?.['w:tblpXSpec'] ?? propertyValue(properties, 'w:jc')
  if (align === 'center') return { align }
  if (align === 'right' || align === 'end' || hasOn(properties, 'w:bidiVisual')) {
    return { align: 'right' }
  }
  const indent = place
    ? (readLength(place['w:tblpX']) ?? 0) -
      (place['w:horzAnchor'] === 'page' ? source.page.left : 0)
    : (readLength(childElement(properties, 'w:tblInd')?.attributes['w:w']) ?? 0)
  // Older documents line up a table's text with the text around it, not its border.
  const isNested = frame.cell !== undefined
  const overhang =
    source.settings.alignsTableBorders || isNested
      ? 0
      : cellPadding + (additionalMargins(margins)?.left ?? 0)
  // The engine knows one distance for the sides of all cells.
  return { indent: indent - overhang + (frame.margins?.left ?? 0) }
}

/**
 * The px that a table has in its place. It may reach into the margins; one from a section with wider pages
 * would lose columns.
 */
function roomOnPaper(
  { align, indent = 0 }: TablePlace,
  { page }: DocxSource,
  { depth }: Frame,
): number {
  if (depth > 0) return Number.POSITIVE_INFINITY
  if (align === 'center') return page.width
  return align ? page.left + page.contentWidth : page.width - page.left - indent
}

/** Every row has a cell for every column; this one lies under a merged cell. */
const covered: NodeJson = { type: 'table_cell', content: [{ type: 'paragraph' }] }

/** A row may begin and end within the table. What is left free doesn't make it higher. */
const gap: NodeJson = {
  type: 'table_cell',
  attrs: {
    borderLeftWidth: 0,
    borderTopWidth: 0,
    borderRightWidth: 0,
    borderBottomWidth: 0,
  },
  content: [flatParagraph()],
}

/** Where cells from above are all that a row has, it still is as high as a line. */
const lineOfGap: NodeJson = { ...gap, content: [{ type: 'paragraph' }] }

export function borderAttrs(side: string, border: Border = noBorder): Record<string, unknown> {
  const attrs: Record<string, unknown> = { [`border${side}Width`]: border.width }
  if (border.width === 0) return attrs
  if (border.style !== 'solid') attrs[`border${side}Style`] = border.style
  attrs[`border${side}Color`] = border.color
  return attrs
}
