/*
 * Checks which automatic style `numberStyle` picks for the number of a list item. Each case parses
 * a small paragraph against one shared set of styles and compares the name that comes back. The
 * table runs with `numbersFollowEnds` on, the last test with it off.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { OdfStyles } from '../odf-styles.ts'
import { numberStyle } from './number-look.ts'

/**
 * `Strong` stands in `office:styles`, so it counts as named by an author and gives no number its
 * look. `Hidden` is automatic like T1, and only its `text:display` rules it out.
 */
const styles = new OdfStyles([
  parseXml(`<r><office:automatic-styles><style:style style:name="T1" style:family="text"/>
    <style:style style:name="T2" style:family="text"/>
    <style:style style:name="Hidden" style:family="text"><style:text-properties text:display="none"/></style:style></office:automatic-styles>
    <office:styles><style:style style:name="Strong" style:family="text"/></office:styles></r>`),
])
const span = (text: string, style = 'T1') =>
  `<text:span text:style-name="${style}">${text}</text:span>`

// With T2 around the letters and an empty T1 span behind them, the end wins. If that end is
// `Strong`, it is passed over, and the span around the letters gives T1.
it.each([
  ['all letters', span('one<text:tab/>two'), 'T1'],
  ['all letters beside a mark', `<text:bookmark/> ${span('one')}<text:bookmark-end/>`, 'T1'],
  ['the first words', `${span('one')} two`, undefined],
  ['two parts, each for itself', span('one') + span('two'), undefined],
  ['a part of the span again', span(`one ${span('two')}`), undefined],
  ['the end of the paragraph', `one${span('')}<text:bookmark/>`, 'T1'],
  ['the end otherwise than all letters', span('one', 'T2') + span(''), 'T1'],
  ['the end by a style with a name', span('one') + span('', 'Strong'), 'T1'],
  ['the end, which is hidden', `one${span('', 'Hidden')}`, undefined],
  ['nothing that is seen', `${span('')}one`, undefined],
  ['all letters by a style with a name', span('one', 'Strong'), undefined],
])('has a number look like what the author changed: %s', (_what, text, style) => {
  const paragraph = parseXml(`<text:p>${text}</text:p>`)
  expect(numberStyle(paragraph, styles, { numbersFollowEnds: true })).toBe(style)
})

it('has a number look like the letters, not like the end, in texts of open office programs', () => {
  const paragraph = parseXml(`<text:p>${span('one', 'T2')}${span('')}</text:p>`)
  expect(numberStyle(paragraph, styles, { numbersFollowEnds: false })).toBe('T2')
})
