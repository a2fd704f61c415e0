/*
 * Checks that an empty text field in a shape takes the formatted text of the cell it links to, on
 * the drawing's own sheet or a named one, while text already stored stays as it is.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { descendant, ownText } from '../../xml/xml-element.ts'
import { fillLinkedText } from './linked-text.ts'

it.each([
  ['$B$1', '', '12.50'],
  ["'Sheet 2'!$A$1", '', 'There'],
  ['$B$1', 'as stored', 'as stored'],
  // A formula without a result, and an empty cell.
  ['$A$1', '', ''],
  ['$C$9', '', ''],
])('fills the text of a shape that is linked to %s and has "%s"', (reference, stored, shown) => {
  const shape = parseXml(
    `<xdr:sp textlink="${reference}"><xdr:txBody><a:p><a:fld><a:t>${stored}</a:t></a:fld></a:p></xdr:txBody></xdr:sp>`,
  )
  const filled = fillLinkedText(shape, {
    cells: new Map([['Sheet 2', { 0: { 0: { v: 'There' } } }]]),
    ownCells: { 0: { 0: { v: '=B1' }, 1: { v: 12.5, s: 3 } } },
    // Only style 3 has a format code, which turns the 12.5 of B1 into 12.50.
    codeOf: style => (style === 3 ? '0.00' : undefined),
  })
  expect(ownText(descendant(filled, 'xdr:txBody', 'a:p', 'a:fld', 'a:t')!)).toBe(shown)
})
