/*
 * Runs small documents through the whole conversion and checks where the drawings for page borders
 * end up in the headers and footers.
 */
import { expect, it } from 'vitest'
import { configOf } from '../../node-attrs.ts'
import { convertBody, p, rootPart } from '../testing/convert-body.ts'

it('draws lines around a page by its own margins, whatever those of others are', () => {
  const section = (margin: number, borders = '') =>
    `<w:sectPr><w:pgSz w:w="12000" w:h="15000"/><w:pgMar w:left="${margin}" w:right="${margin}" w:top="1500" w:bottom="1500"/>${borders}</w:sectPr>`
  const lines = ['top', 'left', 'bottom', 'right']
    .map(side => `<w:${side} w:val="single" w:sz="8" w:space="0"/>`)
    .join('')
  // Section properties inside a paragraph end a section there, so only this first section has
  // borders.
  const cover = `<w:p><w:pPr>${section(3000, `<w:pgBorders>${lines}</w:pgBorders>`)}</w:pPr></w:p>`
  const payload = convertBody(cover + p('text').repeat(3) + section(1500))
  const { content } = rootPart(payload, 'page_decorate')
  const [drawn] = content!.flatMap(({ content: blocks }) => blocks?.[0]?.content ?? [])
  // They count from the left margin of the other pages, which is half as wide.
  const { left, width } = configOf(drawn!) as { left: number; width: number }
  // Margins of 3000 and 1500 twips are 200 and 100 px, which leaves about 100. The box is the 400
  // px of text and half a line of 1.33 px on both sides.
  expect([left, width].map(Math.round)).toEqual([100, 401])
})

it('draws the thick line of a frame outside, and the thin one inside', () => {
  const line = (side: string, kind: string) =>
    `<w:${side} w:val="${kind}SmallGap" w:sz="24" w:space="24"/>`
  // Only the kind at the top, the first side with a line, decides the order of the lines for all
  // four.
  const lines =
    line('top', 'thinThick') +
    line('left', 'thinThick') +
    line('bottom', 'thickThin') +
    line('right', 'thickThin')
  const payload = convertBody(
    `${p('a')}<w:sectPr><w:pgBorders w:offsetFrom="page">${lines}</w:pgBorders></w:sectPr>`,
  )
  const { content } = rootPart(payload, 'page_decorate')
  const [decoration] = content!.filter(({ content: blocks }) => blocks?.[0]?.content)
  const drawings = decoration!.content![0]!.content!.filter(({ type }) => type === 'connector')
  const cornerOf = (drawing: (typeof drawings)[number]) => {
    const config = configOf(drawing)!
    const [path] = config.custGeomDefinition!.pathList!
    // The first path starts at the upper left corner, where x and y both equal the line's shift.
    // Lines of 4 and 1 px with a gap of 1 px begin at -3, so their middles are at -3 + 2 = -1 and
    // -3 + 5 + 0.5 = 2.5.
    return [config['stroke-width'], path!.paths![0]]
  }
  // 3 pt and 0.75 pt, as far from each other, around the middle of all three
  expect(drawings.map(cornerOf)).toEqual([
    [4, { action: 'moveTo', point: { x: -1, y: -1 } }],
    [1, { action: 'moveTo', point: { x: 2.5, y: 2.5 } }],
  ])
})
