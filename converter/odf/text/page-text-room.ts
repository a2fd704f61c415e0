import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { findPages, layoutOf, pageLook, type SectionPages } from './page-masters.ts'
import { readMargin } from './page-size.ts'
import { heightOfFrame } from './page-text-frame.ts'

/** 1/20 pt that a line of text is high, about */
const usualLine = 240

export const pageTextKinds = ['header', 'footer'] as const

export type PageTextKind = (typeof pageTextKinds)[number]

/**
 * 1/20 pt that are missing above the text of a title page: it gets the layout of the pages after it, whose text may
 * begin higher. Its header makes room for itself.
 */
export function roomAboveTitle(master: string | undefined, styles: OdfStyles): number {
  const pages = findPages(master, styles, false)
  const { first: title, sized } = pages
  if (sized === title) return 0
  const header = childElement(title, 'style:header')
  const start = placeOfWords('header', pages, styles)
  const end = isShown(header) ? start + elements(header).length * usualLine : 0
  const usual = readEnd('header', sized, styles).text
  return readEnd('header', title, styles).text - Math.max(usual, end)
}

/**
 * 1/20 pt from the paper's edge to the headers or footers of a section. Modern sections have one place for them: that of
 * the pages behind the title, unless only the title has any.
 */
export function placeOfWords(
  kind: PageTextKind,
  { first, sized }: SectionPages,
  styles: OdfStyles,
): number {
  const page = isShown(childElement(sized, `style:${kind}`)) ? sized : first
  return readEnd(kind, page, styles).words
}

/** The upper or lower end of a page, in 1/20 pt from the paper's edge */
interface PageEnd {
  /** where the words of its header or footer are */
  readonly words: number
  /** where the text of the page is */
  readonly text: number
}

export function readEnd(
  kind: PageTextKind,
  page: XmlElement | undefined,
  styles: OdfStyles,
): PageEnd {
  const margin = readMargin(kind === 'header' ? 'top' : 'bottom', pageLook(page, styles))
  const { height, spare } = readRoom(
    kind,
    childElement(page, `style:${kind}`),
    layoutOf(page),
    styles,
  )
  // A footer's text begins at the upper end of its room. In modern files it ends at the lower one.
  return { words: kind === 'header' ? margin : margin + spare, text: margin + height }
}

/** What a header or footer takes of the page, in 1/20 pt. */
interface PageTextRoom {
  readonly height: number
  /** how much of the height is left below the text */
  readonly spare: number
}

function readRoom(
  kind: PageTextKind,
  text: XmlElement | undefined,
  layout: string | undefined,
  styles: OdfStyles,
): PageTextRoom {
  if (!isShown(text)) return { height: 0, spare: 0 }
  const look = readPageTextLook(kind, layout, styles)
  const distance = readDistance(kind, look)
  const height = readHeight(look)
  const frame = heightOfFrame(look)
  // A frame reaches to the end of the room, so nothing is left below it.
  const words = elements(text).length * usualLine
  const spare = frame ? 0 : Math.max(0, height - words - distance)
  // A text that may use up the distance needs no room besides.
  if (height && look.get('style:dynamic-spacing') === 'true') return { height, spare }
  return { height: Math.max(height, usualLine + frame + distance), spare }
}

/** 1/20 pt that a header or footer is high at least, with its distance from the page's text */
export const readHeight = (look: Properties) =>
  readTwips(look.get('fo:min-height') ?? look.get('svg:height')) ?? 0

/** The properties that pages with this layout give their headers or footers */
export function readPageTextLook(
  kind: PageTextKind,
  layout: string | undefined,
  styles: OdfStyles,
): Properties {
  const path = [`style:${kind}-style`, 'style:header-footer-properties']
  const found = styles.findIn('style:page-layout', layout, path)
  return new Map(Object.entries(found?.attributes ?? {}))
}

/** 1/20 pt between a header or footer and the text of its page */
export const readDistance = (kind: PageTextKind, look: Properties) =>
  readTwips(look.get(`fo:margin-${kind === 'header' ? 'bottom' : 'top'}`)) ?? 0

export function isShown(text: XmlElement | undefined): text is XmlElement {
  return text !== undefined && text.attributes['style:display'] !== 'false'
}
