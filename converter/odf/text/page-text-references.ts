import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { hasPageGround } from './page-ground.ts'
import type { SectionPages } from './page-masters.ts'
import { isShown, type PageTextKind, pageTextKinds } from './page-text-room.ts'

/** The id of no part. Without any reference, pages would have the header or footer of the pages before. */
const noText = 'none'

export interface PageTextPlace {
  /** 1/20 pt between a header or footer and the text of its page, however long it is */
  readonly distance: number
  /** 1/20 pt that it is high at least, without the distance */
  readonly height: number
  readonly look: Properties
  /** the master whose pages have it */
  readonly page: XmlElement | undefined
}

/** Writes a header or footer, and gives the id by which pages refer to it. */
export type PageTextWriter = (kind: PageTextKind, text: XmlElement, place: PageTextPlace) => string

/** The header or footer of the first page alone. In older files it has another prefix. */
const ownFirst = (page: XmlElement | undefined, kind: PageTextKind) =>
  childElement(page, `style:${kind}-first`) ?? childElement(page, `loext:${kind}-first`)

export const hasOwnFirst = ({ first, others }: SectionPages) =>
  first !== others || pageTextKinds.some(kind => ownFirst(others, kind))

export function makeReferences(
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
    // What fills a page is written in its header, so that needs one.
    const substitute = kind === 'header' && hasPageGround(page, styles) ? emptyHeader : undefined
    const own = isShown(text) ? text : substitute
    const id = own ? addPageText(own, page) : noText
    return makeElement(`w:${kind}Reference`, { 'w:type': pages, 'r:id': id })
  })
}

const emptyHeader = makeElement('style:header')
