/*
 * Turns a cell's four inset attributes into sides, telling `readInset` which axis each belongs to.
 */
import type { Sides } from '../../drawing/figure.ts'
import { readInset } from '../../drawing/read-inset.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** px that `a:tcPr` keeps free around a cell's text */
export function readMargins(properties: XmlElement | undefined): Sides {
  // Without properties, `readInset` still runs for every side, with undefined.
  const { marL, marR, marT, marB } = properties?.attributes ?? {}
  return {
    left: readInset(marL, 'beside'),
    right: readInset(marR, 'beside'),
    top: readInset(marT, 'above'),
    bottom: readInset(marB, 'above'),
  }
}
