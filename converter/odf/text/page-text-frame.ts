import { wholeTableWidth } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeBorders, roomOfLine } from '../borders.ts'
import type { Properties } from '../properties.ts'
import { cellLook, groundOf } from './cell-look.ts'

/** Whether a header or footer has a ground or lines around all of its text. */
export const hasFrame = (look: Properties): boolean =>
  groundOf(look) !== undefined || makeBorders(look).length > 0

/** 1/20 pt that these take above and below the text */
export const heightOfFrame = (look: Properties): number =>
  hasFrame(look) ? roomOfLine(look, 'top') + roomOfLine(look, 'bottom') : 0

/** The text in a cell that is as wide as the page's text, and at least `height` 1/20 pt high. */
export function frameText(
  blocks: readonly XmlElement[],
  look: Properties,
  height: number,
): XmlElement {
  return makeElement('w:tbl', {}, [
    makeElement('w:tblPr', {}, [
      makeElement('w:tblLayout', { 'w:type': 'fixed' }),
      makeElement('w:tblW', { 'w:type': 'pct', 'w:w': wholeTableWidth }),
      // Else the text would begin at the margin, and the frame before it.
      makeElement('w:tblCellMar', {}, [makeElement('w:left', { 'w:w': 0, 'w:type': 'dxa' })]),
    ]),
    makeElement('w:tblGrid', {}, [makeElement('w:gridCol')]),
    makeElement('w:tr', {}, [
      makeElement('w:trPr', {}, [
        makeElement('w:trHeight', { 'w:val': height, 'w:hRule': 'atLeast' }),
      ]),
      makeElement('w:tc', {}, [makeElement('w:tcPr', {}, cellLook(look)), ...blocks]),
    ]),
  ])
}
