/*
 * Turns small formulas into `m:oMath` with `makeEquation` and compares the pieces of text that
 * `equationText` finds in them, which shows gaps, order and scripts without spelling out the
 * elements.
 */
import { expect, it } from 'vitest'
import { equationText } from '../../equations/equation-text.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { makeEquation } from './equation.ts'

const name = (text: string) => `<math:mi>${text}</math:mi>`

it.each([
  ['words', ['if', 'x', ':', 'ab'].map(name).join(''), 'if x: ab'],
  ['words in rows', `${name('True')}<math:mrow>${name('Positives')}</math:mrow>`, 'True Positives'],
  ['functions', `<math:mo>sin</math:mo>${name('x')}`, 'sin x'],
  ['long numbers and words', `<math:mn>12</math:mn>${name('kg')}`, '12 kg'],
  [
    'the parts of a pair',
    `<math:mfenced>${name('x')}${name('y')}</math:mfenced>`,
    '(x,\u2009\u2060y)',
  ],
  ['letters', `${name('a')}${name('b')}<math:mn>2</math:mn>`, 'ab2'],
])('keeps %s apart as their author did', (_kind, inside, text) => {
  const equation = makeEquation(parseXml(`<math:math>${inside}</math:math>`))
  const pieces = equationText(equation).map(piece => piece.text)
  // Gaps of U+2005 become plain spaces for comparison. The thin space and word joiner of the pair
  // must match as they are.
  expect(pieces.join('').replaceAll('\u2005', ' ')).toBe(text)
})

it('writes the indices of an isotope before its name', () => {
  // Indices come in pairs, the lower one first, so `none` keeps the empty place below and "z" goes
  // above. The pair behind `mprescripts` is wrapped around the rest last, and thus comes out
  // first.
  const isotope = `<math:mmultiscripts>${name('U')}<math:none/>${name('z')}<math:mprescripts/>${name('92')}${name('235')}</math:mmultiscripts>`
  const equation = makeEquation(parseXml(`<math:math>${isotope}</math:math>`))
  const pieces = equationText(equation).map(({ script = 'base', text }) => `${script} ${text}`)
  expect(pieces).toEqual(['sub 92', 'super 235', 'base U', 'super z'])
})

it('draws letters with the marks above them, and formulas that are small in their line', () => {
  // U+203E is no combining mark and has to be found in `joiningAccents`, while U+0308 in the next
  // line may pass as it is.
  const mean = `<math:mover>${name('x')}<math:mo>\u203e</math:mo></math:mover>`
  const speed = `<math:mover>${name('x')}<math:mo>\u0308</math:mo></math:mover>`
  const equation = makeEquation(parseXml(`<math:math display="inline">${mean}${speed}</math:math>`))
  expect(equation.attributes).toEqual({})
  const text = equationText(equation).map(piece => piece.text)
  expect(text.join('')).toBe('x\u0305x\u0308')
})

it('writes a formula once that the file also has for other programs', () => {
  // `semantics` has no writer of its own, so its children are written in turn, and the annotation
  // yields nothing.
  const forms = `${name('a')}<math:annotation-xml>${name('a')}</math:annotation-xml>`
  const equation = makeEquation(
    parseXml(`<math:math><math:semantics>${forms}</math:semantics></math:math>`),
  )
  expect(equationText(equation).map(piece => piece.text)).toEqual(['a'])
})

it('reads a letter with endless indices', () => {
  // Ten pairs are kept at most. All 20,000 indices would nest 10,000 elements around the letter.
  const indices = name('i').repeat(20_000)
  const letter = `<math:mmultiscripts>${name('x')}${indices}</math:mmultiscripts>`
  const equation = makeEquation(parseXml(`<math:math>${letter}</math:math>`))
  expect(equationText(equation)[0]!.text).toBe('x')
})
