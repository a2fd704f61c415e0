import type { DrawingSource } from '../../drawing/drawing-source.ts'
import { readFlag } from '../../drawing/read-values.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** A slide, a layout or a master, with what its objects refer to. */
export interface DeckPage {
  readonly level: 'slide' | 'layout' | 'master'
  readonly part: string
  readonly xml: XmlElement
  /** what colours, pictures and links in `xml` refer to */
  readonly source: DrawingSource
  /** what the page starts from: a slide's layout, a layout's master */
  readonly base?: DeckPage
}

/** The page and those that it starts from, the nearest first. */
export function pageChain(page: DeckPage): DeckPage[] {
  return page.base ? [page, ...pageChain(page.base)] : [page]
}

/** The pages that it starts from whose objects are seen on it, back to front. */
export function shownBases(shown: DeckPage): DeckPage[] {
  const bases: DeckPage[] = []
  for (let page = shown; page.base && showsBase(page); page = page.base) bases.unshift(page.base)
  return bases
}

const showsBase = ({ xml }: DeckPage): boolean => readFlag(xml.attributes.showMasterSp ?? '1')

export const isHiddenSlide = ({ xml }: DeckPage): boolean => !readFlag(xml.attributes.show ?? '1')
