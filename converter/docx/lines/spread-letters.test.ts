/*
 * Converts small paragraphs and tables and checks how their lines are spread: the `letter_spacing`
 * of letters, first-line indents and the attributes for stretched lines. The spacing cases compare
 * two conversions with each other, so no exact letter width is written down here.
 */
import { expect, it } from 'vitest'
import { bodyOf, marksOf, p } from '../testing/convert-body.ts'

const distributed = '<w:jc w:val="distribute"/>'

it('spreads a short line up to its last letter', () => {
  const row = (text: string) =>
    `<w:tbl><w:tblGrid><w:gridCol w:w="2000"/></w:tblGrid><w:tr><w:tc>${p(text, distributed)}</w:tc></w:tr></w:tbl>`
  const roomsOf = (count: number) => {
    const marks = marksOf(bodyOf(row('名'.repeat(count))))
    return marks.map(names => Number(/letter_spacing (\S+)/.exec(names)?.[1] ?? 0))
  }
  const [two, last] = roomsOf(2)
  expect([two! > 0, last]).toEqual([true, 0])
  // Each letter more takes its width from the room between them all.
  const [three, four] = [roomsOf(3)[0]! * 2, roomsOf(4)[0]! * 3]
  // With room R and letters of width w, two letters leave R - 2w, three R - 3w and four R - 4w.
  // Both differences are thus one w.
  expect(three - four).toBeCloseTo(two! - three, 0)
})

it('counts what they stand apart already, as on a grid for letters', () => {
  const spacingOf = (run: string) =>
    Number(/letter_spacing (\S+)/.exec(marksOf(bodyOf(p('名称', distributed, run)))[0]!)?.[1])
  // 200 twentieths of a point are 10 pt.
  expect(spacingOf('') - spacingOf('<w:spacing w:val="200"/>')).toBeCloseTo(10, 0)
})

it('spreads them between the lines of their cell', () => {
  const widthOf = (size: number) => {
    const lines = `<w:tblPr><w:tblBorders><w:left w:val="single" w:sz="${size}"/><w:right w:val="single" w:sz="${size}"/></w:tblBorders></w:tblPr>`
    const table = `<w:tbl>${lines}<w:tblGrid><w:gridCol w:w="2000"/></w:tblGrid><w:tr><w:tc>${p('名称', distributed)}</w:tc></w:tr></w:tbl>`
    return Number(/letter_spacing (\S+)/.exec(marksOf(bodyOf(table))[0]!)?.[1])
  }
  // Border sizes are eighths of a point, so 8 is 1 pt and 32 is 4 pt. The single gap loses 3 pt,
  // as much as one border grows, though there is one at each side.
  expect(widthOf(8) - widthOf(32)).toBeCloseTo(3, 0)
})

it('indents by letters where no length is said', () => {
  const indentOf = (indent: string, run = '') =>
    bodyOf(p('中文', `<w:ind ${indent}/>`, run))[0]!.attrs!.indentFirst
  const size = '<w:sz w:val="24"/>'
  // Size 24 in half points is 12 pt or 16 px, and 200 hundredths of a letter are two letters, so
  // 32 px. A length of 420 twips, 21 pt, wins with 28 px.
  expect(indentOf('w:firstLineChars="200"', size)).toBe(32)
  expect(indentOf('w:firstLineChars="200" w:firstLine="0"', size)).toBe(32)
  expect(indentOf('w:firstLineChars="200" w:firstLine="420"', size)).toBe(28)
  // The longest length there is stands for none.
  expect(indentOf('w:firstLineChars="200" w:firstLine="31680"', size)).toBe(32)
})

it.each([
  ['a line that is broken off', 'both', 'be', '', [true, undefined]],
  ['none where the file says so', 'both', 'be', '<w:doNotExpandShiftReturn/>', []],
  ['all lines of joined letters that are spread', 'distribute', 'شعر', '', [true, true]],
  ['all lines of East Asian letters, too', 'distribute', '名称', '', [true, true]],
])('stretches %s', (_fact, align, text, compat, expected) => {
  const body = `<w:p><w:pPr><w:jc w:val="${align}"/></w:pPr><w:r><w:t>${text}</w:t><w:br/><w:t>${text}</w:t></w:r></w:p>`
  const [paragraph] = bodyOf(body, { settings: `<w:compat>${compat}</w:compat>` })
  const { stretchesBreaks, stretchesEnd } = paragraph!.attrs!
  // An empty list of expected values reads as undefined twice, so neither attribute may be set.
  expect([stretchesBreaks, stretchesEnd]).toEqual([expected[0], expected[1]])
})
