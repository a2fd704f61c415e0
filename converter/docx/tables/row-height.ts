import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue, readPx } from '../property-values.ts'
import type { GridCell, TableGrid } from './table-grid.ts'

/** px that a line of text needs */
export const usualRow = 18

/** px; hardly a page is as high */
const highestRow = 2000

/** px that the row is high at least */
export function rowHeight(properties: XmlElement | undefined): number {
  const height = readPx(propertyValue(properties, 'w:trHeight')) ?? 0
  return Math.max(1, Math.min(height, highestRow))
}

/** px that a cell has at least */
export function cellHeight({ row, rows }: GridCell, grid: TableGrid): number {
  const heights = grid.rows.slice(row, row + rows).map(({ properties }) => rowHeight(properties))
  // Of several rows, those that don't say how high they are have a line of text. A single one is as high as its cells need.
  return rows === 1
    ? heights[0]!
    : heights.reduce((sum, height) => sum + Math.max(height, usualRow), 0)
}

/** Whether the row gets no higher, however much stands in it. */
export const isExactRow = (properties: XmlElement | undefined): boolean =>
  childElement(properties, 'w:trHeight')?.attributes['w:hRule'] === 'exact'

export const hasExactHeight = ({ row, rows }: GridCell, grid: TableGrid): boolean =>
  grid.rows.slice(row, row + rows).every(({ properties }) => isExactRow(properties))
