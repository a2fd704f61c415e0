import { sumBy } from 'es-toolkit'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue, wholeNumber } from '../property-values.ts'
import { mostColumns } from '../text-limits.ts'
import { cellsIn, type GridSource, listRows } from './list-cells.ts'
import { findSpansByWidth } from './spans-by-width.ts'

export interface GridCell {
  readonly element: XmlElement
  readonly properties: XmlElement | undefined
  /** its first row and column, from 0 */
  readonly row: number
  readonly column: number
  /** how many columns and rows it covers */
  readonly columns: number
  rows: number
  /** Those of the cell at the lower end of a merge, whose lower border counts. Of any other cell its own. */
  lowestProperties: XmlElement | undefined
}

export interface GridRow {
  readonly properties: XmlElement | undefined
  /** Borders and the like that the row has instead of the table's. */
  readonly exceptions: XmlElement | undefined
  /** One per column: the cell that begins there, null where another one covers it, undefined for a gap. */
  readonly slots: (GridCell | null | undefined)[]
}

/** A table's cells, each in its place. */
export interface TableGrid {
  readonly rows: readonly GridRow[]
  readonly columns: number
  /** of the columns, as parts of the table's width, where only the widths of cells tell them */
  readonly shares?: readonly number[]
}

export function readTableGrid(table: XmlElement, source: GridSource): TableGrid {
  const rows: GridRow[] = []
  /** The cells that merge downwards, by column. */
  const open = new Map<number, GridCell>()
  let columns = 1
  const found = listRows(table, source)
  const cells = found.map(row => cellsIn(row, source))
  const byWidth = findSpansByWidth(cells)
  for (const element of found) {
    const properties = childElement(element, 'w:trPr')
    const slots: GridRow['slots'] = []
    const skip = (name: string) => {
      const count = Math.min(
        wholeNumber(propertyValue(properties, name)) ?? 0,
        mostColumns - slots.length,
      )
      for (let i = 0; i < count; i++) slots.push(undefined)
    }
    skip('w:gridBefore')
    for (const [cell, ...covered] of joinCells(cells[rows.length]!)) {
      if (slots.length >= mostColumns) break
      const span = byWidth?.spans.get(cell) ?? columnsOf(cell) + sumBy(covered, columnsOf)
      addCell(cell, span, rows.length, slots, open)
    }
    skip('w:gridAfter')
    columns = Math.max(columns, slots.length)
    // A merge ends where a row doesn't go on with it.
    for (const [column, cell] of open) {
      if (cell.row + cell.rows <= rows.length) open.delete(column)
    }
    rows.push({ properties, exceptions: childElement(element, 'w:tblPrEx'), slots })
  }
  for (const { slots } of rows) while (slots.length < columns) slots.push(undefined)
  return { rows, columns, shares: byWidth?.shares }
}

/** Each cell with those to its right that it covers, which older files keep. */
function joinCells(cells: readonly XmlElement[]): [XmlElement, ...XmlElement[]][] {
  const joined: [XmlElement, ...XmlElement[]][] = []
  for (const cell of cells) {
    const merge = childElement(childElement(cell, 'w:tcPr'), 'w:hMerge')
    const isCovered = merge !== undefined && merge.attributes['w:val'] !== 'restart'
    if (isCovered && joined.length > 0) joined.at(-1)!.push(cell)
    else joined.push([cell])
  }
  return joined
}

function columnsOf(cell: XmlElement): number {
  const span = propertyValue(childElement(cell, 'w:tcPr'), 'w:gridSpan')
  return Math.max(wholeNumber(span) ?? 1, 1)
}

function addCell(
  element: XmlElement,
  span: number,
  row: number,
  slots: GridRow['slots'],
  open: Map<number, GridCell>,
): void {
  const properties = childElement(element, 'w:tcPr')
  const column = slots.length
  const columns = Math.min(span, mostColumns - column)
  const merge = childElement(properties, 'w:vMerge')
  const above = open.get(column)
  if (merge && merge.attributes['w:val'] !== 'restart' && above?.columns === columns) {
    above.rows++
    above.lowestProperties = properties
    for (let i = 0; i < columns; i++) slots.push(null)
    return
  }
  const place = { row, column, columns, rows: 1 }
  const cell: GridCell = { element, properties, ...place, lowestProperties: properties }
  if (merge) open.set(column, cell)
  else open.delete(column)
  slots.push(cell)
  for (let i = 1; i < columns; i++) slots.push(null)
}
