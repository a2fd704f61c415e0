import { sortBy, sum } from 'es-toolkit'
import { pxFromTwips } from '../../drawing/units.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../property-values.ts'
import type { GridCell, TableGrid } from './table-grid.ts'

/** px that a column has at least, where others take all the room */
export const leastColumn = 20

/** px that a column with a letter has at least */
const leastLetter = 10

/** px between widths that were meant to be the same */
const tolerance = 1

/**
 * px of every column, 0 of those that the file leaves open. `available` px are there for the table.
 *
 * If only the cells' widths tell how many columns there are, they also tell how wide these are (`findSpansByWidth`). Else the
 * table's grid counts, and for columns that it leaves open the cells. A grid of equal columns may be a mere default, so there
 * the cells come first (`meantWidths`).
 */
export function storedWidths(table: XmlElement, grid: TableGrid, available: number): number[] {
  const drawn = withLetters(gridWidths(table, grid), table)
  const whole = tableWidth(table, available)
  if (grid.shares) {
    // All rows with cells are as wide.
    const { slots = [] } = grid.rows.find(row => row.slots.some(Boolean)) ?? {}
    const width = sum(slots.map(cell => (cell ? cellWidth(cell, whole ?? available) : 0)))
    return grid.shares.map(share => share * width)
  }
  const ofCells = withLetters(cellWidths(grid, whole ?? available), table)
  return areEqual(drawn)
    ? meantWidths(table, drawn, ofCells)
    : drawn.map((width, column) => width || ofCells[column]!)
}

/**
 * px of the columns of a grid in which all are equally wide. Programs that lay out no tables themselves write such ones, and
 * what they mean for the cells, if anything.
 */
function meantWidths(table: XmlElement, drawn: number[], ofCells: readonly number[]): number[] {
  const [common = 0] = drawn
  const said = ofCells.filter(width => width > 0)
  const [first] = said
  const isWide = common >= leastColumn
  // Where a table has less room than its cells are to have, its columns are narrower.
  const isNarrowed = first !== undefined && areEqual(said) && first >= common - tolerance
  if (isWide && isNarrowed) return drawn
  const isMeant = isWide && (isFixed(table) || drawn.length === 1)
  const other = isMeant ? common : 0
  return ofCells.map(width => width || other)
}

/** Scripts may write 30 and 70 for shares of a table. Where no column has room for a letter, they say nothing. */
function withLetters(widths: number[], table: XmlElement): number[] {
  return isFixed(table) || Math.max(...widths) >= leastLetter ? widths : widths.map(() => 0)
}

const areEqual = (widths: readonly number[]): boolean =>
  Math.max(...widths) - Math.min(...widths) <= tolerance

/** px that the table's own grid has for its columns, 0 of those that it leaves open */
export function gridWidths(table: XmlElement, { columns }: TableGrid): number[] {
  const widths = childrenNamed(childElement(table, 'w:tblGrid'), 'w:gridCol').map(
    ({ attributes }) => pxFromTwips(readTwips(attributes['w:w']) ?? 0),
  )
  return Array.from({ length: columns }, (_, column) => Math.max(0, widths[column] ?? 0))
}

function cellWidths(grid: TableGrid, available: number): number[] {
  const widths = Array.from({ length: grid.columns }, () => 0)
  const cells = grid.rows.flatMap(({ slots }) => slots.filter(cell => cell != null))
  // What the cell of a single column says of it is more than its part of a merged one.
  for (const cell of sortBy(cells, [({ columns }) => columns])) {
    const end = cell.column + cell.columns
    const known = widths.slice(cell.column, end)
    const open = known.filter(width => width === 0).length
    if (open === 0) continue
    const width = cellWidth(cell, available)
    const share = Math.max(0, width - sum(known)) / open
    for (let column = cell.column; column < end; column++) widths[column] ||= share
  }
  return widths
}

const cellWidth = ({ properties }: GridCell, available: number): number =>
  readWidth(childElement(properties, 'w:tcW'), available) ?? 0

/** px that the table says for all of it; undefined where its content decides. */
export const tableWidth = (table: XmlElement, available: number): number | undefined =>
  readWidth(childElement(childElement(table, 'w:tblPr'), 'w:tblW'), available)

/** Of the room around a table: shares beyond that are a mistake. */
const mostPercent = 200

/** px; undefined for "as wide as the content", for which some files say that it has no width. */
function readWidth(element: XmlElement | undefined, available: number): number | undefined {
  const text = element?.attributes['w:w']
  const type = element?.attributes['w:type'] ?? 'dxa'
  if (!text || type === 'auto' || type === 'nil' || !(Number.parseFloat(text) > 0)) return undefined
  const share = Number.parseFloat(text)
  if (text.endsWith('%')) return (available * Math.min(share, mostPercent)) / 100
  // Shares are told in fiftieths of a percent.
  if (type === 'pct') return (available * Math.min(share, 50 * mostPercent)) / 5000
  const twips = readTwips(text)
  return twips ? pxFromTwips(twips) : undefined
}

/** Its columns don't give way to their texts or to the room around them. */
export function isFixed(table: XmlElement): boolean {
  const layout = childElement(childElement(table, 'w:tblPr'), 'w:tblLayout')
  return layout?.attributes['w:type'] === 'fixed'
}

/** Its width is a part of the room around it. */
export function hasShare(table: XmlElement): boolean {
  const width = childElement(childElement(table, 'w:tblPr'), 'w:tblW')?.attributes
  return width?.['w:type'] === 'pct' || width?.['w:w']?.endsWith('%') === true
}

/**
 * Office programs write a width to every cell. A table without any was never laid out: its columns may be narrower than the
 * words in them.
 */
export function isLaidOut(table: XmlElement, { rows }: TableGrid): boolean {
  const hasWidth = (cell: GridCell) => childElement(cell.properties, 'w:tcW') !== undefined
  return isFixed(table) || rows.some(({ slots }) => slots.some(cell => cell && hasWidth(cell)))
}

/** Programs that lay out no tables themselves write columns of one width, whatever they say of the cells. */
export function isLaidOutEvenly(table: XmlElement, grid: TableGrid): boolean {
  return grid.columns > 1 && areEqual(gridWidths(table, grid))
}
