/*
 * Small documents with one VML box are converted whole, and the height of the box or the size of
 * its letters is read back from the result, so `fitToText` is tested along with all that leads to
 * it. Heights are mostly compared with each other, since they depend on measured fonts.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { convertBody, p, rootPart } from '../testing/convert-body.ts'

/** px that a box of 96 px width is shown high */
function heightOf(stored: number, text: string, style = 'mso-fit-shape-to-text:t'): number {
  // `fitsText` looks for this style; with an empty one the box counts as having a height of its
  // own.
  const box = `<v:textbox style="${style}"><w:txbxContent>${text}</w:txbxContent></v:textbox>`
  const body = `<w:p><w:r><w:pict><v:rect style="width:96px;height:${stored}px">${box}</v:rect></w:pict></w:r></w:p>`
  const [shape] = rootPart(convertBody(body), 'edit_area').content![0]!.content as NodeJson[]
  return (shape!.attrs!.config as { height: number }).height
}

it('makes a box as high as its text where its stored height is plainly wrong', () => {
  // Both are single paragraphs, so insets and spacing cancel out: three lines less one, halved, is
  // the height of a line.
  const [one, three] = [heightOf(1, p('word')), heightOf(1, p('incomprehensible '.repeat(3)))]
  // Each of the long words takes a line.
  expect((three - one) / 2).toBeGreaterThan(10)
  expect(three).toBeLessThan(100)
  expect(heightOf(1, p('m'.repeat(60)))).toBeGreaterThan(three)
  // One line fills less than 0.6 of 400 px, so the box shrinks to it; 5 px too many are within
  // that share and stay.
  expect(heightOf(400, p('word'))).toBe(one)
  expect(heightOf(one + 5, p('word'))).toBe(one + 5)
  expect(heightOf(400, p('word'), '')).toBe(400)
})

it('cuts through no line at the end of a box', () => {
  const line = heightOf(1, p('word'))
  const text = p('one') + p('two')
  const both = heightOf(1, text)
  // Smaller insets and closer lines can't make up for 8 px, so the box grows.
  expect(heightOf(both - 8, text, '')).toBeGreaterThan(both - 8)
  // It may hide lines.
  expect(heightOf(line - 5, text, '')).toBe(line - 5)
  // Empty paragraphs after the last text aren't counted, so they don't make the box higher.
  expect(heightOf(both - 8, text + p(''), '')).toBeLessThanOrEqual(both)
})

it('draws text smaller that would lose its first line at the top of a box', () => {
  const sizeOf = (anchor: string, text: string, below = '') => {
    // `w:sz` counts half points: 36 is the 18 expected below. Such letters are 24 px high, so 30
    // px have room for one line, not for two.
    const run = `<w:p><w:pPr><w:spacing w:after="0"/></w:pPr><w:r><w:rPr><w:sz w:val="36"/></w:rPr><w:t>${text}</w:t></w:r></w:p>`
    const box = `<v:textbox inset="0,0,0,0"><w:txbxContent>${run}${below}</w:txbxContent></v:textbox>`
    const look = `width:340px;height:30px;v-text-anchor:${anchor}`
    const body = `<w:p><w:r><w:pict><v:rect style="${look}">${box}</v:rect></w:pict></w:r></w:p>`
    const [shape] = rootPart(convertBody(body), 'edit_area').content![0]!.content as NodeJson[]
    const [letters] = shape!.content![0]!.content![0]!.content!
    return letters!.marks!.find(({ _ }) => _ === 'font_size')!.value
  }
  expect(sizeOf('bottom', 'The people of the town had not seen it')).toBeLessThan(18)
  expect(sizeOf('bottom', 'The people of the town')).toBe(18)
  expect(sizeOf('middle', 'The people of the town', '<w:p/>')).toBe(18)
  // Text that is many lines too long keeps its size.
  expect(sizeOf('bottom', 'The people of the town had not seen it'.repeat(5))).toBe(18)
})
