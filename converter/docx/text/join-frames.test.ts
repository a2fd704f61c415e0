import { expect, it } from 'vitest'
import { bodyOf } from '../testing/convert-body.ts'

it('holds neighbours with the same line in one frame, and lines in frames of their own', () => {
  const run = (content: string, look = '', color = '000000') =>
    `<w:r><w:rPr>${look}<w:bdr w:val="single" w:sz="8" w:color="${color}"/></w:rPr>${content}</w:r>`
  const texts = [
    run('<w:t>a</w:t>'),
    run('<w:t>b</w:t>', '<w:b/>'),
    run('<w:t>c</w:t>'),
    run('<w:br/>'),
    run('<w:t>d</w:t>'),
    run('<w:t>e</w:t>', '', 'FF0000'),
  ]
  const [paragraph] = bodyOf(`<w:p>${texts.join('')}</w:p>`)
  const sides = paragraph!.content!.map(({ marks }) => {
    const frame = marks?.find(mark => mark._ === 'text_frame')
    return frame ? (frame.joined ?? 'alone') : 'none'
  })
  expect(sides).toEqual(['behind', 'both', 'before', 'none', 'alone', 'alone'])
})
