import { expect, it } from 'vitest'
import { bodyOf, p, textOf } from '../testing/convert-body.ts'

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

it('stays upright where it needs more than a page', () => {
  const blocks = bodyOf(p('a'.repeat(50_000)) + down)
  expect(blocks[0]?.content?.[0]?.type).toBe('text')
})
