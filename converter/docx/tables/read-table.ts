import type { NodeJson } from '../../document-json.ts'
import { mirrored } from '../../mirrored-row.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { hasOn, propertyValue, readLength } from '../property-values.ts'
import { type Border, noBorder } from '../styles/borders.ts'
import { type CellBorders, resolveBorders } from './cell-borders.ts'
import { additionalMargins, cellPadding, type Margins, readMargins } from './cell-margins.ts'
import { isCroppedTo } from './cropped-cell.ts'
import { columnWidths, type GridCell, readTableGrid } from './table-grid.ts'
import { readBorders, readTableLook, type TableStyle } from './table-style.ts'

/** px that the text of a cell has in any case */
export const leastWidth = 10

/** Undefined for a table without rows. `readCell` reads the blocks of a cell. */
export function readTable(
  element: XmlElement,
  source: DocxSource,
  frame: Frame,
  readCell: (cell: XmlElement, frame: Frame) => NodeJson[],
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
  const wanted = placeOf(properties, margins, source, frame)
  const isTooWide = leavesPaper(total, wanted, source, frame)
  const place = isTooWide ? { ...wanted, indent: 0 } : wanted
  const widths = stored.map(width => round(isTooWide ? (width * frame.width) / total : width))
  const runsLeft = hasOn(properties, 'w:bidiVisual')
  const size = { top: 0, left: 0, bottom: grid.rows.length - 1, right: grid.columns - 1 }

  const cells = new Map<GridCell, { style: ReturnType<TableStyle['cellAt']> }>()
  const borders = resolveBorders(grid, { ...style.borders, ...own }, source.palette, cell => {
    const cellStyle = style.cellAt(cell.row, cell.column, cell.columns, look, size)
    cells.set(cell, { style: cellStyle })
    return cellStyle
  })

  const rows = grid.rows.map((row): NodeJson => {
    const content = row.slots.map((cell): NodeJson => {
      if (cell === null) return covered
      if (cell === undefined) return gap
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
    }
    const content = readCell(cell.element, inner)
    const { properties } = grid.rows[cell.row]!
    const { top = noBorder, bottom = noBorder } = edges
    const height = rowHeight(properties) - (top.width + bottom.width) / 2
    const isExact = childElement(properties, 'w:trHeight')?.attributes['w:hRule'] === 'exact'
    if (isExact && cell.rows === 1 && isCroppedTo(height, content)) {
      attrs.maxHeight = round(Math.max(0, height))
    }
    return { type: 'table_cell', attrs, content }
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
  return { indent: indent - overhang }
}

/** Tables may reach into the margins; one from a section with wider pages would lose columns. */
function leavesPaper(
  width: number,
  { align, indent = 0 }: TablePlace,
  { page }: DocxSource,
  { depth }: Frame,
): boolean {
  if (depth > 0) return false
  if (align === 'center') return width > page.width
  return width > (align ? page.left + page.contentWidth : page.width - page.left - indent)
}

/** Every row has a cell for every column; this one lies under a merged cell. */
const covered: NodeJson = { type: 'table_cell', content: [{ type: 'paragraph' }] }

/** A row may begin and end within the table. */
const gap: NodeJson = {
  type: 'table_cell',
  attrs: {
    borderLeftWidth: 0,
    borderTopWidth: 0,
    borderRightWidth: 0,
    borderBottomWidth: 0,
  },
  content: [{ type: 'paragraph' }],
}

export function borderAttrs(side: string, border: Border = noBorder): Record<string, unknown> {
  const attrs: Record<string, unknown> = { [`border${side}Width`]: border.width }
  if (border.width === 0) return attrs
  if (border.style !== 'solid') attrs[`border${side}Style`] = border.style
  attrs[`border${side}Color`] = border.color
  return attrs
}
