import { once, sum } from 'es-toolkit'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { mirrored } from '../../mirrored-row.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import { hasOn, propertyValue, readPx } from '../property-values.ts'
import { resolveBorders } from './cell-borders.ts'
import { readMargins } from './cell-margins.ts'
import { columnRooms } from './column-rooms.ts'
import { columnWidths, storedWidths } from './column-widths.ts'
import { type CellSurroundings, readCell, rowHeight } from './read-cell.ts'
import { keepWords } from './share-room.ts'
import { type GridCell, readTableGrid } from './table-grid.ts'
import { isAtFoot, keptOnPaper, placeOf, scaleOf } from './table-place.ts'
import { type CellStyle, readBorders, readTableLook } from './table-style.ts'

/** A table that keeps this share of its width has room for its words as before. */
const nearlyWhole = 0.95

/** Undefined for a table without rows, and for one at the foot of a page that shows nothing: it takes no room from the text. */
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
  const margins = readMargins(childElement(properties, 'w:tblCellMar'), style.margins)
  const runsLeft = hasOn(properties, 'w:bidiVisual')

  const look = readTableLook(childElement(properties, 'w:tblLook'))
  const size = { top: 0, left: 0, bottom: grid.rows.length - 1, right: grid.columns - 1 }
  const own = readBorders(childElement(properties, 'w:tblBorders'), source.palette)
  const styles = new Map<GridCell, CellStyle>()
  const borders = resolveBorders(grid, { ...style.borders, ...own }, source.palette, cell => {
    const cellStyle = style.cellAt(cell.row, cell.column, cell.columns, look, size)
    styles.set(cell, cellStyle)
    return cellStyle
  })

  const measure = once(() => columnRooms(grid, margins, cell => styles.get(cell)!.text, source))
  const wanted = columnWidths(element, grid, frame.width, measure)
  const wantedPlace = placeOf(properties, margins, source, frame)
  const place = keptOnPaper(wantedPlace, sum(wanted), source, frame)
  const scale = scaleOf(place, wanted, source, frame)
  const scaled = wanted.map(width => width * scale)
  const isNarrowed = sum(scaled) < nearlyWhole * sum(storedWidths(element, grid, frame.width))
  const widths = (isNarrowed ? keepWords(scaled, measure()) : scaled).map(round)

  const spacing = readPx(childElement(properties, 'w:tblCellSpacing')?.attributes['w:w']) ?? 0
  const table = { source, frame, grid, widths, margins, spacing, runsLeft, readBlocks }
  const rows = grid.rows.map((row): NodeJson => {
    const hasCells = row.slots.some(Boolean)
    const content = row.slots.map((cell): NodeJson => {
      if (cell === null) return covered
      if (cell === undefined) return hasCells ? gap : lineOfGap
      return readCell(cell, styles.get(cell)!, borders.get(cell)!, table)
    })
    const attrs: AttrsJson<'table_row'> = { height: rowHeight(row.properties) }
    if (hasOn(row.properties, 'w:cantSplit')) attrs.keep_together = true
    if (hasOn(row.properties, 'w:tblHeader')) attrs.is_heading = true
    const drawn = runsLeft ? mirrored(content) : content
    const node: NodeJson = { type: 'table_row', attrs, content: drawn }
    if (frame.isBody) source.paint.followRow(node, source.paragraphs.usual)
    return node
  })
  if (isAtFoot(properties) && rows.every(showsNothing)) return undefined
  const drawnWidths = runsLeft ? widths.toReversed() : widths
  const attrs: AttrsJson<'table'> = { colgroup: drawnWidths.map(width => ({ width })) }
  if (place.align) attrs.align = place.align
  if (place.indent) attrs.indent = round(place.indent)
  return { type: 'table', attrs, content: rows }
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
  } satisfies AttrsJson<'table_cell'>,
  content: [flatParagraph()],
}

/** Where cells from above are all that a row has, it still is as high as a line. */
const lineOfGap: NodeJson = { ...gap, content: [{ type: 'paragraph' }] }

/** Whether the row has neither text nor lines nor colours. */
function showsNothing({ content: cells = [] }: NodeJson): boolean {
  return cells.every(cell => {
    if (cell === covered) return true
    const { attrs = {}, content = [] } = cell
    const hasLine = lineWidths.some(name => attrs[name] !== 0)
    return !hasLine && !attrs.backgroundColor && content.every(isEmptyLine)
  })
}

const lineWidths = [
  'borderLeftWidth',
  'borderTopWidth',
  'borderRightWidth',
  'borderBottomWidth',
] as const

function isEmptyLine({ type, attrs, content = [] }: NodeJson): boolean {
  return type === 'paragraph' && content.length === 0 && !attrs?.listId && !attrs?.backgroundColor
}
