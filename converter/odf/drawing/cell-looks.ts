import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { type OdfStyles, usualDrawingStyle } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'
import { isUsualTemplate } from './usual-tables.ts'

/** What a table's template, its columns and rows and the cells themselves say of their look. */
export class CellLooks {
  readonly #styles: OdfStyles
  readonly #template: XmlElement | undefined
  readonly #options: XmlElement['attributes']
  readonly #rows: number
  readonly #columns: readonly XmlElement[]
  readonly #known = new Map<string, Properties>()

  constructor(table: XmlElement, rows: number, columns: readonly XmlElement[], styles: OdfStyles) {
    this.#styles = styles
    this.#template = styles.find('table:table-template', table.attributes['table:template-name'])
    this.#options = table.attributes
    this.#rows = rows
    this.#columns = columns
  }

  lookOf(cell: XmlElement, row: XmlElement, rowAt: number, columnAt: number): Properties {
    const usual =
      row.attributes['table:default-cell-style-name'] ??
      this.#columns[columnAt]?.attributes['table:default-cell-style-name']
    const own = cell.attributes['table:style-name']
    const named = own === undefined ? [usual] : [this.#bandBelow(own, usual), own]
    const parts = this.#partsAt(rowAt, columnAt)
    const key = [...named, ...parts].join(' ')
    let look = this.#known.get(key)
    if (!look) {
      const names = [...parts.map(part => this.#styleOf(part)), ...named]
      look = names.reduce<Properties>(
        (below, style) => overlay(below, this.#styles.changesOf('table-cell', style)),
        this.#styles.propertiesOf('graphic', this.#isPlain(named) ? usualDrawingStyle : undefined),
      )
      this.#known.set(key, look)
    }
    return look
  }

  /**
   * The style below a cell's own one. Files leave out templates that come with the program, and name what these say of a row
   * as the usual style of its cells. That holds for cells with a style of their own, too, unless it is based on another one.
   */
  #bandBelow(own: string, usual: string | undefined): string | undefined {
    if (!this.#template || !isUsualTemplate(this.#template)) return undefined
    return this.#hasParent(usual) && !this.#hasParent(own) ? usual : undefined
  }

  /** Whether neither a template nor a named style says how such cells look: they are drawings like others then. */
  #isPlain(named: readonly (string | undefined)[]): boolean {
    return !this.#template && !named.some(style => this.#hasParent(style))
  }

  #hasParent(style: string | undefined): boolean {
    const attributes = this.#styles.find('table-cell', style)?.attributes
    return attributes?.['style:parent-style-name'] !== undefined
  }

  /** The later ones win. */
  #partsAt(row: number, column: number): string[] {
    const uses = (part: string) => this.#options[`table:use-${part}-styles`] === 'true'
    return [
      'body',
      // Counted from 0, whether the first ones are headings or not.
      ...(uses('banding-columns') ? [column % 2 ? 'odd-columns' : 'even-columns'] : []),
      ...(uses('banding-rows') ? [row % 2 ? 'odd-rows' : 'even-rows'] : []),
      ...(uses('last-column') && column === this.#columns.length - 1 ? ['last-column'] : []),
      ...(uses('first-column') && column === 0 ? ['first-column'] : []),
      ...(uses('last-row') && row === this.#rows - 1 ? ['last-row'] : []),
      ...(uses('first-row') && row === 0 ? ['first-row'] : []),
    ]
  }

  #styleOf(part: string): string | undefined {
    const attributes = childElement(this.#template, `table:${part}`)?.attributes
    return attributes?.['table:style-name'] ?? attributes?.['text:style-name']
  }
}
