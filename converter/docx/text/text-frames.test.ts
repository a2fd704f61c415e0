import { expect, it } from 'vitest'
import { bodyOf, p, textOf } from '../testing/convert-body.ts'

const frame = (attributes: string) => `<w:framePr ${attributes}/>`

it('puts framed paragraphs into one box at their place of the page', () => {
  const place = frame('w:w="3000" w:hAnchor="page" w:vAnchor="page" w:x="1500" w:y="300"')
  const blocks = bodyOf(p('a') + p('b', place) + p('c', place) + p('d'))
  const [box, text] = blocks[1]!.content!
  expect([textOf([box!]), text?.text, blocks.length]).toEqual(['b|c|', 'd', 2])
  // From the text's left edge, which is 96 px from that of the page, and 0.19 px more: paper comes in whole mm.
  expect(box?.attrs?.config).toMatchObject({
    alignment: 'over-page',
    left: 3.81,
    top: 20,
    width: 200,
  })
})

it('holds a frame that no paragraph follows', () => {
  expect(textOf(bodyOf(p('a', frame('w:wrap="around"'))))).toContain('a|')
})
