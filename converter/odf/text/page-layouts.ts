import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'

export type PageTextKind = 'header' | 'footer'

/** Writes the pages of a master: their size, margins, headers and footers. */
export function makeSection(
  master: string | undefined,
  styles: OdfStyles,
  addPageText: (kind: PageTextKind, content: XmlElement) => string,
): XmlElement {
  const page =
    styles.find('style:master-page', master) ?? styles.find('style:master-page', 'Standard')
  // A title page names the master of the pages that follow it.
  const next = styles.find('style:master-page', page?.attributes['style:next-style-name'])
  const others = next ?? page
  const layout = others?.attributes['style:page-layout-name']
  const properties = styles.propertiesOf('style:page-layout', layout)
  const twips = (name: string, usual: number) =>
    readTwips(properties.get(name) ?? properties.get('fo:margin')) ?? usual
  const references: XmlElement[] = []
  const hasTitle = others !== page
  const hasAny = (kind: string) =>
    ['header', 'footer'].some(name => isShown(childElement(others, `style:${name}-${kind}`)))
  /** Headers and footers lie inside the margins here, and outside of them in modern files. */
  const roomFor = (kind: PageTextKind): number => {
    const usual = childElement(others, `style:${kind}`)
    const contents = [
      ['default', usual],
      ['even', hasAny('left') ? (childElement(others, `style:${kind}-left`) ?? usual) : undefined],
      ['first', childElement(page, hasTitle ? `style:${kind}` : `style:${kind}-first`)],
    ] as const
    for (const [type, content] of contents) {
      if (!isShown(content)) continue
      const id = addPageText(kind, content)
      references.push(makeElement(`w:${kind}Reference`, { 'w:type': type, 'r:id': id }))
    }
    if (!isShown(usual)) return 0
    const look = styles.findIn('style:page-layout', layout, [
      `style:${kind}-style`,
      'style:header-footer-properties',
    ])?.attributes
    const distance = kind === 'header' ? look?.['fo:margin-bottom'] : look?.['fo:margin-top']
    const height = readTwips(look?.['fo:min-height'] ?? look?.['svg:height']) ?? 0
    // The text may take of the distance, so it needs no room of its own.
    if (height && look?.['style:dynamic-spacing'] === 'true') return height
    return Math.max(height, 240 + (readTwips(distance) ?? 0))
  }
  const [top, bottom] = [twips('fo:margin-top', 1134), twips('fo:margin-bottom', 1134)]
  const [above, below] = [roomFor('header'), roomFor('footer')]
  return makeElement('w:sectPr', {}, [
    ...references,
    hasTitle || hasAny('first') ? makeElement('w:titlePg') : undefined,
    makeElement('w:pgSz', {
      'w:w': readTwips(properties.get('fo:page-width')) ?? 11_906,
      'w:h': readTwips(properties.get('fo:page-height')) ?? 16_838,
    }),
    makeElement('w:pgMar', {
      'w:top': top + above,
      'w:bottom': bottom + below,
      'w:left': twips('fo:margin-left', 1134),
      'w:right': twips('fo:margin-right', 1134),
      'w:header': top,
      'w:footer': bottom,
    }),
  ])
}

function isShown(text: XmlElement | undefined): text is XmlElement {
  return text !== undefined && text.attributes['style:display'] !== 'false'
}
