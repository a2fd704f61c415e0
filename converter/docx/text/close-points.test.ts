/*
 * Checks where neighbouring East Asian points are cut into pieces of their own and moved closer,
 * depending on the document's setting and the font that draws the quotes.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { bodyOf } from '../testing/convert-body.ts'

const fonts = '<w:rFonts w:ascii="Arial" w:eastAsia="SimSun" w:hint="eastAsia"/>'

/** Each text, with the pt between its letters where these stand closer */
const piecesOf = (written: string, properties: string, control: string) => {
  // `w:sz` counts half points: 20 is 10 pt, so half a letter is the 5 in the expected pieces.
  const body = `<w:p><w:r><w:rPr>${properties}<w:sz w:val="20"/></w:rPr><w:t>${written}</w:t></w:r></w:p>`
  const settings = `<w:characterSpacingControl w:val="${control}"/>`
  return bodyOf(body, { settings })[0]!.content!.map(({ text, marks }: NodeJson) => {
    const spacing = marks?.find(({ _ }) => _ === 'letter_spacing')?.value
    return spacing === undefined ? text : `${text}${spacing}`
  })
}

// A sign moves only if its neighbour allows it: `）` before `：` does, `：` before a quote doesn't,
// and the last `（` stands before a letter.
it.each([
  ['（甲）：“乙。”（（丙', 'compressPunctuation', ['（甲', '）-5', '：“乙', '。”（-5', '（丙']],
  ['甲。乙，（丙', 'compressPunctuationAndJapaneseKana', ['甲。乙', '，-5', '（丙']],
  ['（甲）：“乙。”', 'doNotCompress', ['（甲）：“乙。”']],
])('has points of %s share their room by "%s"', (text, control, pieces) => {
  expect(piecesOf(text, fonts, control)).toEqual(pieces)
})

it('leaves quotes apart that a Latin font draws', () => {
  const properties = fonts.replace(' w:hint="eastAsia"', '')
  expect(piecesOf('乙。”（丙', properties, 'compressPunctuation')).toEqual(['乙。”（丙'])
})
