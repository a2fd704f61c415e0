import { sum } from 'es-toolkit'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { widestPicture } from '../lines/picture-width.ts'
import type { Room } from '../lines/text-room.ts'
import { longestWord } from '../text/longest-word.ts'
import { textIn } from '../text/text-in.ts'
import { mostMissing } from './column-widths.ts'
import { keepWords } from './share-room.ts'
import { isFixed, isLaidOutEvenly } from './stored-widths.ts'
import type { GridCell, TableGrid } from './table-grid.ts'

/** px of a letter in most texts at most: words that have room by this aren't measured */
const wideLetter = 10

/**
 * Word processors widen columns for the pictures and the long words in them, and those beside them give way. Files that a
 * script wrote were never laid out, so their widths lack that. For pictures the table grows, too, up to `most` px.
 */
export function widenColumns(
  widths: readonly number[],
  table: XmlElement,
  grid: TableGrid,
  most: number,
  measure: () => readonly Room[],
): readonly number[] {
  if (isFixed(table)) return widths
  const cells = grid.rows.flatMap(({ slots }) => slots.filter(cell => !!cell))
  const isWider = (contentOf: (text: XmlElement) => number) => (cell: GridCell) => {
    const room = sum(widths.slice(cell.column, cell.column + cell.columns))
    return childrenNamed(cell.element, 'w:p').some(text => contentOf(text) > room)
  }
  if (cells.some(isWider(widestPicture))) {
    const total = sum(widths)
    const whole = Math.max(total, Math.min(sum(measure().map(({ least }) => least)), most))
    return keepWords(
      widths.map(width => (width * whole) / total),
      measure(),
    )
  }
  const mayCutWords = isLaidOutEvenly(table, grid) && cells.some(isWider(mostWidthOf))
  const cutsWords = mayCutWords && measure().some(({ least }, at) => isCut(least, widths[at]!))
  return cutsWords ? keepWords(widths, measure()) : widths
}

const isCut = (word: number, width: number): boolean => word > width * (1 + mostMissing)

/** px that the longest word takes at most */
const mostWidthOf = (text: XmlElement): number => wideLetter * longestWord(textIn(text))
