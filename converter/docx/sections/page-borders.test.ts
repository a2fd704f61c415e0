import { expect, it } from 'vitest'
import { configOf } from '../../node-attrs.ts'
import { convertBody, p, rootPart } from '../testing/convert-body.ts'

it('draws lines around a page by its own margins, whatever those of others are', () => {
  const section = (margin: number, borders = '') =>
    `<w:sectPr><w:pgSz w:w="12000" w:h="15000"/><w:pgMar w:left="${margin}" w:right="${margin}" w:top="1500" w:bottom="1500"/>${borders}</w:sectPr>`
  const lines = ['top', 'left', 'bottom', 'right']
    .map(side => `<w:${side} w:val="single" w:sz="8" w:space="0"/>`)
    .join('')
  const cover = `<w:p><w:pPr>${section(3000, `<w:pgBorders>${lines}</w:pgBorders>`)}</w:pPr></w:p>`
  const payload = convertBody(cover + p('text').repeat(3) + section(1500))
  const { content } = rootPart(payload, 'page_decorate')
  const [drawn] = content!.flatMap(({ content: blocks }) => blocks?.[0]?.content ?? [])
  // They count from the left margin of the other pages, which is half as wide.
  const { left, width } = configOf(drawn!) as { left: number; width: number }
  expect([left, width].map(Math.round)).toEqual([100, 401])
})
