/*
 * Converts whole documents to see which paragraphs come to stand beside a floating box. Each block
 * of the body becomes one string, so paragraphs that moved into a table with the box share a
 * string with it.
 */
import { expect, it } from 'vitest'
import { bodyOf, p, textOf } from './testing/convert-body.ts'

/** A box of 200 x 100 px at the left of the text, which flows around it. */
const size = 'cx="1905000" cy="952500"'
const box = `<w:r><w:drawing><wp:anchor><wp:extent ${size}/><wp:wrapSquare/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"/></wps:spPr><wps:bodyPr/></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`

const textsOf = (text: string) =>
  bodyOf(`<w:p>${box}<w:r><w:t>${text}</w:t></w:r></w:p>${p('b').repeat(8)}`).map(block =>
    textOf([block]),
  )

it('puts as many paragraphs beside a drawing as are about as high', () => {
  // `a` and six of the eight `b` share the box's table; the last two follow below it.
  expect(textsOf('a')).toEqual(['|', '||a|b|b|b|b|b|b|', 'b|', 'b|'])
})

it('leaves a text below that is much higher than its drawing', () => {
  const long = 'a '.repeat(2000).trim()
  expect(textsOf(long).slice(0, 3)).toEqual(['||', `${long}|`, 'b|'])
})
