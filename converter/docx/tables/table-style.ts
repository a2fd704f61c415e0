import type { Theme } from '../../drawing/theme.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue, wholeNumber } from '../property-values.ts'
import type { Border } from '../styles/borders.ts'
import type { Palette } from '../styles/palette.ts'
import type { CellTextStyle } from '../styles/paragraph-formats.ts'
import { overlayParagraph, type ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { Style, StyleSheet } from '../styles/style-sheet.ts'
import { type Margins, readMargins } from './cell-margins.ts'
import { readPart, type StylePart } from './style-part.ts'
import { type BandSizes, type CellPlace, type Region, regionsAt } from './style-regions.ts'
import { type Borders, readBorders } from './table-borders.ts'
import type { TableLook } from './table-look.ts'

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
  readonly #bands: BandSizes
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
    this.#bands = { rows: Math.max(rowBand, 1), columns: Math.max(columnBand, 1) }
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
    const parts: StylePart[] = []
    for (const [name, region] of regionsAt(cell, look, whole, this.#bands)) {
      const part = this.#parts.get(name)
      if (!part) continue
      parts.push(part)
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
    return { ...result, text: this.#textOf(parts) }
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

  /** Of cells that the same parts hold for, it is the same object. */
  #textOf(parts: readonly StylePart[]): CellTextStyle {
    const names = parts.map(({ name }) => `${name} `).join('')
    let text = this.#texts.get(names)
    if (!text) {
      text = {
        key: `${this.#id}:${names}`,
        run: Object.assign({}, ...parts.map(({ run }) => run)),
        paragraph: parts.reduce<ParagraphProperties>(
          (below, { paragraph }) => overlayParagraph(below, paragraph),
          {},
        ),
      }
      this.#texts.set(names, text)
    }
    return text
  }
}
