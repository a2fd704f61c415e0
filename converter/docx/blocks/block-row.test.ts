import { expect, it } from 'vitest'
import { bodyOf, convertBody, p, rootPart, textOf } from '../testing/convert-body.ts'

const pageBreak = '<w:p><w:r><w:br w:type="page"/></w:r></w:p>'

it('leaves a page free between two breaks, but not where a page begins anyway', () => {
  expect(textOf(bodyOf(p('a') + pageBreak + pageBreak + p('b')))).toBe('a|§|§b|')
  expect(textOf(bodyOf(p('a') + pageBreak + p('b', '<w:pageBreakBefore/>')))).toBe('a|§b|')
})

it('drops the space above paragraphs that ask for a page of their own, but not in older texts', () => {
  const heading = p('b', '<w:pageBreakBefore/><w:spacing w:before="600"/>')
  const spaceAbove = (mode: number) => {
    const settings = `<w:compat><w:compatSetting w:name="compatibilityMode" w:val="${mode}"/></w:compat>`
    return bodyOf(p('a') + heading, { settings }).at(-1)?.attrs?.paddingTop ?? 0
  }
  expect([spaceAbove(14), spaceAbove(15)]).toEqual([40, 0])
})

it('ends older paragraphs below the page break at their end, unless a section ends there too', () => {
  const settings = '<w:compat><w:splitPgBreakAndParaMark/></w:compat>'
  const shown = (body: string) => textOf(bodyOf(body, { settings }))
  expect(shown(p('a') + pageBreak + p('b'))).toBe('a|§|b|')
  const section = pageBreak.replace('<w:p>', '<w:p><w:pPr><w:sectPr/></w:pPr>')
  expect(shown(p('a') + section + p('b'))).toBe('a|§b|')
})

it('colours no space above a shaded paragraph at the top of a page or text', () => {
  const shaded = p('b', '<w:spacing w:before="600"/><w:shd w:val="clear" w:fill="CCCCCC"/>')
  for (const blocks of [bodyOf(p('a') + pageBreak + shaded).slice(2), bodyOf(shaded)]) {
    const [space, heading] = blocks
    // An empty paragraph is 1 px high by itself.
    expect(space?.attrs).toMatchObject({ paddingTop: 39 })
    expect(space?.attrs).not.toHaveProperty('backgroundColor')
    expect(heading?.attrs).toMatchObject({ backgroundColor: '#cccccc' })
    expect(heading?.attrs?.paddingTop ?? 0).toBe(0)
  }
})

it('leaves the space below a shaded paragraph white where a table or a page follows', () => {
  const shaded = '<w:spacing w:after="600"/><w:shd w:val="clear" w:fill="CCCCCC"/>'
  const table = `<w:tbl><w:tr><w:tc>${p('c')}</w:tc></w:tr></w:tbl>`
  const [above, space, , below] = bodyOf(p('a', shaded) + table + p('b', shaded) + pageBreak)
  expect([above?.attrs?.paddingBottom ?? 0, below?.attrs?.paddingBottom ?? 0]).toEqual([0, 0])
  expect(space?.attrs).toMatchObject({ paddingTop: 39 })
})

it('colours the space below a shaded paragraph only above another one, not at the end of the page', () => {
  const shaded = '<w:spacing w:after="600"/><w:shd w:val="clear" w:fill="CCCCCC"/>'
  const brokenBelow = p('b', shaded).replace('</w:p>', '<w:r><w:br w:type="page"/></w:r></w:p>')
  const [above, below] = bodyOf(p('a', shaded) + brokenBelow + p('c'))
  expect([above?.attrs?.paddingBottom, below?.attrs?.paddingBottom ?? 0]).toEqual([40, 0])
})

it('leaves the space above a shaded paragraph to no columns', () => {
  const shaded = p('b', '<w:spacing w:before="600"/><w:shd w:val="clear" w:fill="CCCCCC"/>')
  const columns = '<w:sectPr><w:cols w:num="2"/></w:sectPr>'
  const end = '<w:sectPr><w:type w:val="continuous"/></w:sectPr>'
  const blocks = bodyOf(p('a', columns) + shaded + end)
  expect(blocks.map(({ attrs }) => [attrs?.paddingTop ?? 0, attrs?.paddingBottom ?? 0])).toEqual([
    [0, 0],
    [39, 0],
    [0, 0],
  ])
})

it('colours no space below a shaded paragraph at the end of a cell or text', () => {
  const shaded = p('b', '<w:spacing w:after="600"/><w:shd w:val="clear" w:fill="CCCCCC"/>')
  const table = `<w:tbl><w:tr><w:tc>${shaded}</w:tc></w:tr></w:tbl>`
  const [, { content: rows } = {}, last] = bodyOf(table + shaded)
  const [inCell, space] = rows![0]!.content![0]!.content!
  expect([inCell?.attrs?.paddingBottom ?? 0, last?.attrs?.paddingBottom ?? 0]).toEqual([0, 0])
  expect(space?.attrs).toMatchObject({ paddingTop: 39 })
})

it('keeps the space below a ruled header', () => {
  const ruled = '<w:pBdr><w:bottom w:val="single"/></w:pBdr><w:spacing w:after="600"/>'
  const section = '<w:sectPr><w:headerReference r:id="h"/></w:sectPr>'
  const document = convertBody(p('a') + section, { headers: { h: p('header', ruled) } })
  const header = rootPart(document, 'page_decorate').content!.find(
    ({ type, attrs }) => type === 'header' && attrs?.type === 'normal',
  )
  expect(header?.content?.at(-1)?.attrs).toMatchObject({ paddingTop: 39 })
})

it('spends no line on a break that a paragraph begins with', () => {
  const broken = p('b').replace('<w:r>', '<w:r><w:br w:type="page"/></w:r><w:r>')
  expect(textOf(bodyOf(p('a') + broken))).toBe('a|§b|')
  expect(textOf(bodyOf(p('a') + pageBreak + broken))).toBe('a|§|§b|')
  const atBothEnds = broken.replace('</w:p>', '<w:r><w:br w:type="page"/></w:r></w:p>')
  expect(textOf(bodyOf(p('a') + atBothEnds + p('c')))).toBe('a|§b|§c|')
})

it('has no space above and below what stands between two breaks of a paragraph', () => {
  const styles =
    '<w:docDefaults><w:pPrDefault><w:pPr><w:spacing w:before="300" w:after="300"/></w:pPr></w:pPrDefault></w:docDefaults>'
  const broken = p('a').replace(
    '</w:p>',
    `${'<w:r><w:br w:type="page"/><w:t>b</w:t></w:r>'.repeat(2)}</w:p>`,
  )
  const middle = bodyOf(broken, { styles })[2]
  expect(middle?.attrs).toMatchObject({ paddingTop: 0, paddingBottom: 0 })
})

it('keeps the space below a table, also where paragraphs of one style have none between them', () => {
  const table = `<w:tbl><w:tr><w:tc>${p('a')}</w:tc></w:tr></w:tbl>`
  const close = p('b', '<w:spacing w:before="600"/><w:contextualSpacing/>')
  const spaces = bodyOf(table + close + close).map(({ attrs }) => attrs?.paddingTop ?? 0)
  expect(spaces.slice(-2)).toEqual([40, 0])
})
