/*
 * Converts small documents to check how a line's free room is shared among its letters, and which
 * first-line indent wins when it is given in letters, as a length, or both.
 */
import { expect, it } from 'vitest'
import { bodyOf, marksOf, p } from '../testing/convert-body.ts'

it('spreads a short line up to its last letter', () => {
  const row = (text: string) =>
    `<w:tbl><w:tblGrid><w:gridCol w:w="2000"/></w:tblGrid><w:tr><w:tc>${p(text, '<w:jc w:val="distribute"/>')}</w:tc></w:tr></w:tbl>`
  const roomsOf = (count: number) => {
    const marks = marksOf(bodyOf(row('名'.repeat(count))))
    return marks.map(names => Number(/letter_spacing (\S+)/.exec(names)?.[1] ?? 0))
  }
  const [two, last] = roomsOf(2)
  expect([two! > 0, last]).toEqual([true, 0])
  // Each letter more takes its width from the room between them all.
  const [three, four] = [roomsOf(3)[0]! * 2, roomsOf(4)[0]! * 3]
  // The gap times the number of gaps is the whole free room, so each added letter must shrink it
  // by the same width, here to within half a px.
  expect(three - four).toBeCloseTo(two! - three, 0)
})

it('indents by letters where no length is said', () => {
  const indentOf = (indent: string, run = '') =>
    bodyOf(p('中文', `<w:ind ${indent}/>`, run))[0]!.attrs!.indentFirst
  const size = '<w:sz w:val="24"/>'
  // Sizes count half points: 24 is 12 pt or 16 px, and two letters make 32 px.
  expect(indentOf('w:firstLineChars="200"', size)).toBe(32)
  expect(indentOf('w:firstLineChars="200" w:firstLine="0"', size)).toBe(32)
  // A real length wins over letters: 420 twips are 21 pt, or 28 px.
  expect(indentOf('w:firstLineChars="200" w:firstLine="420"', size)).toBe(28)
  // The longest length there is stands for none.
  expect(indentOf('w:firstLineChars="200" w:firstLine="31680"', size)).toBe(32)
})
