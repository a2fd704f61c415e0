/*
 * Checks how framed runs are joined by converting small paragraphs whole and reading the `joined`
 * side of each text frame in the result.
 */
import { expect, it } from 'vitest'
import { bodyOf } from '../testing/convert-body.ts'

/**
 * Sides are equal by default, so only `color` can keep two neighbours apart; `look` mustn't.
 */
const run = (content: string, look = '', color = '000000') =>
  `<w:r><w:rPr>${look}<w:bdr w:val="single" w:sz="8" w:color="${color}"/></w:rPr>${content}</w:r>`

function sidesIn(paragraph: string) {
  return bodyOf(`<w:p>${paragraph}</w:p>`)[0]!.content!.map(({ marks }) => {
    const frame = marks?.find(mark => mark._ === 'text_frame')
    // A frame without `joined` shares no side, which is told apart here from having no frame at
    // all.
    return frame ? (frame.joined ?? 'alone') : 'none'
  })
}

it('holds neighbours with the same line in one frame, and lines in frames of their own', () => {
  const texts = [
    run('<w:t>a</w:t>'),
    run('<w:t>b</w:t>', '<w:b/>'),
    run('<w:t>c</w:t>'),
    run('<w:br/>'),
    run('<w:t>d</w:t>'),
    run('<w:t>e</w:t>', '', 'FF0000'),
  ]
  expect(sidesIn(texts.join(''))).toEqual(['behind', 'both', 'before', 'none', 'alone', 'alone'])
})

it('opens the frames of English words in a Hebrew line where these meet', () => {
  const words = run('<w:t>File</w:t>') + run('<w:t>Open</w:t>', '<w:b/>')
  const hebrew = run('<w:t>א</w:t>', '<w:rtl/>') + run('<w:t>ב</w:t>', '<w:rtl/><w:bCs/>')
  const gap = '<w:r><w:rPr><w:rtl/></w:rPr><w:t>ג</w:t></w:r>'
  // Against the paragraph's direction the sides swap: File, though first, is joined 'before'; the
  // Hebrew pair keeps 'behind', 'before'.
  expect(sidesIn(`<w:pPr><w:bidi/></w:pPr>${words}${gap}${hebrew}`)).toEqual([
    'before',
    'behind',
    'none',
    'behind',
    'before',
  ])
})
