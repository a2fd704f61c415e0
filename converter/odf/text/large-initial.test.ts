/*
 * Takes drop caps from paragraphs of a single run and reads the elements that come out: the
 * letters taken, the lines beside them, their size and how far they are lowered. The helper builds
 * a style "P" with the drop cap that a test asks for, and the tests compare sizes and places
 * mostly by limits, as exact values depend on the fonts.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { descendant, ownText } from '../../xml/xml-element.ts'
import { OdfStyles } from '../odf-styles.ts'
import { takeInitial } from './large-initial.ts'

/**
 * 40 characters, 20 times: enough text for every number of lines that is asked for here, except
 * where a test cuts it short.
 */
const long = 'Once upon a time there was a paragraph. '.repeat(20)

/**
 * `letters` are the paragraph's own properties, such as fonts and direction; the drop cap itself
 * is found through the style.
 */
function takeFrom(text: string, look: string, letters = new Map<string, string>()) {
  const styles = new OdfStyles([
    parseXml(`<r><office:automatic-styles><style:style style:name="P" style:family="paragraph">
      <style:paragraph-properties><style:drop-cap ${look}/></style:paragraph-properties></style:style></office:automatic-styles></r>`),
  ])
  const run = makeElement('w:r', {}, [makeElement('w:t', {}, [text])])
  return takeInitial([run], letters, 'P', styles)
}

it.each([
  ['a letter', 'style:lines="3"', long, 'O 3'],
  ['a word', 'style:lines="2" style:length="word"', long, 'Once 2'],
  [
    'whole signs of an endless word',
    'style:lines="2" style:length="word"',
    `${'a'.repeat(29)}🙂🙂 ${long}`,
    `${'a'.repeat(29)}🙂 2`,
  ],
  ['a letter with its accent', 'style:lines="3"', `E\u0301${long}`, 'E\u0301 3'],
  ['no more lines than there are', 'style:lines="5"', long.slice(0, 150), 'O 2'],
  ['nothing of a single line', 'style:lines="3"', 'Once', undefined],
])('takes %s from the beginning of a text', (_what, look, text, taken) => {
  // The endless word is cut after 30 signs, 29 letters and one emoji. An emoji is two units of a
  // string, so a cut after 30 units would split it. The 150 letters fill only two lines, so five
  // become two.
  const found = takeFrom(text, look)
  const initial = found && ownText(descendant(found.initial, 'w:r', 'w:t')!)
  const place = found && descendant(found.initial, 'w:pPr', 'w:framePr')
  expect(found && `${initial} ${place!.attributes['w:lines']}`).toBe(taken)
  // Initial and remaining run together give the text again: nothing is lost or doubled.
  if (found) expect(initial + ownText(descendant(found.runs[0], 'w:t')!)).toBe(text)
})

it('has letters that reach below their line end within their room', () => {
  const found = takeFrom(`Page ${long}`, 'style:lines="2" style:length="word"')!.initial
  const size = Number(descendant(found, 'w:r', 'w:rPr', 'w:sz')!.attributes['w:val']) / 2
  const room = Number(descendant(found, 'w:pPr', 'w:spacing')!.attributes['w:line']) / 20
  // Positions are half points upwards, so dividing by -2 gives points downwards. Line heights are
  // 1/20 pt.
  const lowered = Number(descendant(found, 'w:r', 'w:rPr', 'w:position')!.attributes['w:val']) / -2
  // The baseline is a fifth above the end of the line. Of serif letters, 0.22 of their size lies below it.
  expect(0.8 * room + lowered + 0.22 * size).toBeLessThanOrEqual(room)
})

it('has dashes no larger than letters, and East Asian letters as high as their own lines', () => {
  const fonts = new Map([
    ['fo:font-family', 'Liberation Serif'],
    ['fo:font-family-asian', 'Noto Serif CJK SC'],
  ])
  const sizeOf = (letter: string) => {
    const { initial } = takeFrom(letter + long, 'style:lines="3"', fonts)!
    return Number(descendant(initial, 'w:r', 'w:rPr', 'w:sz')!.attributes['w:val']) / 2
  }
  // The ink of a dash is very flat. If it were stretched to the height of three lines, its size
  // would be enormous, so it is treated like a capital letter.
  expect(sizeOf('–')).toBeLessThan(1.1 * sizeOf('H'))
  // Three lines of 12 pt in this font are 52 pt high.
  expect(sizeOf('永')).toBeGreaterThan(40)
})

it('has an initial at the right of text that runs from right to left', () => {
  const hebrew = new Map([['style:writing-mode', 'rl-tb']])
  const { initial } = takeFrom('שלום '.repeat(100), 'style:lines="3"', hebrew)!
  // The side follows from the writing mode in the properties, not from the Hebrew letters.
  expect(descendant(initial, 'w:pPr', 'w:framePr')!.attributes['w:xAlign']).toBe('right')
})
