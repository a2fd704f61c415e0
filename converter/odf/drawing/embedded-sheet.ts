import type { Size } from '#common/size.ts'
import { emuFromPt } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu, readPt } from '../lengths.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import { isCollapsed, listTableParts, repeated } from '../table-parts.ts'
import type { DrawingParts, EmbeddedSheet, SeenArea } from './drawing-parts.ts'

/** How much larger a sheet or drawing is in its frame than in its own file. */
export interface SheetScale {
  readonly across: number
  readonly down: number
}

/** Sheets that are larger, or as many times smaller, come from damaged files. */
const largestScale = 10

export function scaleInFrame(seen: SeenArea, frame: Size): SheetScale {
  const scale = (length: number, inFile: number) =>
    inFile > 0 && length > 0
      ? Math.min(largestScale, Math.max(1 / largestScale, length / inFile))
      : 1
  return { across: scale(frame.width, seen.width), down: scale(frame.height, seen.height) }
}

const coveredCell = makeElement('table:covered-table-cell')
const cellMargin = '2pt'
/** of letters */
const usualSize = '10pt'
/** of a column and a row that say nothing: 64 and 12.8 pt */
const usualWidth = 812_800
const usualHeight = 162_560
/** Sides that should meet are as much as this apart. */
const slack = emuFromPt(1)
/** More rows don't fit a page. */
const mostRows = 100
const mostColumns = 60

/** What a frame holds whose only picture can't be shown here. */
export function findSheet(frame: XmlElement, parts: DrawingParts): EmbeddedSheet | undefined {
  const object = childElement(frame, 'draw:object')?.attributes['xlink:href']
  if (!object) return undefined
  const pictures = childrenNamed(frame, 'draw:image')
  if (pictures.some(({ attributes }) => parts.addPicture(attributes['xlink:href'] ?? ''))) {
    return undefined
  }
  const sheet = parts.readSheet(object)
  return sheet && { ...sheet, table: seenPart(sheet, readEmu(frame.attributes['svg:width'])) }
}

/** What stands in the frame, down to the last filled cell: sheets are written far beyond it. */
function seenPart({ table, styles, seen }: EmbeddedSheet, frameWidth = 0): XmlElement {
  const widthOf = ({ attributes }: XmlElement) => {
    const look = styles.propertiesOf('table-column', attributes['table:style-name'])
    return readEmu(look.get('style:column-width')) ?? usualWidth
  }
  const heightOf = ({ attributes }: XmlElement) => {
    const look = styles.propertiesOf('table-row', attributes['table:style-name'])
    return readEmu(look.get('style:row-height')) ?? usualHeight
  }
  const allColumns = listTableParts(table, 'table:table-column')
  const isHidden = allColumns.map(hiddenBeyond(seen.left, seen.width, widthOf))
  const all = allColumns.filter((_, at) => !isHidden[at])
  const isRowHidden = hiddenBeyond(seen.top, seen.height, heightOf)
  const rows = listTableParts(table, 'table:table-row')
    .filter(row => !isRowHidden(row))
    .slice(0, mostRows)
    .map(row => ({ row, cells: seenCells(row, isHidden) }))
  const isFilled = (cell: XmlElement) => elements(cell).length > 0
  const height = rows.findLastIndex(({ cells }) => cells.some(isFilled)) + 1
  const width = Math.max(0, ...rows.map(({ cells }) => cells.findLastIndex(isFilled) + 1))
  const columns: XmlElement[] = []
  // Files needn't name the columns behind the last filled one.
  for (let room = seen.width || frameWidth; columns.length < mostColumns; ) {
    const column = all[columns.length] ?? all.at(-1)
    if (!column) break
    room -= widthOf(column)
    if (columns.length >= width && room < 0) break
    columns.push(column)
  }
  return makeElement(table.name, table.attributes, [
    ...columns.map(column => once(column)),
    ...rows.slice(0, height).map(({ row, cells }) => {
      const end = cells.findLastIndex(isFilled)
      const filled = cells.slice(0, end + 1)
      // A text goes on over the empty cells behind it.
      const free = Math.max(1, columns.length - end)
      const spans = free > 1 ? { 'table:number-columns-spanned': free } : {}
      const covered = Array.from({ length: free - 1 }, () => coveredCell)
      return {
        ...once(row),
        children: [...filled.map((cell, at) => once(cell, at === end ? spans : {})), ...covered],
      }
    }),
  ])
}

/** Tells of one row or column after the other whether it is hidden or stands outside of the frame. */
function hiddenBeyond(from: number, room: number, lengthOf: (part: XmlElement) => number) {
  let end = 0
  return (part: XmlElement): boolean => {
    if (isCollapsed(part.attributes)) return true
    const start = end
    end += lengthOf(part)
    return room > 0 && (end < from + slack || start > from + room - slack)
  }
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

function once({ name, attributes, children }: XmlElement, changes = {}): XmlElement {
  const none = {
    'table:number-columns-repeated': undefined,
    'table:number-rows-repeated': undefined,
  }
  return makeElement(name, { ...attributes, ...none, ...changes }, children)
}

/** pt */
const usualPadding = 1

/** The look of a cell on a slide, but for the scale of its letters: words in it may have sizes of their own. */
export function slideCellLook(
  cell: XmlElement,
  look: Properties,
  { across, down }: SheetScale,
): Properties {
  const padding = (side: string) =>
    readPt(look.get(`fo:padding-${side}`) ?? look.get('fo:padding')) ?? usualPadding
  const ground = look.get('fo:background-color')
  return new Map([
    ['fo:text-align', usualSide(cell)],
    ['fo:font-size', usualSize],
    ...look,
    ...(ground === undefined ? [] : [['frame:background-color', ground] as const]),
    ...['left', 'right'].map(
      side => [`frame:padding-${side}`, `${padding(side) * across}pt`] as const,
    ),
    ...['top', 'bottom'].map(
      side => [`frame:padding-${side}`, `${padding(side) * down}pt`] as const,
    ),
  ])
}

const ofCell = /^fo:(?:border|padding|background)/

/** What the style of a cell says of the text in it. */
export function cellTextLook(cell: XmlElement, styles: OdfStyles): Properties {
  const look = styles.propertiesOf('table-cell', cell.attributes['table:style-name'] ?? 'Default')
  const usual: Properties = new Map([
    ['fo:text-align', usualSide(cell)],
    ['fo:font-size', usualSize],
    ['fo:margin-left', cellMargin],
    ['fo:margin-right', cellMargin],
  ])
  return overlay(usual, new Map([...look].filter(([name]) => !ofCell.test(name))))
}

/** Numbers stand at the right by themselves. */
const usualSide = ({ attributes }: XmlElement) =>
  (attributes['office:value-type'] ?? 'string') === 'string' ? 'start' : 'end'
