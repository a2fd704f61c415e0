/*
 * Converts small bodies and checks what becomes of sections whose margins, paper, columns or
 * alignment differ from those of the main one. Such differences show up as indents of the blocks
 * in `edit_area`, and as `margins`, `paper` and header names in the `sections` of `page_decorate`.
 * Lengths go in as twips, 15 to a px, and come out as px. Paper that counts as a usual one takes
 * its size, which shifts results by a px or so; several tests therefore compare tens or hundreds
 * of px.
 */
import { expect, it } from 'vitest'
import { configOf } from '../../node-attrs.ts'
import { flatHeight } from '../flat-paragraph.ts'
import { bodyOf, convertBody, lineHeightOf, p, rootPart } from '../testing/convert-body.ts'

/**
 * At the end of a body it describes the last section; handed to a paragraph, it ends a section
 * there. `more` goes before the paper and the margins.
 */
const section = (left: number, more = '', { margins = '', width = 12240 } = {}) =>
  `<w:sectPr>${more}<w:pgSz w:w="${width}" w:h="15840"/><w:pgMar w:left="${left}" w:right="1440" ${margins}/></w:sectPr>`

it('has the text of each section as far from the paper’s edge as in the file', () => {
  const table = '<w:tbl><w:tr><w:tc><w:p/></w:tc></w:tr></w:tbl>'
  const main = p('main').repeat(5)
  // The left margins differ by 2160 - 1440 = 720 twips, or 48 px, which rounds to the 5 tens
  // below. The paper is one twip narrower, too little to count as another one. The page break
  // between the sections is the ninth block.
  const blocks = bodyOf(
    p('one') + table + p('two', section(2160, '', { width: 12239 })) + main + section(1440),
  )
  const indents = blocks.map(({ attrs }) => Number(attrs?.indentLeft ?? attrs?.indent ?? 0))
  // The engine draws a table's lines as far to the left as its text is from them.
  expect(indents.map(indent => Math.round(indent / 10))).toEqual([5, 4, 5, 0, 0, 0, 0, 0, 0])
})

it.each([
  ['names none', ''],
  ['names one without a size', '<w:pgSz w:w="0" w:h="-1"/>'],
])('has sections keep their margins where the file %s for its paper', (_what, paper) => {
  // Hides the outer `section`, which would name a paper in both cases. Without a valid size,
  // letter is assumed.
  const section = (left: number) =>
    `<w:sectPr>${paper}<w:pgMar w:left="${left}" w:right="1440"/></w:sectPr>`
  const document = convertBody(p('one', section(2880)) + p('two').repeat(3) + section(1440))
  const indents = rootPart(document, 'edit_area').content!.map(({ attrs }) => attrs?.indentLeft)
  // 2880 - 1440 = 1440 twips are 96 px. The paragraphs of the last section have no indent and are
  // filtered out.
  expect(indents.filter(Boolean)).toEqual([96])
  expect(document.content.data.attrs?.page_setup).toMatchObject({ page_type: 'letter' })
})

it('has the text of a section stand where it did, however its pages are bound elsewhere', () => {
  // Margin and gutter add up to where the text begins: 1213 + 227 = 1440 twips.
  const main = p('main').repeat(5) + section(1213, '', { margins: 'w:gutter="227"' })
  const indentOf = (left: number, margins = '') =>
    bodyOf(p('cover', section(left, '', { margins })) + main)[0]!.attrs?.indentLeft
  // A left margin of 1440 without a gutter begins at the same place, so there is no indent. A
  // gutter of 150 twips more moves the text by 10 px.
  expect([indentOf(1440), indentOf(1440, 'w:gutter="150"')]).toEqual([undefined, 10])
})

it('has the pages of a section keep its own margins, and its headers, too', () => {
  const first = section(2160, '<w:headerReference r:id="h"/>', {
    margins: 'w:top="1440" w:bottom="720"',
  })
  const body = p('one', first) + p('main').repeat(5) + section(1440)
  const { attrs, content } = rootPart(
    convertBody(body, { headers: { h: p('header') } }),
    'page_decorate',
  )
  // The nearest paper that the engine knows is a little lower.
  const sections = attrs?.sections as { margins?: unknown; header: { normal: string } }[]
  // Letter is 279 mm high here, or 1054.49 px, against 1056 in the file. Both margins give up half
  // of the 1.51 px: 96 becomes 95.24, and 48 becomes 47.24.
  expect(sections.map(({ margins }) => margins)).toEqual([{ top: 95.24, bottom: 47.24 }, undefined])
  // The last section names no header and so goes on with the one above. It still needs a copy
  // under another name, as the same paragraph is indented by 48 px in one section and not at all
  // in the other.
  const indents = sections.map(({ header: { normal } }) => {
    const shown = content!.find(each => each.type === 'header' && each.attrs?.type === normal)
    return shown?.content?.[0]?.attrs?.indentLeft
  })
  expect(indents).toEqual([48, undefined])
})

it('has the pages of a section keep their own paper, with text and headers as wide as there', () => {
  // Lying letter paper in a section that asks to go on on the same page. Its text is 15840 - 2 ×
  // 720 = 14400 twips wide, or 960 px, where the main section has 624.
  const lying = `<w:sectPr><w:headerReference r:id="h"/><w:type w:val="continuous"/>
    <w:pgSz w:w="15840" w:h="12240"/><w:pgMar w:left="720" w:right="720" w:top="1080" w:bottom="1440"/></w:sectPr>`
  const main = p('main').repeat(9)
  const table =
    '<w:tbl><w:tblPr><w:tblW w:w="5000" w:type="pct"/></w:tblPr><w:tr><w:tc><w:p/></w:tc></w:tr></w:tbl>'
  const body = p('one', section(1440)) + table + p('wide', lying) + main + section(1440)
  const document = convertBody(body, { headers: { h: p('header') } })
  const { attrs, content } = rootPart(document, 'page_decorate')
  const sections = attrs?.sections as Record<string, { normal: string }>[]
  expect(sections[1]).toMatchObject({
    paper: { width: 1054.49, height: 816.38 },
    margins: { top: 72.19, bottom: 96.19 },
  })
  expect([sections[0]!.paper, sections[2]!.paper]).toEqual([undefined, undefined])
  const header = content!.find(({ attrs }) => attrs?.type === sections[1]!.header!.normal)
  const blocks = rootPart(document, 'edit_area').content!
  // Although the section is continuous, a page break comes before it, as one page can't have two
  // kinds of paper.
  expect(blocks.slice(0, 2).map(({ type }) => type)).toEqual(['paragraph', 'page_break'])
  const wide = blocks.find(({ content }) => content?.[0]?.text === 'wide')
  for (const { attrs } of [wide!, header!.content![0]!]) {
    const indents = [attrs?.indentLeft, attrs?.indentRight]
    // Negative indents widen the text beyond the main margins: by about 48 px on the left, where
    // the margin is 720 twips smaller, and by the other 288 of the 336 px on the right.
    expect(indents.map(indent => Math.round(Number(indent) / 10))).toEqual([-5, -29])
  }
  const [column] = blocks.find(({ type }) => type === 'table')!.attrs!.colgroup as {
    width: number
  }[]
  // The table asks for its full width, 5000 fiftieths of a percent, and so gets the 960 px of its
  // own section, not the 624 of the main one.
  expect(column!.width / 10).toBeCloseTo(96, 0)
})

it('has drawings stand at the edge of their own page, also below a table', () => {
  // 9525 EMU are one px, so the shape is 100 px wide and high.
  const size = 'cx="952500" cy="952500"'
  const shape = `<w:r><w:drawing><wp:anchor><wp:positionH relativeFrom="page"><wp:align>right</wp:align></wp:positionH>
    <wp:positionV relativeFrom="page"><wp:posOffset>0</wp:posOffset></wp:positionV><wp:extent ${size}/><wp:wrapNone/><a:graphic><a:graphicData>
    <wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"/></wps:spPr><wps:bodyPr/></wps:wsp>
    </a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`
  const table = '<w:tbl><w:tr><w:tc><w:p/></w:tc></w:tr></w:tbl>'
  // The shape comes before the paragraph that ends its section, so its paper of 24000 twips is
  // known only from further down. Measured on the main paper, the shape would stand at about 816 -
  // 100 - 96 = 620 px instead of 1404.
  const wide = `${table}<w:p>${shape}</w:p>${p('wide', section(1440, '', { width: 24000 }))}`
  const found = bodyOf(wide + p('main').repeat(9) + section(1440))
    .flatMap(({ content = [] }) => content)
    .find(({ type }) => type === 'shape')
  // 1600 px, less the left margin and its own 100
  expect(Number((found!.attrs!.config as { left: number }).left) / 10).toBeCloseTo(140, 0)
})

it('ends a column without its page in the section that has several', () => {
  const broken = (more = '') =>
    `<w:p><w:pPr>${more}</w:pPr><w:r><w:t>a</w:t><w:br w:type="column"/><w:t>b</w:t></w:r></w:p>`
  const columns = section(1440, '<w:type w:val="continuous"/><w:cols w:num="2"/>')
  // Both sections are continuous, so no page break comes from the sections themselves. In the
  // second one, which has a single column, the end of a column is the end of the page.
  const blocks = bodyOf(broken(columns) + broken() + section(1440, '<w:type w:val="continuous"/>'))
  const breaks = blocks.filter(({ type }) => type === 'page_break')
  expect(breaks.map(({ attrs }) => attrs?.endsColumn)).toEqual([true, undefined])
})

it('has covers stand in the middle or at the end of their page', () => {
  // The section ends with an empty paragraph, which holds nothing but its properties.
  const aligned = (align: string, type = 'nextPage') =>
    `<w:p><w:pPr>${section(1440, `<w:vAlign w:val="${align}"/><w:type w:val="${type}"/>`)}</w:pPr></w:p>`
  const body =
    p('cover') + aligned('center') + p('imprint') + aligned('bottom') + p('text').repeat(90)
  const topsOf = (rest: string) => {
    const { attrs } = rootPart(convertBody(body + rest), 'page_decorate')
    const sections = attrs?.sections as { margins?: { top: number } }[]
    // In hundreds of px; 0 stands for a section that has no margins of its own.
    return sections.map(({ margins }) => Math.round((margins?.top ?? 0) / 100))
  }
  // The cover begins near the middle of its page and the imprint near the lower end. The last
  // section asks to be centred, too, but its 90 paragraphs leave no room on a page to share out.
  expect(topsOf(section(1440, '<w:vAlign w:val="center"/>'))).toEqual([5, 9, 0])
  // What follows on its page takes the imprint's room.
  expect(topsOf(section(1440, '<w:type w:val="continuous"/>'))).toEqual([5, 0, 0])
})

it('has text flow around what a header holds there, but not above it', () => {
  const place = (y: number) =>
    `<w:framePr w:w="2000" w:vAnchor="page" w:hAnchor="page" w:y="${y}"/>`
  // 400 twips are 27 px from the paper's edge, within the upper margin; 6000 are 400 px, in the
  // midst of the text. Both become drawings, but just the lower one is an obstacle.
  const header = p('above', place(400)) + p('in the text', place(6000)) + p('header')
  const body = p('text') + section(1440, '<w:headerReference r:id="h"/>')
  const pages = rootPart(convertBody(body, { headers: { h: header } }), 'page_decorate')
  const blocks = pages.content!.flatMap(({ content = [] }) => content)
  const drawings = blocks.flatMap(({ content = [] }) => content.filter(node => configOf(node)))
  const around = drawings.filter(drawing => configOf(drawing)!.obstacle)
  expect([drawings.length, around.length]).toEqual([2, 1])
  expect(JSON.stringify(around)).toContain('in the text')
})

it('has a table of a letterhead at its place of the page, beside what else its header holds', () => {
  const place = '<w:tblpPr w:vertAnchor="page" w:horzAnchor="page" w:tblpX="8000" w:tblpY="900"/>'
  const grid = '<w:tblGrid><w:gridCol w:w="2000"/></w:tblGrid>'
  const table = `<w:tbl><w:tblPr>${place}</w:tblPr>${grid}<w:tr><w:tc>${p('address')}</w:tc></w:tr></w:tbl>`
  const body = p('text') + section(1440, '<w:headerReference r:id="h"/>')
  const document = convertBody(body, { headers: { h: table + p('name') } })
  const header = rootPart(document, 'page_decorate').content!.find(
    ({ type, attrs }) => type === 'header' && attrs?.type === 'normal',
  )
  // The table leaves the blocks of the header, where it would push the name down, and its text
  // turns up within a shape.
  expect(header!.content!.map(({ type }) => type)).not.toContain('table')
  expect(JSON.stringify(header)).toMatch(/"shape".*address/)
})

it('has a footer stand where its table says', () => {
  const place = '<w:tblpPr w:vertAnchor="page" w:tblpY="15000"/>'
  // The table begins 15000 twips or 1000 px down the page, and its row is 30 px high. On paper of
  // 1054.49 px, that leaves 24 px below it. The empty paragraph that follows doesn't count as
  // further content, so the footer still has a place of its own.
  const table = `<w:tbl><w:tblPr>${place}</w:tblPr><w:tr><w:trPr><w:trHeight w:val="450"/></w:trPr><w:tc>${p('1')}</w:tc></w:tr></w:tbl>`
  const body = p('text') + section(1440, '<w:footerReference r:id="f"/>')
  const document = convertBody(body, { footers: { f: table + p('') } })
  const footer = rootPart(document, 'page_decorate').content!.find(
    ({ type, attrs }) => type === 'footer' && attrs?.type === 'normal',
  )
  const blocks = footer!.content!.map(({ type, attrs }) => [type, attrs?.paddingBottom])
  // The nearest paper goes on for 24 px, of which the engine has 11 itself.
  expect(blocks).toEqual([
    ['table', undefined],
    ['paragraph', 13 - flatHeight],
  ])
})

it('has the text alone keep to the grid of lines', () => {
  // The pitch of 600 twips makes lines of 40 px.
  const grid = '<w:headerReference r:id="h"/><w:docGrid w:type="lines" w:linePitch="600"/>'
  const document = convertBody(p('text') + section(1440, grid), { headers: { h: p('header') } })
  const header = rootPart(document, 'page_decorate').content!.find(
    ({ type, attrs }) => type === 'header' && attrs?.type === 'normal',
  )
  const [high, low] = [rootPart(document, 'edit_area'), header!].map(({ content }) =>
    lineHeightOf(content![0]),
  )
  // The header belongs to the same section, yet its line has no height set by the grid.
  expect([high, low]).toEqual([40, undefined])
})
