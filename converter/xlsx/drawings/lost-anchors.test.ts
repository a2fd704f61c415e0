/*
 * Checks which charts and pictures get new anchors when a drawing is damaged, lost or whole. Each
 * case builds a small package whose drawing links to two charts, a picture and a web page, then
 * compares the cells of the added anchors.
 */
import { expect, it } from 'vitest'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { localChild } from '../../xml/local-name.ts'
import { descendant, elements, ownText } from '../../xml/xml-element.ts'
import { readAnchors } from './lost-anchors.ts'

const anchor =
  '<xdr:absoluteAnchor><xdr:graphicFrame><c:chart r:id="a"/></xdr:graphicFrame></xdr:absoluteAnchor>'
/**
 * Column 2 is the last one used, so three columns count as used and new anchors start at column 4,
 * with column 3 left empty.
 */
const sheet = { cells: { 0: { 0: { v: 1 }, 2: { v: 3 } }, 1: { 1: { v: 2 } } } }

/** Where the anchors stand that a drawing with this text gets on top of its own, as column and row. */
function placesIn(drawing: string): number[][] {
  const file = makePackage({
    'xl/workbook.xml': '<workbook/>',
    'xl/drawing.xml': drawing,
    'xl/_rels/drawing.xml.rels': relationshipsXml({
      a: ['chart', 'a.xml'],
      b: ['chart', 'b.xml'],
      c: ['image', 'c.png'],
      d: ['hyperlink', 'https://example.com'],
    }),
    'xl/a.xml': '<c:chartSpace/>',
    'xl/b.xml': '<c:chartSpace/>',
    'xl/c.png': '1',
  })
  const root = readAnchors(file, 'xl/drawing.xml', sheet)
  return (root ? elements(root) : []).flatMap(one => {
    const from = localChild(one, 'from')
    // The drawing's own anchor is absolute and has no cell to report, so only added anchors are
    // counted.
    if (!from) return []
    return [['xdr:col', 'xdr:row'].map(name => Number(ownText(descendant(from, name)!)))]
  })
}

it.each([
  [
    'is damaged',
    `<xdr:wsDr>${anchor}<xdr:absoluteAnchor><xdr:gra`,
    [
      [4, 1],
      [4, 16],
    ],
  ],
  [
    'is lost',
    '',
    [
      [4, 1],
      [4, 16],
      [4, 31],
    ],
  ],
  // Programs leave links to what was deleted.
  ['is whole', `<xdr:wsDr>${anchor}</xdr:wsDr>`, []],
])('shows charts and pictures beside the cells when their drawing %s', (_, drawing, expected) => {
  expect(placesIn(drawing)).toEqual(expected)
})
