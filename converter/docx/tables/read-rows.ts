import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { mirrored } from '../../mirrored-row.ts'
import { pageStartsOf } from '../../node-attrs.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import { hasOn } from '../property-values.ts'
import type { BordersOfCells } from './cell-borders.ts'
import { type CellSurroundings, readCell } from './read-cell.ts'
import { isExactRow, rowHeight, usualRow } from './row-height.ts'
import type { GridCell, GridRow } from './table-grid.ts'
import type { CellStyle } from './table-style.ts'

/** What the table's style says of each cell. */
export type CellStyles = ReadonlyMap<GridCell, CellStyle>

export function readRows(
  table: CellSurroundings,
  styles: CellStyles,
  borders: BordersOfCells,
): NodeJson[] {
  const { rows } = table.grid
  const heights = wholeHeights(rows, table.lines)
  return rows.map((row, index) =>
    readRow(row, heights[index]!, table, cell =>
      readCell(cell, styles.get(cell)!, borders.get(cell)!, table),
    ),
  )
}

/** The engine draws whole px. Rounded up, the rows of a form that fills its page would need a second one. */
function wholeHeights(rows: readonly GridRow[], lines: readonly number[]): number[] {
  let excess = 0
  return rows.map(({ properties }, index) => {
    const height = rowHeight(properties) + (isExactRow(properties) ? 0 : lines[index]!)
    if (Number.isInteger(height)) return height
    const whole = Math.max(1, Math.floor(height - excess))
    excess += whole - height
    return whole
  })
}

function readRow(
  { properties, slots }: GridRow,
  height: number,
  { source, frame, runsLeft, rowExcess }: CellSurroundings,
  read: (cell: GridCell) => NodeJson,
): NodeJson {
  const free = slots.some(Boolean) ? gap : lineOfGap
  const cells = slots.map(cell => {
    if (cell === null) return covered
    return cell ? read(cell) : free
  })
  dropReturns(cells)
  rowExcess.endRow(rowHeight(properties))
  const attrs: AttrsJson<'table_row'> = { height }
  if (hasOn(properties, 'w:cantSplit')) attrs.keep_together = true
  if (hasOn(properties, 'w:tblHeader')) attrs.is_heading = true
  const content = runsLeft ? mirrored(cells) : cells
  const node: NodeJson = { type: 'table_row', attrs, content }
  if (frame.isBody) source.pages.followRow(node, source.paragraphs.usual)
  return node
}

/**
 * Files note where their author saw another page than before. If a page began within a cell, the cell beside it has such a
 * note at its top, as it is back on the page before. No page begins there, so these notes are dropped.
 */
function dropReturns(cells: readonly NodeJson[]): void {
  let isBesideText = false
  for (const { content = [] } of cells) {
    const text = content.find(block => !isEmptyLine(block))
    if (!text) continue
    const starts = pageStartsOf(text)
    if (isBesideText && starts?.[0] === 0) {
      text.attrs = { ...text.attrs, pageStarts: starts.slice(1) }
    }
    isBesideText = true
  }
}

/** Every row has a cell for every column; this one lies under a merged cell. `showsNothing` knows it by identity. */
const covered: NodeJson = { type: 'table_cell', content: [{ type: 'paragraph' }] }

const noLines = {
  borderLeftWidth: 0,
  borderTopWidth: 0,
  borderRightWidth: 0,
  borderBottomWidth: 0,
} satisfies AttrsJson<'table_cell'>
const lineWidths = Object.keys(noLines) as (keyof typeof noLines)[]

/** A row may begin and end within the table. What is left free doesn't make it higher. */
const gap: NodeJson = {
  type: 'table_cell',
  attrs: noLines,
  content: [flatParagraph()],
}

/** Where cells from above are all that a row has, it still is as high as a line. */
const lineOfGap: NodeJson = { ...gap, content: [flatParagraph(usualRow)] }

/** Whether the row has neither text nor lines nor colours. */
export function showsNothing({ content: cells = [] }: NodeJson): boolean {
  return cells.every(cell => {
    if (cell === covered) return true
    const { attrs = {}, content = [] } = cell
    const hasLine = lineWidths.some(name => attrs[name] !== 0)
    return !hasLine && !attrs.backgroundColor && content.every(isEmptyLine)
  })
}

function isEmptyLine({ type, attrs, content = [] }: NodeJson): boolean {
  return type === 'paragraph' && content.length === 0 && !attrs?.listId && !attrs?.backgroundColor
}
