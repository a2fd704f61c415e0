import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { firstOwnFormat } from './first-own-format.ts'
import { reservedFills } from './reserved-fills.ts'

/** The cell format with this number, in a workbook that writes each one a font, fill, border and number format of its own. */
export function makeOwnFormat(index: number, alignment: XmlElement): XmlElement {
  const ids = {
    fontId: index,
    fillId: reservedFills.length + index,
    borderId: index,
    numFmtId: firstOwnFormat + index,
  }
  return makeElement('s:xf', ids, [alignment])
}
