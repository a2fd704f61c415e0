import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'

/** 1/20 pt */
const usualLine = 240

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
 * Writes the pages of a master: their size, margins, headers and footers. Pages have one layout together, that
 * of the pages after the title, unless the title `isAlone`.
 */
export function makeSection(
  master: string | undefined,
  styles: OdfStyles,
  addPageText: (kind: PageTextKind, content: XmlElement) => string,
  isAlone = false,
): XmlElement {
  const page = findPage(master, styles)
  const next = styles.find('style:master-page', page?.attributes['style:next-style-name'])
  const others = (isAlone ? undefined : next) ?? page
  const hasTitle = others !== page
  const hasAny = (pages: string) =>
    kinds.some(kind => isShown(childElement(others, `style:${kind}-${pages}`)))
  const references = kinds.flatMap(kind => {
    const usual = childElement(others, `style:${kind}`)
    const texts = [
      ['default', usual],
      ['even', hasAny('left') ? (childElement(others, `style:${kind}-left`) ?? usual) : undefined],
      ['first', childElement(page, hasTitle ? `style:${kind}` : `style:${kind}-first`)],
    ] as const
    return texts.flatMap(([pages, text]) => {
      if (!isShown(text)) return []
      const id = addPageText(kind, text)
      return makeElement(`w:${kind}Reference`, { 'w:type': pages, 'r:id': id })
    })
  })
  const layout = others?.attributes['style:page-layout-name']
  const properties = styles.propertiesOf('style:page-layout', layout)
  const twips = (name: string, usual: number) =>
    readTwips(properties.get(name) ?? properties.get('fo:margin')) ?? usual
  const [top, bottom] = [twips('fo:margin-top', 1134), twips('fo:margin-bottom', 1134)]
  const roomFor = (kind: PageTextKind) =>
    readRoom(kind, childElement(others, `style:${kind}`), layout, styles)
  const [above, below] = [roomFor('header'), roomFor('footer')]
  return makeElement('w:sectPr', {}, [
    ...references,
    hasTitle || hasAny('first') ? makeElement('w:titlePg') : undefined,
    makeElement('w:pgSz', {
      'w:w': readTwips(properties.get('fo:page-width')) ?? 11_906,
      'w:h': readTwips(properties.get('fo:page-height')) ?? 16_838,
    }),
    makeElement('w:pgMar', {
      // Headers and footers lie inside the margins here, and outside of them in modern files.
      'w:top': top + above.height,
      'w:bottom': bottom + below.height,
      'w:left': twips('fo:margin-left', 1134),
      'w:right': twips('fo:margin-right', 1134),
      'w:header': top,
      // Its text begins at the upper end of its room, where modern files let it end at the lower one.
      'w:footer': bottom + below.spare,
    }),
  ])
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
  const look = styles.findIn('style:page-layout', layout, [
    `style:${kind}-style`,
    'style:header-footer-properties',
  ])?.attributes
  const side = kind === 'header' ? 'bottom' : 'top'
  const distance = readTwips(look?.[`fo:margin-${side}`]) ?? 0
  const height = readTwips(look?.['fo:min-height'] ?? look?.['svg:height']) ?? 0
  const spare = Math.max(0, height - elements(text).length * usualLine - distance)
  // The text may take of the distance, so it needs no room of its own.
  if (height && look?.['style:dynamic-spacing'] === 'true') return { height, spare }
  return { height: Math.max(height, usualLine + distance), spare }
}

function isShown(text: XmlElement | undefined): text is XmlElement {
  return text !== undefined && text.attributes['style:display'] !== 'false'
}
