import type { Sides } from '../../drawing/figure.ts'
import { readPx } from '../../drawing/read-values.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** px that `a:tcPr` keeps free around a cell's text: a tenth of an inch beside it, and half of that above and below */
export function readMargins(properties: XmlElement | undefined): Sides {
  const {
    marL = '91440',
    marR = '91440',
    marT = '45720',
    marB = '45720',
  } = properties?.attributes ?? {}
  return {
    left: readPx(marL),
    right: readPx(marR),
    top: readPx(marT),
    bottom: readPx(marB),
  }
}
