/*
 * Builds a style list with a single alignment, has it written as a modern styles part and reads
 * the alignment back with the xlsx reader, so that writing and reading are checked against each
 * other.
 */
import { expect, it } from 'vitest'
import { readAlignment } from '../xlsx/styles/alignment.ts'
import { makeElement } from '../xml/make-element.ts'
import { descendant } from '../xml/xml-element.ts'
import { CellLooks } from './cell-looks.ts'

it.each([
  ['up', { 'ss:Rotate': '90' }, { t: 90 }],
  ['down', { 'ss:Rotate': '-45' }, { t: -45 }],
  ['letter below letter', { 'ss:VerticalText': '1' }, { t: 'stacked' }],
  [
    'over several cells',
    { 'ss:Horizontal': 'CenterAcrossSelection' },
    { h: 'center', across: true },
  ],
  [
    'smaller, from the right',
    { 'ss:ShrinkToFit': '1', 'ss:ReadingOrder': 'RightToLeft' },
    { s: true, r: 2 },
  ],
])('writes texts as the file says: %s', (_, attributes, look) => {
  const alignment = makeElement('ss:Alignment', attributes)
  const style = makeElement('ss:Style', { 'ss:ID': 'Default' }, [alignment])
  const part = new CellLooks(makeElement('ss:Styles', {}, [style])).makePart()
  const written = descendant(part, 's:cellXfs', 's:xf', 's:alignment')
  // The -45 of the second case is written as 135 (90 + 45) and has to come back as -45.
  expect(readAlignment(written)).toEqual({ v: 'bottom', ...look })
})
