/*
 * Converts small bodies and compares their plain text, in which "|" ends a block, with the numbers
 * counted for fields that store no result.
 */
import { expect, it } from 'vitest'
import { bodyOf, p, textOf } from '../testing/convert-body.ts'

const field = (code: string) =>
  `<w:r><w:fldChar w:fldCharType="begin"/><w:instrText>${code}</w:instrText><w:fldChar w:fldCharType="end"/></w:r>`
const clause = (code: string, properties = '') =>
  `<w:p><w:pPr>${properties}</w:pPr>${field(code)}</w:p>`
const heading = (level: number) => `<w:outlineLvl w:val="${level}"/>`

// In the last row, `\l 4` gives depth 3, written "(1)". The third field is back at depth 0, where
// the count goes on to "2)".
it.each([
  ['paragraphs', clause('AUTONUM') + clause('AUTONUM \\* ROMAN'), '1.|II.|'],
  [
    'headings by their levels',
    [0, 1, 1, 0].map(level => clause('AUTONUMLGL \\e', heading(level))).join(''),
    '1|1.1|1.2|2|',
  ],
  [
    'the parts of a sentence',
    `<w:p>${field('LISTNUM')}${field('LISTNUM \\l 4')}${field('LISTNUM')}</w:p>`,
    '1)(1)2)|',
  ],
])('counts %s by fields without a result', (_, body, text) => {
  expect(textOf(bodyOf(body))).toBe(text)
})

it('counts the parts of numbered paragraphs one level below, and anew in each', () => {
  const numbering =
    '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>'
  const item = clause('LISTNUM', '<w:numPr><w:ilvl w:val="0"/><w:numId w:val="1"/></w:numPr>')
  // Item level 0 puts the field at depth 1, hence "a)". The second item cuts the row back to one
  // level, so no "b)" follows.
  expect(textOf(bodyOf(item + item + p('end'), { numbering }))).toBe('→a)|→a)|end|')
})
