import type { Size } from '#common/size.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readPt } from '../lengths.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import { listTableParts, repeated } from '../table-parts.ts'
import type { DrawingParts } from './drawing-parts.ts'

/** A sheet that is shown among the words or on a slide of another file. */
export interface EmbeddedSheet {
  readonly table: XmlElement
  /** those of its own file */
  readonly styles: OdfStyles
  /** The part that its frame shows, in 1/12700 pt; 0 where the file doesn't say. */
  readonly seen: Size
}

/** How much larger a sheet is in its frame than in its own file. */
export interface SheetScale {
  readonly across: number
  readonly down: number
}

/** Others come from damaged files. */
const largestScale = 10

export function scaleInFrame({ seen }: EmbeddedSheet, frame: Size): SheetScale {
  const scale = (length: number, inFile: number) =>
    inFile > 0 && length > 0 ? Math.min(largestScale, length / inFile) : 1
  return { across: scale(frame.width, seen.width), down: scale(frame.height, seen.height) }
}

const coveredCell = makeElement('table:covered-table-cell')
const cellMargin = '2pt'
/** pt, of letters */
const usualSize = 10
/** pt, of a column that says nothing */
const usualWidth = 64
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
  return sheet && { ...sheet, table: seenPart(sheet, readPt(frame.attributes['svg:width'])) }
}

/** Down to the last filled cell: sheets are written far beyond it. `frameWidth` in pt */
function seenPart({ table, styles }: EmbeddedSheet, frameWidth = 0): XmlElement {
  const rows = listTableParts(table, 'table:table-row')
    .slice(0, mostRows)
    .map(row => ({ row, cells: elements(row).flatMap(repeated) }))
  const isFilled = (cell: XmlElement) => elements(cell).length > 0
  const height = rows.findLastIndex(({ cells }) => cells.some(isFilled)) + 1
  const width = Math.max(0, ...rows.map(({ cells }) => cells.findLastIndex(isFilled) + 1))
  const all = listTableParts(table, 'table:table-column')
  const columns: XmlElement[] = []
  // Files needn't name the columns behind the last filled one.
  for (let room = frameWidth; columns.length < mostColumns; ) {
    const column = all[columns.length] ?? all.at(-1)
    if (!column) break
    const look = styles.propertiesOf('table-column', column.attributes['table:style-name'])
    room -= readPt(look.get('style:column-width')) ?? usualWidth
    if (columns.length >= width && room < 0) break
    columns.push(column)
  }
  return makeElement(table.name, table.attributes, [
    ...columns.map(column => once(column)),
    ...rows.slice(0, height).map(({ row, cells }) => {
      const end = cells.findLastIndex(isFilled)
      const seen = cells.slice(0, end + 1)
      // A text goes on over the empty cells behind it.
      const free = Math.max(1, columns.length - end)
      const spans = free > 1 ? { 'table:number-columns-spanned': free } : {}
      const covered = Array.from({ length: free - 1 }, () => coveredCell)
      return {
        ...once(row),
        children: [...seen.map((cell, at) => once(cell, at === end ? spans : {})), ...covered],
      }
    }),
  ])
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

/** The look of a cell on a slide, where its letters get as small as the sheet and still have their own form. */
export function slideCellLook(
  { attributes }: XmlElement,
  look: Properties,
  { across, down }: SheetScale,
): Properties {
  const isNumber = (attributes['office:value-type'] ?? 'string') !== 'string'
  const size = (readPt(look.get('fo:font-size')) ?? usualSize) * Math.min(across, down)
  const padding = (side: string) =>
    readPt(look.get(`fo:padding-${side}`) ?? look.get('fo:padding')) ?? usualPadding
  return new Map([
    ['fo:text-align', isNumber ? 'end' : 'start'],
    ...look,
    ['fo:font-size', `${size}pt`],
    ...['left', 'right'].map(
      side => [`frame:padding-${side}`, `${padding(side) * across}pt`] as const,
    ),
    ...['top', 'bottom'].map(
      side => [`frame:padding-${side}`, `${padding(side) * down}pt`] as const,
    ),
  ])
}

const ofCell = /^fo:(?:border|padding|background)/

/** What the style of a cell says of the text in it; numbers stand at the right by themselves. */
export function cellTextLook({ attributes }: XmlElement, styles: OdfStyles): Properties {
  const look = styles.propertiesOf('table-cell', attributes['table:style-name'] ?? 'Default')
  const isNumber = (attributes['office:value-type'] ?? 'string') !== 'string'
  const usual: Properties = new Map([
    ['fo:text-align', isNumber ? 'end' : 'start'],
    ['fo:margin-left', cellMargin],
    ['fo:margin-right', cellMargin],
  ])
  return overlay(usual, new Map([...look].filter(([name]) => !ofCell.test(name))))
}
