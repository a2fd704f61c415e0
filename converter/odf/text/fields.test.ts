import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import { fieldCode } from './fields.ts'

it.each([
  [{ 'text:select-page': 'current' }, 'PAGE'],
  [{ 'text:select-page': 'current', 'text:page-adjust': '-1' }, '= {PAGE} - 1'],
  [{ 'text:select-page': 'next', 'style:num-format': 'i' }, '= {PAGE} + 1 \\* roman'],
  [{ 'text:select-page': 'previous', 'text:page-adjust': '1' }, 'PAGE'],
])('counts pages from where %o says', (attributes, code) => {
  expect(fieldCode(makeElement('text:page-number', attributes))).toBe(code)
})
