import { sum } from 'es-toolkit'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { type Room, widestPicture } from '../text/text-room.ts'
import { isFixed } from './column-widths.ts'
import { keepWords } from './share-room.ts'
import type { GridCell, TableGrid } from './table-grid.ts'

/**
 * Word processors widen columns for the pictures in them. Where one is wider than its cell, as scripts write it, the
 * others give way as far as their words let them, and the table grows up to `most` px.
 */
export function keepPictures(
  widths: readonly number[],
  table: XmlElement,
  grid: TableGrid,
  most: number,
  measure: () => readonly Room[],
): readonly number[] {
  if (isFixed(table) || !grid.rows.some(({ slots }) => slots.some(sticksOut))) return widths
  const rooms = measure()
  const total = sum(widths)
  const whole = Math.max(total, Math.min(sum(rooms.map(({ least }) => least)), most))
  return keepWords(
    widths.map(width => (width * whole) / total),
    rooms,
  )

  function sticksOut(cell: GridCell | null | undefined): boolean {
    if (!cell) return false
    const room = sum(widths.slice(cell.column, cell.column + cell.columns))
    return childrenNamed(cell.element, 'w:p').some(text => widestPicture(text) > room)
  }
}
