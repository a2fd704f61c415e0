import type { Theme } from '../../drawing/theme.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue, wholeNumber } from '../property-values.ts'
import { type Border, readBorder } from '../styles/borders.ts'
import type { Palette } from '../styles/palette.ts'
import type { CellTextStyle } from '../styles/paragraph-formats.ts'
import {
  overlayParagraph,
  type ParagraphProperties,
  readParagraphProperties,
} from '../styles/paragraph-properties.ts'
import { type RunProperties, readRunProperties } from '../styles/run-properties.ts'
import type { Style, StyleSheet } from '../styles/style-sheet.ts'
import { type Margins, readMargins } from './cell-margins.ts'
import type { TableLook } from './table-look.ts'

export interface Borders {
  readonly top?: Border
  readonly bottom?: Border
  readonly left?: Border
  readonly right?: Border
  readonly insideH?: Border
  readonly insideV?: Border
}

/** The rows and columns that a part of the style covers, both ends included. */
export interface Region {
  readonly top: number
  readonly bottom: number
  readonly left: number
  readonly right: number
}

/** A cell in one row. Of a merged cell, that is the part which stands there. */
interface CellPlace {
  readonly row: number
  /** the first and the last column that it covers */
  readonly left: number
  readonly right: number
}

interface StylePart {
  readonly name: string
  readonly borders: Borders
  readonly background?: string
  readonly verticalAlign?: string
  /** what is said of the room in cells, the later the more it counts */
  readonly margins: readonly XmlElement[]
  readonly run: RunProperties
  readonly paragraph: ParagraphProperties
}

/** What a table's style says of one of its cells. */
export interface CellStyle {
  readonly text: CellTextStyle
  readonly background?: string
  readonly verticalAlign?: string
  /** what it says of the room in the cell, the later the more it counts */
  readonly margins: readonly XmlElement[]
  readonly top?: Border
  readonly bottom?: Border
  readonly left?: Border
  readonly right?: Border
}

/** A table's style with the parts that only hold for its edges, corners and bands. */
export class TableStyle {
  readonly #id: string
  readonly #parts = new Map<string, StylePart>()
  readonly #rowBand: number
  readonly #columnBand: number
  readonly #texts = new Map<string, CellTextStyle>()
  readonly borders: Borders
  readonly margins: Margins | undefined
  /** what it says of the place of tables between the margins */
  readonly #place = new Map<string, XmlElement>()

  constructor(style: Style | undefined, styles: StyleSheet, palette: Palette, theme: Theme) {
    this.#id = style?.id ?? ''
    let rowBand = 1
    let columnBand = 1
    let borders: Borders = {}
    let margins: Margins | undefined
    for (const { element } of styles.chainOf(style)) {
      const table = childElement(element, 'w:tblPr')
      rowBand = wholeNumber(propertyValue(table, 'w:tblStyleRowBandSize')) ?? rowBand
      columnBand = wholeNumber(propertyValue(table, 'w:tblStyleColBandSize')) ?? columnBand
      // Word processors take all lines from the style that names any.
      const lines = childElement(table, 'w:tblBorders')
      if (lines) borders = readBorders(lines, palette)
      margins = readMargins(childElement(table, 'w:tblCellMar'), margins)
      for (const name of ['w:jc', 'w:tblInd']) {
        const place = childElement(table, name)
        if (place) this.#place.set(name, place)
      }
      this.#add(readPart('wholeTable', element, palette, theme))
      for (const part of childrenNamed(element, 'w:tblStylePr')) {
        this.#add(readPart(part.attributes['w:type'] ?? '', part, palette, theme))
      }
    }
    this.#rowBand = Math.max(rowBand, 1)
    this.#columnBand = Math.max(columnBand, 1)
    this.borders = borders
    this.margins = margins
  }

  /** The properties of a table, with the place that the style gives it where they say none. */
  withPlace(own: XmlElement | undefined): XmlElement | undefined {
    const missing = [...this.#place.values()].filter(({ name }) => !childElement(own, name))
    return own && missing.length > 0 ? { ...own, children: [...own.children, ...missing] } : own
  }

  /** What holds for a cell. `whole` has the rows of the table, and the columns in which the cell's row has any. */
  cellAt(cell: CellPlace, look: TableLook, whole: Region): CellStyle {
    const { row, left, right } = cell
    let result: Omit<CellStyle, 'text'> = { margins: [] }
    let key = ''
    for (const [name, region] of this.#regionsAt(cell, look, whole)) {
      const part = this.#parts.get(name)
      if (!part) continue
      key += `${name} `
      const { borders } = part
      result = {
        background: part.background ?? result.background,
        verticalAlign: part.verticalAlign ?? result.verticalAlign,
        margins: [...result.margins, ...part.margins],
        top: (row === region.top ? borders.top : borders.insideH) ?? result.top,
        bottom: (row === region.bottom ? borders.bottom : borders.insideH) ?? result.bottom,
        left: (left === region.left ? borders.left : borders.insideV) ?? result.left,
        right: (right === region.right ? borders.right : borders.insideV) ?? result.right,
      }
    }
    return { ...result, text: this.#texts.get(key) ?? this.#readText(key) }
  }

  /** Later parts win over earlier ones. */
  *#regionsAt(
    { row, left: column, right: lastColumn }: CellPlace,
    look: TableLook,
    whole: Region,
  ): Iterable<[name: string, region: Region]> {
    yield ['wholeTable', whole]
    const isFirstRow = look.firstRow && row === whole.top
    const isLastRow = look.lastRow && row === whole.bottom
    const isFirstColumn = look.firstColumn && column === whole.left
    const isLastColumn = look.lastColumn && lastColumn === whole.right
    if (look.columnBands && !isFirstColumn && !isLastColumn) {
      const from = whole.left + (look.firstColumn ? 1 : 0)
      const band = Math.floor((column - from) / this.#columnBand)
      const left = from + band * this.#columnBand
      const region = { ...whole, left, right: left + this.#columnBand - 1 }
      yield [band % 2 === 0 ? 'band1Vert' : 'band2Vert', region]
    }
    if (look.rowBands && !isFirstRow && !isLastRow) {
      const from = whole.top + (look.firstRow ? 1 : 0)
      const band = Math.floor((row - from) / this.#rowBand)
      const top = from + band * this.#rowBand
      const region = { ...whole, top, bottom: top + this.#rowBand - 1 }
      yield [band % 2 === 0 ? 'band1Horz' : 'band2Horz', region]
    }
    if (isFirstColumn) yield ['firstCol', { ...whole, right: column }]
    if (isLastColumn) yield ['lastCol', { ...whole, left: lastColumn }]
    if (isFirstRow) yield ['firstRow', { ...whole, bottom: row }]
    if (isLastRow) yield ['lastRow', { ...whole, top: row }]
    const corner = { top: row, bottom: row, left: column, right: lastColumn }
    if (isFirstRow && isFirstColumn) yield ['nwCell', corner]
    if (isFirstRow && isLastColumn) yield ['neCell', corner]
    if (isLastRow && isFirstColumn) yield ['swCell', corner]
    if (isLastRow && isLastColumn) yield ['seCell', corner]
  }

  #add(part: StylePart): void {
    const below = this.#parts.get(part.name)
    this.#parts.set(
      part.name,
      below
        ? {
            name: part.name,
            borders: { ...below.borders, ...part.borders },
            background: part.background ?? below.background,
            verticalAlign: part.verticalAlign ?? below.verticalAlign,
            margins: [...below.margins, ...part.margins],
            run: { ...below.run, ...part.run },
            paragraph: overlayParagraph(below.paragraph, part.paragraph),
          }
        : part,
    )
  }

  #readText(key: string): CellTextStyle {
    let run: RunProperties = {}
    let paragraph: ParagraphProperties = {}
    for (const name of key.split(' ')) {
      const part = this.#parts.get(name)
      if (!part) continue
      run = { ...run, ...part.run }
      paragraph = overlayParagraph(paragraph, part.paragraph)
    }
    const text = { key: `${this.#id}:${key}`, run, paragraph }
    this.#texts.set(key, text)
    return text
  }
}

function readPart(name: string, element: XmlElement, palette: Palette, theme: Theme): StylePart {
  const cell = childElement(element, 'w:tcPr')
  const shading = childElement(cell, 'w:shd')
  return {
    name,
    borders: readBorders(childElement(cell, 'w:tcBorders'), palette),
    background: shading && palette.shading(shading),
    verticalAlign: propertyValue(cell, 'w:vAlign'),
    margins: childrenNamed(cell, 'w:tcMar'),
    run: readRunProperties(childElement(element, 'w:rPr'), palette, theme),
    paragraph: readParagraphProperties(childElement(element, 'w:pPr'), palette),
  }
}

export function readBorders(element: XmlElement | undefined, palette: Palette): Borders {
  const borders: Record<string, Border> = {}
  if (!element) return borders
  const add = (side: keyof Borders, ...names: string[]) => {
    for (const name of names) {
      const border = readBorder(element, name, palette)
      if (border) borders[side] = border
    }
  }
  add('top', 'w:top')
  add('bottom', 'w:bottom')
  add('left', 'w:left', 'w:start')
  add('right', 'w:right', 'w:end')
  add('insideH', 'w:insideH')
  add('insideV', 'w:insideV')
  return borders
}
