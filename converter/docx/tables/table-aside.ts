import { once, sum } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { singleLineHeight } from '#common/text/engine-measures.ts'
import { twipsFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { boxAside } from '../boxes/box-aside.ts'
import type { DocxSource } from '../docx-source.ts'
import { heightOfText } from '../drawings/height-of-text.ts'
import { propertyValue, readPx } from '../property-values.ts'
import { readNumbering } from '../styles/paragraph-properties.ts'
import { cellStyles } from './cell-styles.ts'
import { columnRooms } from './column-rooms.ts'
import { columnWidths } from './column-widths.ts'
import { listCells } from './list-cells.ts'
import { asidePlace, type BoxPlace } from './place-aside.ts'
import { rowHeight } from './row-height.ts'
import { readTableGrid, type TableGrid } from './table-grid.ts'
import { textDirectionOf } from './text-direction.ts'

/** Of a page's height. Higher tables may need several pages, which boxes can't have. */
const highest = 2 / 3

/** Larger ones that leave no room beside themselves are no titles or notes, but belong to the text. */
const mostCells = 60

/** Even in small letters, more of them are hardly ever so low. */
const mostCellsBeside = 600

/** px that the lines at both sides of a table take */
const sideLines = 3

/** What counts with the text around its table, as numbered paragraphs do */
const boundToText = new Set(['w:footnoteReference', 'w:endnoteReference', 'w:sectPr'])

/**
 * A table that stands outside of the text, beside it or some way below its start, as boxes at its place. None for one that is
 * as good as a part of the text. `textWidth` is px.
 */
export function tableAside(
  table: XmlElement,
  source: DocxSource,
  textWidth: number,
): readonly XmlElement[] {
  const said = descendant(table, 'w:tblPr', 'w:tblpPr')?.attributes
  const cellCount = said ? listCells(table, source).flat().length : 0
  if (!said || cellCount > mostCellsBeside) return []
  const grid = readTableGrid(table, source)
  const measure = once(() => columnRooms(grid, undefined, () => undefined, source))
  const widths = columnWidths(table, grid, textWidth, measure)
  const width = sum(widths)
  if (!width || hasAny(table, boundToText) || hasNumbers(table, source)) return []
  const { left, isOutside, hasTextBeside, ...place } = asidePlace(said, width, textWidth, source)
  const { down } = place
  // One that begins a line or more below the start of its paragraph leaves room for text above it.
  const isBelow = down.from !== 'paragraph' || (down.offset ?? 0) >= usualLine(source)
  if (!(hasTextBeside || (isBelow && cellCount <= mostCells))) return []
  // Boxes have no boxes in their text, which turned letters need.
  if (hasTurnedText(table)) {
    const outside = { ...place, across: { from: 'column', offset: left } }
    return isOutside ? cellsAside(grid, widths, outside) : []
  }
  if (!isOutside && heightOf(table, grid, source, width) > highest * source.page.contentHeight)
    return []
  // `growsDown` makes the box as high as its text: this height is only the least.
  const box = { content: [unplaced(table, width)], width: width + sideLines, height: 1 }
  const staysInText = down.from === 'paragraph'
  return [boxAside({ ...box, ...place, growsDown: true, staysInText })]
}

/** Letterheads have such tables beside the text of their headers, or far below it. */
export function countsFromPage(table: XmlElement): boolean {
  const place = descendant(table, 'w:tblPr', 'w:tblpPr')?.attributes
  return place?.['w:vertAnchor'] === 'page' && readPx(place['w:tblpY']) !== undefined
}

/** Each cell in a box of its own, without the lines around it. */
function cellsAside(
  { rows }: TableGrid,
  widths: readonly number[],
  { across, down, ...place }: BoxPlace,
): XmlElement[] {
  const lefts = [0]
  for (const width of widths) lefts.push(lefts.at(-1)! + width)
  const tops = [0]
  for (const { properties } of rows) tops.push(tops.at(-1)! + rowHeight(properties))
  return rows.flatMap(({ slots }) =>
    slots.flatMap(cell => {
      if (!cell) return []
      const left = lefts[cell.column] ?? 0
      const top = tops[cell.row]!
      const direction = textDirectionOf(cell.properties)
      return boxAside({
        ...place,
        content: elements(cell.element).filter(({ name }) => name !== 'w:tcPr'),
        across: { ...across, offset: (across.offset ?? 0) + left },
        down: { ...down, offset: (down.offset ?? 0) + top },
        width: (lefts[cell.column + cell.columns] ?? left) - left,
        height: tops[cell.row + cell.rows]! - top,
        vert: direction && (direction.deg === 270 ? 'vert270' : 'eaVert'),
      })
    }),
  )
}

/** px */
function usualLine({ paragraphs: { usual } }: DocxSource): number {
  return usual.lineBox?.height ?? singleLineHeight * pxFromPt(usual.font.size)
}

/** px, roughly */
function heightOf(table: XmlElement, grid: TableGrid, source: DocxSource, width: number): number {
  const properties = childElement(table, 'w:tblPr')
  const style = source.tableStyles.of(propertyValue(properties, 'w:tblStyle'))
  const styles = cellStyles(grid, style, properties)
  return sum(
    grid.rows.map(row => {
      const cells = row.slots.filter(slot => !!slot)
      const heights = cells.map(cell =>
        heightOfText(cell.element, width / cells.length, source, styles.get(cell)?.text),
      )
      return Math.max(rowHeight(row.properties), ...heights)
    }),
  )
}

function hasAny(parent: XmlElement, names: ReadonlySet<string>): boolean {
  return elements(parent).some(child => names.has(child.name) || hasAny(child, names))
}

function hasTurnedText(parent: XmlElement): boolean {
  return elements(parent).some(
    child => textDirectionOf(child) !== undefined || hasTurnedText(child),
  )
}

function hasNumbers(parent: XmlElement, source: DocxSource): boolean {
  return elements(parent).some(child => {
    if (child.name !== 'w:numPr') return hasNumbers(child, source)
    const found = source.numbering.levelOf(readNumbering(child), undefined)
    return found !== undefined && found.level.format !== 'bullet'
  })
}

/** The table without its place, which its box has, and with a width in twips: a share would be one of the box. */
function unplaced(table: XmlElement, width: number): XmlElement {
  const size = makeElement('w:tblW', { 'w:w': Math.round(twipsFromPx(width)), 'w:type': 'dxa' })
  return replaceChildren(table, child => {
    if (child.name !== 'w:tblPr') return child
    const kept = elements(child).filter(({ name }) => !/^w:(?:tblpPr|tblInd|tblW|jc)$/.test(name))
    return { ...child, children: [...kept, size] }
  })
}
