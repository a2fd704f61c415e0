import { childElement, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { readPt, usualFontSize } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { listTableParts } from '../table-parts.ts'
import { readLevelIndents } from './list-styles.ts'
import { readColumnWidths } from './write-table.ts'

/** How wide letters are and how high lines, in sizes of the text: rather too much than too little. */
const letterWidth = 0.5
const lineHeight = 1.2

/** pt that a line has at least, however narrow its frame or cell is */
const leastRoom = 20

/** Our lines may be a little higher than those that a growing frame was saved with. */
const growth = 1.15

/**
 * A frame that grows with its text has only the size that it has at least. Nothing measures texts here: it
 * gets about the height that its text needs.
 */
export function withWholeSize(frame: XmlElement, styles: OdfStyles): XmlElement {
  if (frame.name === 'draw:g') {
    const grow = (child: XmlElement | string) =>
      isElement(child) ? withWholeSize(child, styles) : child
    return { ...frame, children: frame.children.map(grow) }
  }
  const box = childElement(frame, 'draw:text-box')
  if (!box) return frame
  const { attributes } = frame
  const look = styles.propertiesOf('graphic', attributes['draw:style-name'])
  const width = readPt(attributes['svg:width'] ?? box.attributes['fo:min-width']) ?? 100
  const given = readPt(attributes['svg:height'])
  const least = readPt(box.attributes['fo:min-height'])
  if (given !== undefined && least === undefined) {
    if (look.get('draw:auto-grow-height') !== 'true') return frame
    return { ...frame, attributes: { ...attributes, 'svg:height': `${given * growth}pt` } }
  }
  const padding = readPt(look.get('frame:padding')) ?? 0
  const needed = textHeight(box, Math.max(width - 2 * padding, leastRoom), styles) + 2 * padding
  const height = Math.max(given ?? 0, least ?? 0, needed)
  const size = { 'svg:width': `${width}pt`, 'svg:height': `${height}pt` }
  return { ...frame, attributes: { ...attributes, ...size } }
}

interface OpenList {
  readonly style: string | undefined
  /** counted from 0 */
  readonly level: number
}

/** pt; `list` is the one that the text stands in. */
function textHeight(parent: XmlElement, width: number, styles: OdfStyles, list?: OpenList): number {
  let height = 0
  for (const child of elements(parent)) {
    if (child.name === 'table:table') {
      height += tableHeight(child, width, styles)
      continue
    }
    if (child.name !== 'text:p' && child.name !== 'text:h') {
      const style = child.attributes['text:style-name'] ?? list?.style
      const inner = child.name === 'text:list' ? { style, level: (list?.level ?? -1) + 1 } : list
      height += textHeight(child, width, styles, inner)
      continue
    }
    const look = styles.propertiesOf('paragraph', child.attributes['text:style-name'])
    const size = readPt(look.get('fo:font-size')) ?? usualFontSize
    const room = Math.max(width - (list ? indentOf(list, styles) : 0), leastRoom)
    const lines = Math.max(1, Math.ceil((countLetters(child) * size * letterWidth) / room))
    const space = (side: string) => readPt(look.get(`fo:margin-${side}`)) ?? 0
    height +=
      Math.max(lines * size * lineHeight, pictureHeight(child)) + space('top') + space('bottom')
  }
  return height
}

/** pt */
function indentOf({ style, level }: OpenList, styles: OdfStyles): number {
  const list = styles.find('text:list-style', style)
  const element = list && elements(list)[level]
  return element ? Number(readLevelIndents(element).attributes['w:left']) / 20 : 0
}

/** pt; a row is as high as its highest cell. */
function tableHeight(table: XmlElement, width: number, styles: OdfStyles): number {
  const widths = readColumnWidths(table, styles, width)
  // Equal rows are one element, which is measured once.
  const rows = new Map<XmlElement, number>()
  let height = 0
  for (const row of listTableParts(table, 'table:table-row')) {
    const own = rows.get(row) ?? rowHeight(row, widths, styles)
    rows.set(row, own)
    height += own
  }
  return height
}

function rowHeight(row: XmlElement, widths: readonly number[], styles: OdfStyles): number {
  const look = styles.propertiesOf('table-row', row.attributes['table:style-name'])
  let height = readPt(look.get('style:row-height') ?? look.get('style:min-row-height')) ?? 0
  let column = 0
  for (const cell of elements(row)) {
    const { attributes } = cell
    const count = (name: string) => Math.max(1, Number(attributes[`table:number-${name}`]) || 1)
    const end = column + count('columns-spanned')
    // What reaches over rows belongs to none of them alone, and covered cells aren't seen.
    if (cell.name === 'table:table-cell' && count('rows-spanned') === 1) {
      const style = styles.propertiesOf('table-cell', attributes['table:style-name'])
      const padding = (side: string) =>
        readPt(style.get(`fo:padding-${side}`) ?? style.get('fo:padding')) ?? 0
      const whole = widths.slice(column, end).reduce((sum, one) => sum + one, 0)
      const room = Math.max(whole - padding('left') - padding('right'), leastRoom)
      height = Math.max(height, textHeight(cell, room, styles) + padding('top') + padding('bottom'))
    }
    column += count('columns-repeated')
  }
  return height
}

function countLetters({ children }: XmlElement): number {
  let count = 0
  for (const child of children) count += isElement(child) ? countLetters(child) : child.length
  return count
}

function pictureHeight(paragraph: XmlElement): number {
  const heights = elements(paragraph).map(({ attributes }) => readPt(attributes['svg:height']))
  return Math.max(0, ...heights.map(height => height ?? 0))
}
