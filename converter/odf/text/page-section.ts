import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readColor, readTwips } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { numberFormats } from './list-level.ts'
import { makePageBorders } from './page-borders.ts'
import { hasPageGround } from './page-ground.ts'
import { findPage, findPages, type SectionPages } from './page-masters.ts'
import { readMargin, usualHeight, usualWidth } from './page-size.ts'
import {
  isShown,
  type PageTextKind,
  pageTextKinds,
  readDistance,
  readEnd,
  readHeight,
  readPageText,
} from './page-text-room.ts'
import { runsLeft } from './paragraph-properties.ts'
import { makeColumns } from './text-columns.ts'

/** Six hex digits; undefined for pages without a colour. */
export function pageColor(master: string | undefined, styles: OdfStyles): string | undefined {
  const layout = findPage(master, styles)?.attributes['style:page-layout-name']
  const color = styles.propertiesOf('style:page-layout', layout).get('fo:background-color')
  return readColor(color)
}

/** Whether the text of these pages runs in columns. */
export function hasColumns(master: string | undefined, styles: OdfStyles): boolean {
  const layout = findPages(master, styles, false).sized?.attributes['style:page-layout-name']
  return Number(findColumns(layout, styles)?.attributes['fo:column-count']) > 1
}

const findColumns = (layout: string | undefined, styles: OdfStyles) =>
  styles.findIn('style:page-layout', layout, ['style:page-layout-properties', 'style:columns'])

/** Leads nowhere: pages without a header or footer would have those of the pages before. */
const noText = 'none'

export interface PageTextPlace {
  /** 1/20 pt that a long one still keeps from the text of its page */
  readonly distance: number
  /** 1/20 pt that it takes at least without that */
  readonly height: number
  readonly look: Properties
  /** the master whose pages have it */
  readonly page: XmlElement | undefined
}

/** Gives the id by which pages refer to it. */
export type PageTextWriter = (kind: PageTextKind, text: XmlElement, place: PageTextPlace) => string

interface PageSequence {
  /** what the first page counts as */
  readonly firstNumber?: number
  /** whether the first page is the only one */
  readonly isAlone: boolean
}

/** Writes the pages of a master: their size, margins, headers and footers. */
export function makeSection(
  master: string | undefined,
  styles: OdfStyles,
  addPageText: PageTextWriter,
  { firstNumber, isAlone }: PageSequence,
): XmlElement {
  const pages = findPages(master, styles, isAlone)
  const { first, sized } = pages
  const layout = sized?.attributes['style:page-layout-name']
  const properties = styles.propertiesOf('style:page-layout', layout)
  const width = readTwips(properties.get('fo:page-width')) ?? usualWidth
  const columns = findColumns(layout, styles)
  return makeElement('w:sectPr', {}, [
    ...pageTextKinds.flatMap(kind => {
      const look = readPageText(kind, layout, styles)
      // The text may take of the distance, where the file says so.
      const distance = look.get('style:dynamic-spacing') === 'true' ? 0 : readDistance(kind, look)
      const height = Math.max(0, readHeight(look) - readDistance(kind, look))
      return makeReferences(kind, pages, styles, (text, page) =>
        addPageText(kind, text, { distance, height, look, page }),
      )
    }),
    hasOwnFirst(pages) ? makeElement('w:titlePg') : undefined,
    makeElement('w:type', { 'w:val': beginningOf(first, styles) }),
    makeElement('w:pgSz', {
      'w:w': width,
      'w:h': readTwips(properties.get('fo:page-height')) ?? usualHeight,
    }),
    makeMargins(sized, first, properties, styles),
    makePageBorders(properties),
    runsLeft(properties) ? makeElement('w:bidi') : undefined,
    makeColumns(columns, width - readMargin('left', properties) - readMargin('right', properties)),
    makeElement('w:pgNumType', {
      'w:start': firstNumber,
      'w:fmt': numberFormats.get(properties.get('style:num-format') ?? ''),
    }),
    makeGrid(properties),
    makeLineNumbers(styles),
  ])
}

function makeLineNumbers(styles: OdfStyles): XmlElement | undefined {
  // The style that it names, if any, is that of the numbers.
  const [found] = ['Line_20_numbering', ''].flatMap(
    name => styles.find('text:linenumbering-configuration', name) ?? [],
  )
  const lines = found?.attributes
  if (!lines || lines['text:number-lines'] === 'false') return undefined
  return makeElement('w:lnNumType', {
    'w:countBy': lines['text:increment'] ?? 1,
    'w:restart': lines['text:restart-on-page'] === 'true' ? 'newPage' : 'continuous',
  })
}

/** Pages for one side of the paper leave the other one empty before them, which counts as a page. */
function beginningOf(page: XmlElement | undefined, styles: OdfStyles): string {
  const layout = page?.attributes['style:page-layout-name']
  const usage = styles.attributeOf('style:page-layout', layout, 'style:page-usage')
  return usage === 'right' ? 'oddPage' : usage === 'left' ? 'evenPage' : 'nextPage'
}

/** East Asian texts may have all lines equally far apart, with room for readings between them. */
function makeGrid(page: Properties): XmlElement | undefined {
  if (!/^(?:line|both)$/.test(page.get('style:layout-grid-mode') ?? '')) return undefined
  const readHeight = (part: string) => readTwips(page.get(`style:layout-grid-${part}-height`)) ?? 0
  const linePitch = readHeight('base') + readHeight('ruby')
  return makeElement('w:docGrid', { 'w:type': 'lines', 'w:linePitch': linePitch })
}

/** Files from before it was standard name it apart. */
const ownFirst = (page: XmlElement | undefined, kind: PageTextKind) =>
  childElement(page, `style:${kind}-first`) ?? childElement(page, `loext:${kind}-first`)

const hasOwnFirst = ({ first, others }: SectionPages) =>
  first !== others || pageTextKinds.some(kind => ownFirst(others, kind))

function makeReferences(
  kind: PageTextKind,
  { first, others }: SectionPages,
  styles: OdfStyles,
  addPageText: (text: XmlElement, page: XmlElement | undefined) => string,
): XmlElement[] {
  const usual = childElement(others, `style:${kind}`)
  const texts = [
    ['default', usual, others],
    ['even', childElement(others, `style:${kind}-left`) ?? usual, others],
    [
      'first',
      first === others ? (ownFirst(first, kind) ?? usual) : childElement(first, `style:${kind}`),
      first,
    ],
  ] as const
  return texts.map(([pages, text, page]) => {
    // What lies behind a page stands in its header.
    const shown = kind === 'header' && hasPageGround(page, styles) ? noWords : undefined
    const own = isShown(text) ? text : shown
    const id = own ? addPageText(own, page) : noText
    return makeElement(`w:${kind}Reference`, { 'w:type': pages, 'r:id': id })
  })
}

const noWords = makeElement('style:header')

/** `page` has the size of the section's pages. */
function makeMargins(
  page: XmlElement | undefined,
  first: XmlElement | undefined,
  properties: Properties,
  styles: OdfStyles,
): XmlElement {
  // Both kinds of pages have theirs at one place. Where only the title has one, that is its own.
  const placeOf = (kind: PageTextKind) =>
    readEnd(kind, isShown(childElement(page, `style:${kind}`)) ? page : first, styles).words
  return makeElement('w:pgMar', {
    // Headers and footers lie inside the margins here, and outside of them in modern files.
    'w:top': readEnd('header', page, styles).text,
    'w:bottom': readEnd('footer', page, styles).text,
    'w:left': readMargin('left', properties),
    'w:right': readMargin('right', properties),
    'w:header': placeOf('header'),
    'w:footer': placeOf('footer'),
  })
}
