import { mostTableCells } from '../../drawing/drawing-limits.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import { type OdfStyles, overlay, type Properties, usualDrawingStyle } from '../odf-styles.ts'
import { listTableParts, repeated } from '../table-parts.ts'
import { type SheetScale, slideCellLook } from './embedded-sheet.ts'
import { makeFill } from './paint/fill.ts'
import { makeBorder } from './paint/line.ts'
import { type Place, transformElement } from './place.ts'
import { makeNames } from './shape-names.ts'
import type { ShapeSource } from './shape-source.ts'
import type { ShapeStyle } from './shape-style.ts'
import { isUsualTemplate } from './usual-tables.ts'

/** with its borders and its text */
const elementsOfCell = 40

/** EMU between the sides of a cell and its text, where the file doesn't say it: 2.5 and 1.25 mm */
const usualPadding = { across: 90_000, down: 45_000 } as const

/** by the degrees to the left */
const turns: ReadonlyMap<number, string> = new Map([
  [90, 'vert270'],
  [270, 'vert'],
])

/** Writes the table that a frame of a slide holds. `scale` is that of a sheet. */
export function writeTable(
  frame: XmlElement,
  table: XmlElement,
  place: Place,
  style: ShapeStyle,
  source: ShapeSource,
  scale?: SheetScale,
): XmlElement {
  const { styles, parts } = source
  const { across, down } = scale ?? { across: 1, down: 1 }
  const columns = listTableParts(table, 'table:table-column')
  const rows = listTableParts(table, 'table:table-row')
  const looks = new CellLooks(table, rows.length, columns, styles)
  const widths = columns.map(({ attributes }) => {
    const look = styles.propertiesOf('table-column', attributes['table:style-name'])
    const width = readEmu(look.get('style:column-width'))
    return Math.round(width === undefined ? place.width / columns.length : width * across)
  })
  const shown = rows.slice(0, Math.floor(mostTableCells / Math.max(1, widths.length)))
  const content = shown.map((row, rowAt) => {
    const look = styles.propertiesOf('table-row', row.attributes['table:style-name'])
    const height = readEmu(look.get('style:row-height') ?? look.get('style:min-row-height'))
    const cells = elements(row).flatMap(repeated).slice(0, widths.length)
    parts.budget.addElements(cells.length * elementsOfCell)
    return makeElement(
      'a:tr',
      { h: Math.round(height === undefined ? place.height / rows.length : height * down) },
      cells.map((cell, columnAt) => {
        const own = looks.lookOf(cell, row, rowAt, columnAt)
        return makeCell(cell, scale ? slideCellLook(cell, own, scale) : own, style, source)
      }),
    )
  })
  return makeElement('p:graphicFrame', {}, [
    makeNames('p:nvGraphicFramePr', frame, parts),
    transformElement(place, 'p:xfrm'),
    makeElement('a:graphic', {}, [
      makeElement('a:graphicData', {}, [
        makeElement('a:tbl', {}, [
          makeElement(
            'a:tblGrid',
            {},
            widths.map(w => makeElement('a:gridCol', { w })),
          ),
          ...content,
        ]),
      ]),
    ]),
  ])
}

function makeCell(
  cell: XmlElement,
  look: Properties,
  style: ShapeStyle,
  source: ShapeSource,
): XmlElement {
  const { attributes, name } = cell
  if (name === 'table:covered-table-cell') return makeElement('a:tc', { hMerge: 1 })
  const get = (property: string) => look.get(property)
  const padding = (side: string, usual: number) =>
    readEmu(get(`frame:padding-${side}`) ?? get('frame:padding')) ?? usual
  const border = (element: string, side: string) =>
    makeBorder(element, get(`fo:border-${side}`) ?? get('fo:border'))
  const anchor = get('draw:textarea-vertical-align') ?? get('style:vertical-align')
  const cellStyle = { ...style, properties: look, text: { ...style.text, lookAt: () => look } }
  return makeElement(
    'a:tc',
    {
      gridSpan: attributes['table:number-columns-spanned'],
      rowSpan: attributes['table:number-rows-spanned'],
    },
    [
      ...source.writeText(cell, cellStyle),
      makeElement(
        'a:tcPr',
        {
          marL: padding('left', usualPadding.across),
          marR: padding('right', usualPadding.across),
          marT: padding('top', usualPadding.down),
          marB: padding('bottom', usualPadding.down),
          anchor: anchor === 'middle' ? 'ctr' : anchor === 'bottom' ? 'b' : 't',
          vert: turns.get(Number(get('style:rotation-angle'))),
        },
        [
          border('a:lnL', 'left'),
          border('a:lnR', 'right'),
          border('a:lnT', 'top'),
          border('a:lnB', 'bottom'),
          makeFill(look, source.styles, source.parts, false),
        ],
      ),
    ],
  )
}

/** What a table's template, its columns and rows and the cells themselves say of their look. */
class CellLooks {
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
   * Files leave out templates that come with the program. What one says of a row is then the named
   * style of its plain cells, and holds as well for those that change no more than their letters.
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
