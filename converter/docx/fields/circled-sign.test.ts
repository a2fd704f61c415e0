/*
 * Runs `EQ` fields without a stored result through the whole body conversion, expecting one
 * circled sign, or no text where Unicode has none or the frame is a square.
 */
import { expect, it } from 'vitest'
import { bodyOf } from '../testing/convert-body.ts'

it.each([
  ['○,1', '①'],
  ['○,21', '㉑'],
  ['○,印', '㊞'],
  // There is no such sign: an equation draws both.
  ['○,王', undefined],
  ['□,1', undefined],
])('writes a sign in a circle as one: %s', (inside, sign) => {
  const code = `<w:instrText>eq \\o\\ac(${inside})</w:instrText>`
  const mark = (type: string) => `<w:r><w:fldChar w:fldCharType="${type}"/></w:r>`
  const field = `<w:p>${mark('begin')}<w:r>${code}</w:r>${mark('end')}</w:p>`
  expect(bodyOf(field)[0]!.content![0]!.text).toBe(sign)
})
