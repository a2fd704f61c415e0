/*
 * Converts a one-paragraph body per case and checks that each way to write a bullet ends as the
 * same character •, with a `text_outline` mark only for the font Symbol.
 */
import { expect, it } from 'vitest'
import { bodyOf } from '../testing/convert-body.ts'

const symbol = '<w:rFonts w:ascii="Symbol" w:hAnsi="Symbol"/>'

it.each([
  [
    'in the font Symbol',
    `<w:r><w:rPr>${symbol}<w:sz w:val="20"/></w:rPr><w:t>\uf0b7</w:t></w:r>`,
    0.89,
  ],
  [
    'from its table',
    '<w:r><w:rPr><w:sz w:val="20"/></w:rPr><w:sym w:font="Symbol" w:char="F0B7"/></w:r>',
    0.89,
  ],
  ['in a usual font', '<w:r><w:t>•</w:t></w:r>', undefined],
])('has a bullet that is typed %s as large as there', (_, run, width) => {
  const [bullet] = bodyOf(`<w:p>${run}</w:p>`)[0]!.content!
  expect(bullet!.text).toBe('•')
  // Without such a mark, `width` is undefined, as the usual font expects.
  expect(bullet!.marks?.find(({ _ }) => _ === 'text_outline')?.width).toBe(width)
})
