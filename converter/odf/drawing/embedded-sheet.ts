import { emuFromPt } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { coveredCell, isCollapsed, listTableParts, repeated } from '../table-parts.ts'
import type { DrawingParts, EmbeddedSheet } from './drawing-parts.ts'

/** EMU of a column and a row that say nothing: 64 and 12.8 pt */
const usualWidth = 812_800
const usualHeight = 162_560
/** Sides that should meet may be as far apart as this. */
const slack = emuFromPt(1)
/** No page has room for more rows and columns. */
const mostRows = 100
const mostColumns = 60

/** The sheet in a frame whose pictures can't be shown here. */
export function findSheet(frame: XmlElement, parts: DrawingParts): EmbeddedSheet | undefined {
  const object = childElement(frame, 'draw:object')?.attributes['xlink:href']
  if (!object) return undefined
  const pictures = childrenNamed(frame, 'draw:image')
  // Only adding a picture tells whether it can be shown. Whoever writes the frame gets the same one again.
  if (pictures.some(({ attributes }) => parts.addPicture(attributes['xlink:href'] ?? ''))) {
    return undefined
  }
  const sheet = parts.readSheet(object)
  return sheet && { ...sheet, table: seenPart(sheet, readEmu(frame.attributes['svg:width'])) }
}

/** What stands in the frame, down to the last filled cell: sheets are written far beyond it. */
function seenPart({ table, styles, seen }: EmbeddedSheet, frameWidth = 0): XmlElement {
  const widthOf = (column: XmlElement) => columnWidth(column, styles)
  const heightOf = ({ attributes }: XmlElement) => {
    const look = styles.propertiesOf('table-row', attributes['table:style-name'])
    return readEmu(look.get('style:row-height')) ?? usualHeight
  }
  const all = listTableParts(table, 'table:table-column')
  const isHidden = hiddenAmong(all, { from: seen.left, room: seen.width }, widthOf)
  const allRows = listTableParts(table, 'table:table-row')
  const isRowHidden = hiddenAmong(allRows, { from: seen.top, room: seen.height }, heightOf)
  const rows = allRows
    .filter((_, at) => !isRowHidden[at])
    .slice(0, mostRows)
    .map(row => ({ row, cells: seenCells(row, isHidden) }))
  const lastRow = rows.findLastIndex(({ cells }) => cells.some(isFilled))
  const width = Math.max(0, ...rows.map(({ cells }) => cells.findLastIndex(isFilled) + 1))
  const shown = all.filter((_, at) => !isHidden[at])
  const columns = fillWidth(shown, width, seen.width || frameWidth, widthOf)
  return makeElement(table.name, table.attributes, [
    ...columns.map(column => once(column)),
    ...rows.slice(0, lastRow + 1).map(({ row, cells }) => writeRow(row, cells, columns.length)),
  ])
}

const isFilled = (cell: XmlElement): boolean => elements(cell).length > 0

function columnWidth({ attributes }: XmlElement, styles: OdfStyles): number {
  const look = styles.propertiesOf('table-column', attributes['table:style-name'])
  return readEmu(look.get('style:column-width')) ?? usualWidth
}

/** As many columns as `room` has place for, but `least` at least. Files needn't name those behind the last filled one. */
function fillWidth(
  named: readonly XmlElement[],
  least: number,
  room: number,
  widthOf: (column: XmlElement) => number,
): XmlElement[] {
  const columns: XmlElement[] = []
  let free = room
  while (columns.length < mostColumns) {
    const column = named[columns.length] ?? named.at(-1)
    if (!column) break
    free -= widthOf(column)
    if (columns.length >= least && free < 0) break
    columns.push(column)
  }
  return columns
}

/**
 * A row of `width` cells. Its last text goes on over the empty ones behind it. One without any text has only covered cells,
 * which show nothing.
 */
function writeRow(row: XmlElement, cells: readonly XmlElement[], width: number): XmlElement {
  const end = cells.findLastIndex(isFilled)
  const free = Math.max(1, width - end)
  const spans = free > 1 ? { 'table:number-columns-spanned': free } : {}
  const filled = cells.slice(0, end + 1).map((cell, at) => once(cell, at === end ? spans : {}))
  const covered = Array.from({ length: free - 1 }, () => makeElement(coveredCell))
  return { ...once(row), children: [...filled, ...covered] }
}

/** Tells of each of a sheet's rows or columns whether it is hidden or stands outside of what the frame shows. */
function hiddenAmong(
  parts: readonly XmlElement[],
  { from, room }: { readonly from: number; readonly room: number },
  lengthOf: (part: XmlElement) => number,
): boolean[] {
  let end = 0
  return parts.map(part => {
    if (isCollapsed(part.attributes)) return true
    const start = end
    end += lengthOf(part)
    return room > 0 && (end < from + slack || start > from + room - slack)
  })
}

/** `isHidden` tells of each column. */
function seenCells(row: XmlElement, isHidden: readonly boolean[]): XmlElement[] {
  const spanned = 'table:number-columns-spanned'
  return elements(row)
    .flatMap(repeated)
    .flatMap((cell, at) => {
      if (isHidden[at]) return []
      const span = Number(cell.attributes[spanned] ?? 1)
      const hidden = isHidden.slice(at, at + span).filter(Boolean).length
      return [hidden > 0 ? once(cell, { [spanned]: span - hidden }) : cell]
    })
}

/** An element without its count, for one that is written as often as it is shown. */
function once({ name, attributes, children }: XmlElement, changes = {}): XmlElement {
  const none = {
    'table:number-columns-repeated': undefined,
    'table:number-rows-repeated': undefined,
  }
  return makeElement(name, { ...attributes, ...none, ...changes }, children)
}
