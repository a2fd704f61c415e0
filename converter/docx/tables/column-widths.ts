import { sum } from 'es-toolkit'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { Room } from '../lines/text-room.ts'
import { shareRoom } from './share-room.ts'
import {
  gridWidths,
  hasShare,
  isFixed,
  leastColumn,
  storedWidths,
  tableWidth,
} from './stored-widths.ts'
import type { TableGrid } from './table-grid.ts'

/** how much of a table its columns take up together, where programs only round their widths */
const leastFilled = 0.95

/** of a column's width, what other fonts may make its longest line or word longer */
export const mostMissing = 0.08

/**
 * px of every column: from the table's own grid or else from its cells. Those that the file leaves open share what
 * is left of the `available` px by what they say, which `measure` tells.
 */
export function columnWidths(
  table: XmlElement,
  grid: TableGrid,
  available: number,
  measure: () => readonly Room[],
): number[] {
  const widths = storedWidths(table, grid, available)
  const open = [...widths.keys()].filter(column => widths[column] === 0)
  const target = targetWidth(table, widths, open, available, measure)
  if (open.length > 0) {
    const rest = Math.max((target ?? available) - sum(widths), leastColumn * open.length)
    // By their texts, they fill a table that has a width, and in any other take at least what was drawn last.
    const shares = isFixed(table)
      ? open.map(() => rest / open.length)
      : shareByText(open, measure(), target ? rest : drawnWidth(table, grid, open), rest)
    for (const [at, column] of open.entries()) widths[column] = shares[at]!
  }
  const total = sum(widths)
  return target ? widths.map(width => (width * target) / total) : widths
}

/**
 * px that all columns are to take up together. Undefined where they keep their widths, as the grid is what was drawn last:
 * only a share of the page, or a grid that lacks the widths of its `open` columns, is worked out anew.
 */
function targetWidth(
  table: XmlElement,
  widths: readonly number[],
  open: readonly number[],
  available: number,
  measure: () => readonly Room[],
): number | undefined {
  const whole = tableWidth(table, available)
  if (!whole) return undefined
  const known = sum(widths)
  if (open.length === 0) {
    // Columns that give way to their texts give way to the table, too.
    const isWidened = !isFixed(table) && whole <= available && known < whole * leastFilled
    return hasShare(table) || isWidened ? whole : undefined
  }
  const words = isFixed(table) ? 0 : sum(open.map(column => measure()[column]!.least))
  return Math.max(whole, Math.min(known + words, available))
}

/** px that the table's own grid has for these columns */
function drawnWidth(table: XmlElement, grid: TableGrid, columns: readonly number[]): number {
  const drawn = gridWidths(table, grid)
  return sum(columns.map(column => drawn[column]!))
}

/**
 * Columns that leave their width to their texts were as wide as the longest line in them. Where that is a little longer
 * here, they are widened, up to `available` px together: else each of their rows would have a line too many.
 */
export function keepLines(
  widths: readonly number[],
  table: XmlElement,
  grid: TableGrid,
  available: number,
  measure: () => readonly Room[],
): readonly number[] {
  const free = available - sum(widths)
  const isOpen = widths.map((_, column) => isLeftToText(grid, column))
  if (isFixed(table) || free <= 0 || !isOpen.includes(true)) return widths
  const lacking = measure().map(({ most }, column) => {
    const missing = isOpen[column] ? most - widths[column]! : 0
    return missing > 0 && missing <= mostMissing * widths[column]! ? missing : 0
  })
  const share = Math.min(1, free / Math.max(sum(lacking), 1))
  return widths.map((width, column) => width + share * lacking[column]!)
}

function isLeftToText({ rows }: TableGrid, column: number): boolean {
  const cells = rows.flatMap(({ slots }) => slots[column] ?? []).filter(cell => cell.columns === 1)
  return (
    cells.length > 0 &&
    cells.every(({ properties }) => {
      return childElement(properties, 'w:tcW')?.attributes['w:type'] === 'auto'
    })
  )
}

/** They take up `least` px at least, and more for longer lines, up to `most`. */
function shareByText(
  columns: readonly number[],
  rooms: readonly Room[],
  least: number,
  most: number,
): number[] {
  const own = columns.map(column => rooms[column]!)
  const lines = sum(own.map(room => room.most))
  return shareRoom(own, Math.max(least, Math.min(lines, most)))
}
