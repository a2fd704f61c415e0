import { expect, it } from 'vitest'
import { equationText } from '../../equations/equation-text.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { makeEquation } from './equation.ts'

const name = (text: string) => `<math:mi>${text}</math:mi>`

it.each([
  ['words', ['if', 'x', ':', 'ab'].map(name).join(''), 'if x: ab'],
  ['letters', `${name('a')}${name('b')}<math:mn>2</math:mn>`, 'ab2'],
])('keeps %s apart as their author did', (_kind, inside, text) => {
  const equation = makeEquation(parseXml(`<math:math>${inside}</math:math>`))
  const pieces = equationText(equation).map(piece => piece.text)
  expect(pieces.join('').replaceAll('\u2005', ' ')).toBe(text)
})
