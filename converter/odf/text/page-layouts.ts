import { pxFromPt } from '#common/css-units.ts'
import type { FootnoteLine } from '../../text-settings.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { makeBorders, roomOfLine } from '../borders.ts'
import { readColor, readPt, readShare, readTwips } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { hasPageGround } from './page-ground.ts'
import { heightOfFrame } from './page-text-frame.ts'
import { runsLeft } from './paragraph-properties.ts'
import { makeColumns } from './text-columns.ts'

/** 1/20 pt */
const usualLine = 240
const usualMargin = 1134
const usualWidth = 11_906
const usualHeight = 16_838

const kinds = ['header', 'footer'] as const
export type PageTextKind = (typeof kinds)[number]

const findPage = (master: string | undefined, styles: OdfStyles) =>
  styles.find('style:master-page', master) ?? styles.find('style:master-page', 'Standard')

/** A title page names the master of the pages that follow it. Undefined where they have the same layout. */
export function masterAfterTitle(
  master: string | undefined,
  styles: OdfStyles,
): string | undefined {
  const title = findPage(master, styles)
  const name = title?.attributes['style:next-style-name']
  const next = styles.find('style:master-page', name)
  const layoutOf = (page: XmlElement | undefined) => page?.attributes['style:page-layout-name']
  return next && layoutOf(next) !== layoutOf(title) ? name : undefined
}

/**
 * 1/20 pt that are missing above the text of a title page: it gets the layout of the pages after it, whose text may
 * begin higher. Its header makes room for itself.
 */
export function roomAboveTitle(master: string | undefined, styles: OdfStyles): number {
  const { first: title, others: next, sized } = findPages(master, styles, false)
  if (sized === title) return 0
  const header = childElement(title, 'style:header')
  const [own, usual] = [readEnd('header', title, styles), readEnd('header', next, styles)]
  const start = isShown(childElement(next, 'style:header')) ? usual.words : own.words
  const end = isShown(header) ? start + elements(header).length * usualLine : 0
  return own.text - Math.max(usual.text, end)
}

/** The upper or lower end of a page, in 1/20 pt from the paper's edge */
interface PageEnd {
  /** where the words of its header or footer are */
  readonly words: number
  /** where the text of the page is */
  readonly text: number
}

function readEnd(kind: PageTextKind, page: XmlElement | undefined, styles: OdfStyles): PageEnd {
  const layout = page?.attributes['style:page-layout-name']
  const properties = styles.propertiesOf('style:page-layout', layout)
  const margin = readMargin(kind === 'header' ? 'top' : 'bottom', properties)
  const { height, spare } = readRoom(kind, childElement(page, `style:${kind}`), layout, styles)
  // A footer's text begins at the upper end of its room, where modern files let it end at the lower one.
  return { words: kind === 'header' ? margin : margin + spare, text: margin + height }
}

const ownMargin = (side: string, page: Properties) =>
  readTwips(page.get(`fo:margin-${side}`) ?? page.get('fo:margin')) ?? usualMargin

function usualPage(styles: OdfStyles): Properties {
  const layout = findPage(undefined, styles)?.attributes['style:page-layout-name']
  return styles.propertiesOf('style:page-layout', layout)
}

/** 1/20 pt, of the text's usual pages */
export const pageWidth = (styles: OdfStyles): number =>
  readTwips(usualPage(styles).get('fo:page-width')) ?? usualWidth

/** 1/20 pt, of the text's usual pages */
export const pageHeight = (styles: OdfStyles): number =>
  readTwips(usualPage(styles).get('fo:page-height')) ?? usualHeight

/** 1/20 pt between the margins of the text's usual pages */
export function textWidth(styles: OdfStyles): number {
  const page = usualPage(styles)
  return pageWidth(styles) - readMargin('left', page) - readMargin('right', page)
}

/** Six hex digits; undefined for pages without a colour. */
export function pageColor(master: string | undefined, styles: OdfStyles): string | undefined {
  const layout = findPage(master, styles)?.attributes['style:page-layout-name']
  const color = styles.propertiesOf('style:page-layout', layout).get('fo:background-color')
  return readColor(color)
}

const placesOfLine: ReadonlyMap<string, number> = new Map([
  ['center', 0.5],
  ['right', 1],
])

/** Whether the text of these pages runs in columns. */
export function hasColumns(master: string | undefined, styles: OdfStyles): boolean {
  const layout = findPages(master, styles, false).sized?.attributes['style:page-layout-name']
  return Number(findColumns(layout, styles)?.attributes['fo:column-count']) > 1
}

const findColumns = (layout: string | undefined, styles: OdfStyles) =>
  styles.findIn('style:page-layout', layout, ['style:page-layout-properties', 'style:columns'])

const usualFootnoteLine: FootnoteLine = { share: 0.25, thickness: 1, color: '000000', place: 0 }

/** The line above the footnotes of these pages */
export function footnoteLineOf(master: string | undefined, styles: OdfStyles): FootnoteLine {
  const layout = findPage(master, styles)?.attributes['style:page-layout-name']
  const path = ['style:page-layout-properties', 'style:footnote-sep']
  const attributes = styles.findIn('style:page-layout', layout, path)?.attributes
  if (!attributes) return usualFootnoteLine
  const width = readPt(attributes['style:width']) ?? 0
  const isShown = width > 0 && attributes['style:line-style'] !== 'none'
  return {
    share: readShare(attributes['style:rel-width']) ?? 1,
    thickness: isShown ? Math.max(1, Math.round(pxFromPt(width))) : 0,
    color: readColor(attributes['style:color']) ?? '000000',
    place: placesOfLine.get(attributes['style:adjustment'] ?? '') ?? 0,
  }
}

/** Up to the text: lines around the page stand between the two. */
const readMargin = (side: string, page: Properties) =>
  ownMargin(side, page) + (roomOfLine(page, side) || readPadding(side, page))

/** Pages keep it without a line, too. */
const readPadding = (side: string, page: Properties) =>
  readTwips(page.get(`fo:padding-${side}`) ?? page.get('fo:padding')) ?? 0

/** 1/20 pt that modern files can tell as the distance of such a line */
const mostDistance = 620

function makePageBorders(page: Properties): XmlElement | undefined {
  const borders = makeBorders(page)
  if (borders.length === 0) return undefined
  const margins = new Map(borders.map(({ name }) => [name, ownMargin(name.slice(2), page)]))
  if (Math.max(...margins.values()) > mostDistance) return makeElement('w:pgBorders', {}, borders)
  return makeElement(
    'w:pgBorders',
    { 'w:offsetFrom': 'page' },
    borders.map(({ name, attributes }) => {
      const space = Math.round(margins.get(name)! / 20)
      return makeElement(name, { ...attributes, 'w:space': space })
    }),
  )
}

/** Leads nowhere: pages without a header or footer would have those of the pages before. */
const noText = 'none'

/** By the formats that pages are numbered in, what Word files call them. */
const numberFormats = new Map([
  ['i', 'lowerRoman'],
  ['I', 'upperRoman'],
  ['a', 'lowerLetter'],
  ['A', 'upperLetter'],
])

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
    ...kinds.flatMap(kind => {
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

/** The masters of a section's pages: the first one may be a title with a master of its own. */
interface SectionPages {
  readonly first: XmlElement | undefined
  readonly others: XmlElement | undefined
  /** whose layout all of them have together */
  readonly sized: XmlElement | undefined
}

function findPages(master: string | undefined, styles: OdfStyles, isAlone: boolean): SectionPages {
  const nextOf = (page: XmlElement | undefined) =>
    styles.find('style:master-page', page?.attributes['style:next-style-name'])
  const first = findPage(master, styles)
  const others = nextOf(first) ?? first
  // Where left and right pages take turns, the first is the one that is there for certain.
  const takesTurns = nextOf(others) === first
  return { first, others, sized: isAlone || takesTurns ? first : others }
}

/** Files from before it was standard name it apart. */
const ownFirst = (page: XmlElement | undefined, kind: PageTextKind) =>
  childElement(page, `style:${kind}-first`) ?? childElement(page, `loext:${kind}-first`)

const hasOwnFirst = ({ first, others }: SectionPages) =>
  first !== others || kinds.some(kind => ownFirst(others, kind))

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

/** What a header or footer takes of the page, in 1/20 pt. */
interface PageTextRoom {
  readonly height: number
  /** what is left of it below the text */
  readonly spare: number
}

function readRoom(
  kind: PageTextKind,
  text: XmlElement | undefined,
  layout: string | undefined,
  styles: OdfStyles,
): PageTextRoom {
  if (!isShown(text)) return { height: 0, spare: 0 }
  const look = readPageText(kind, layout, styles)
  const distance = readDistance(kind, look)
  const height = readHeight(look)
  const frame = heightOfFrame(look)
  // A frame fills the room.
  const words = elements(text).length * usualLine
  const spare = frame ? 0 : Math.max(0, height - words - distance)
  // The text may take of the distance, so it needs no room of its own.
  if (height && look.get('style:dynamic-spacing') === 'true') return { height, spare }
  return { height: Math.max(height, usualLine + frame + distance), spare }
}

const readHeight = (look: Properties) =>
  readTwips(look.get('fo:min-height') ?? look.get('svg:height')) ?? 0

function readPageText(
  kind: PageTextKind,
  layout: string | undefined,
  styles: OdfStyles,
): Properties {
  const path = [`style:${kind}-style`, 'style:header-footer-properties']
  const found = styles.findIn('style:page-layout', layout, path)
  return new Map(Object.entries(found?.attributes ?? {}))
}

const readDistance = (kind: PageTextKind, look: Properties) =>
  readTwips(look.get(`fo:margin-${kind === 'header' ? 'bottom' : 'top'}`)) ?? 0

function isShown(text: XmlElement | undefined): text is XmlElement {
  return text !== undefined && text.attributes['style:display'] !== 'false'
}
