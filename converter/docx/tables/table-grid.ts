import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue, readTwips, wholeNumber } from '../property-values.ts'
import { blockWrappers } from '../sections/sections.ts'

/** Office programs stop at 63 columns. */
const maximalColumns = 128

export interface GridCell {
  readonly element: XmlElement
  readonly properties: XmlElement | undefined
  readonly row: number
  readonly column: number
  readonly columns: number
  rows: number
  /** The cell at the lower end of a merge, whose lower border counts. */
  lowest: XmlElement | undefined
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
}

export function readTableGrid(table: XmlElement): TableGrid {
  const rows: GridRow[] = []
  /** The cells that merge downwards, by column. */
  const open = new Map<number, GridCell>()
  let columns = 1
  for (const element of elementsNamed(table, 'w:tr')) {
    const properties = childElement(element, 'w:trPr')
    if (childElement(properties, 'w:del')) continue
    const slots: GridRow['slots'] = []
    const skip = (name: string) => {
      const count = Math.min(
        wholeNumber(propertyValue(properties, name)) ?? 0,
        maximalColumns - slots.length,
      )
      for (let i = 0; i < count; i++) slots.push(undefined)
    }
    skip('w:gridBefore')
    for (const cell of elementsNamed(element, 'w:tc')) {
      if (slots.length >= maximalColumns) break
      addCell(cell, rows.length, slots, open)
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
  return { rows, columns }
}

function addCell(
  element: XmlElement,
  row: number,
  slots: GridRow['slots'],
  open: Map<number, GridCell>,
): void {
  const properties = childElement(element, 'w:tcPr')
  const column = slots.length
  const span = Math.max(wholeNumber(propertyValue(properties, 'w:gridSpan')) ?? 1, 1)
  const columns = Math.min(span, maximalColumns - column)
  const merge = childElement(properties, 'w:vMerge')
  const above = open.get(column)
  if (merge && merge.attributes['w:val'] !== 'restart' && above?.columns === columns) {
    above.rows++
    above.lowest = properties
    for (let i = 0; i < columns; i++) slots.push(null)
    return
  }
  const cell: GridCell = { element, properties, row, column, columns, rows: 1, lowest: properties }
  if (merge) open.set(column, cell)
  else open.delete(column)
  slots.push(cell)
  for (let i = 1; i < columns; i++) slots.push(null)
}

/** Rows and cells may stand in content controls. */
function elementsNamed(parent: XmlElement, name: string): XmlElement[] {
  return elements(parent).flatMap(child => {
    if (child.name === name) return [child]
    return blockWrappers.has(child.name) ? elementsNamed(child, name) : []
  })
}

/** px of every column, from the table's own grid or else from its cells. */
export function columnWidths(table: XmlElement, grid: TableGrid, available: number): number[] {
  const declared = elements(childElement(table, 'w:tblGrid') ?? table)
    .filter(({ name }) => name === 'w:gridCol')
    .map(({ attributes }) => (readTwips(attributes['w:w']) ?? 0) / 15)
  const widths = Array.from({ length: grid.columns }, (_, column) => declared[column] ?? 0)
  for (const { slots } of grid.rows) {
    for (const cell of slots) {
      if (!cell || widths[cell.column]! > 0) continue
      const width = readTableWidth(childElement(cell.properties, 'w:tcW'), available)
      if (width) fillWidths(widths, cell, width)
    }
  }
  const known = widths.filter(width => width > 0)
  const rest = Math.max(available - known.reduce((sum, width) => sum + width, 0), 0)
  const share = Math.max(rest / Math.max(widths.length - known.length, 1), 20)
  const full = widths.map(width => (width > 0 ? width : share))

  const properties = childElement(table, 'w:tblPr')
  const wanted = childElement(properties, 'w:tblW')
  const isShare = wanted?.attributes['w:type'] === 'pct' || wanted?.attributes['w:w']?.endsWith('%')
  const total = full.reduce((sum, width) => sum + width, 0)
  // The grid is what was drawn last; only a share of the page, or a grid without widths, is worked out anew.
  const target = isShare || known.length === 0 ? readTableWidth(wanted, available) : undefined
  return target ? full.map(width => (width * target) / total) : full
}

function fillWidths(widths: number[], cell: GridCell, width: number): void {
  for (let i = 0; i < cell.columns; i++) widths[cell.column + i] ||= width / cell.columns
}

/** px; undefined for "as wide as the content". */
function readTableWidth(element: XmlElement | undefined, available: number): number | undefined {
  const text = element?.attributes['w:w']
  const type = element?.attributes['w:type'] ?? 'dxa'
  if (!text || type === 'auto' || type === 'nil') return undefined
  if (text.endsWith('%')) return (available * Math.min(Number.parseFloat(text) || 100, 200)) / 100
  // Shares are told in fiftieths of a percent.
  if (type === 'pct') return (available * Math.min(Number(text) || 5000, 10_000)) / 5000
  const twips = readTwips(text)
  return twips && twips > 0 ? twips / 15 : undefined
}
