import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { bodyOf, lineHeightOf, p, textOf } from '../testing/convert-body.ts'
import { turnSections } from './turned-sections.ts'

const section = (direction = '') =>
  `<w:sectPr><w:pgSz w:w="12240" w:h="15840"/>${direction}</w:sectPr>`
const down = section('<w:textDirection w:val="tbRl"/>')

it('stands in a turned box where its text runs down the page', () => {
  const blocks = bodyOf(p('a') + p('b', down) + p('c') + section())
  const shapes = blocks
    .flatMap(({ content = [] }) => content)
    .filter(({ type }) => type === 'shape')
  expect(textOf(blocks).replaceAll('|', '')).toBe('ab§c')
  expect(shapes.at(-1)?.attrs?.config).toMatchObject({ deg: 90 })
})

it('runs down the page in columns where it is East Asian', () => {
  const [picture] = bodyOf(p('星期三') + down)[0]!.content!
  expect(picture?.attrs?.config).toMatchObject({
    file_id: expect.stringMatching(/vertical-rl.*星期三/),
  })
})

it('keeps to the lines of its page', () => {
  const grid = '<w:textDirection w:val="tbRl"/><w:docGrid w:type="lines" w:linePitch="600"/>'
  const shape = bodyOf(p('a') + section(grid))[0]!.content!.at(-1)
  const [paragraph] = shape!.content![0]!.content!
  expect(lineHeightOf(paragraph)).toBe(600 / 15)
})

it('goes on on the next page', () => {
  const paragraphs = Array.from('abc', letter => p(letter.repeat(4000)))
  const blocks = bodyOf(paragraphs.join('') + down)
  const boxes = blocks.flatMap(({ content = [] }) => content)
  const letters = boxes.map(box => [...new Set(textOf([box]).replace('|', ''))].join(''))
  expect(letters.filter(Boolean)).toEqual(['a', 'b', 'c'])
})

it('stays upright where a paragraph needs more than a page', () => {
  const blocks = bodyOf(p('a'.repeat(50_000)) + down)
  expect(blocks[0]?.content?.[0]?.type).toBe('text')
})

it('stays as it is where it is upright, however long', () => {
  const blocks = [...new Array(300_000).fill(makeElement('w:p')), makeElement('w:sectPr')]
  const { children } = turnSections(makeElement('w:body', {}, blocks), undefined, {} as DocxSource)
  expect(children).toHaveLength(blocks.length)
})
