import { expect, it } from 'vitest'
import { bodyOf, p, textOf } from './testing/convert-body.ts'

const pageBreak = '<w:p><w:r><w:br w:type="page"/></w:r></w:p>'

it('leaves a page free between two breaks, but not where a page begins anyway', () => {
  expect(textOf(bodyOf(p('a') + pageBreak + pageBreak + p('b')))).toBe('a|§|§b|')
  expect(textOf(bodyOf(p('a') + pageBreak + p('b', '<w:pageBreakBefore/>')))).toBe('a|§b|')
})

it('ends older paragraphs below the page break at their end, unless a section ends there too', () => {
  const settings = '<w:compat><w:splitPgBreakAndParaMark/></w:compat>'
  const shown = (body: string) => textOf(bodyOf(body, { settings }))
  expect(shown(p('a') + pageBreak + p('b'))).toBe('a|§|b|')
  const section = pageBreak.replace('<w:p>', '<w:p><w:pPr><w:sectPr/></w:pPr>')
  expect(shown(p('a') + section + p('b'))).toBe('a|§b|')
})

it('colours no space above a shaded paragraph at the top of a page', () => {
  const shaded = '<w:spacing w:before="600"/><w:shd w:val="clear" w:fill="CCCCCC"/>'
  const [space, heading] = bodyOf(p('a') + pageBreak + p('b', shaded)).slice(2)
  // An empty paragraph is 5 px high by itself.
  expect(space?.attrs).toMatchObject({ paddingTop: 35 })
  expect(space?.attrs).not.toHaveProperty('backgroundColor')
  expect(heading?.attrs).toMatchObject({ backgroundColor: '#cccccc' })
  expect(heading?.attrs?.paddingTop ?? 0).toBe(0)
})
