import { PageBudget } from '#common/painting/page-budget.ts'
import type { NodeJson } from '../../document-json.ts'
import { makePackage, type Parts, relationshipsXml } from '../../testing/make-package.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingSurroundings } from '../placed-drawing.ts'
import { readDrawing } from '../read-drawing.ts'
import { readTheme } from '../read-theme.ts'

/** Parses one element written with the usual prefixes. */
export const xml = (text: string): XmlElement => parseXml(text)

/**
 * The surroundings of a drawing in a document with these parts, whose names ("word/media/a.png") are
 * also the ids of their relationships.
 */
export function surroundingsWith(parts: Parts = {}): DrawingSurroundings {
  const targets = Object.keys(parts).map(part => [part, [part.split('/')[1]!, `/${part}`]] as const)
  const links = [['outside', ['image', 'https://example.org/a.png']]] as const
  const officePackage = makePackage({
    '_rels/.rels': relationshipsXml({ main: ['officeDocument', 'word/document.xml'] }),
    'word/document.xml': '<w:document/>',
    'word/_rels/document.xml.rels': relationshipsXml(Object.fromEntries([...targets, ...links])),
    ...parts,
  })
  const surroundings: DrawingSurroundings = {
    package: officePackage,
    relationships: officePackage.relationshipsOf('word/document.xml'),
    images: { nameOf: part => part, nameOfDrawing: svg => svg },
    theme: readTheme(undefined),
    paint: new PageBudget('A page', { width: 800, height: 1100 }),
    shapeTypes: new Map(),
    page: { width: 800, height: 1100, left: 100, top: 50, contentWidth: 600, contentHeight: 1000 },
    readTextBox: content => childrenNamed(content, 'w:p').map(readParagraph),
    readDrawnText: content => childrenNamed(content, 'w:p').map(readParagraph),
  }
  const readParagraph = (paragraph: XmlElement): NodeJson => ({
    type: 'paragraph',
    content: paragraph.children.flatMap((child): NodeJson[] => {
      if (typeof child === 'string') return [{ type: 'text', text: child }]
      return readDrawing(child, surroundings).map(({ node }) => node)
    }),
  })
  return surroundings
}
