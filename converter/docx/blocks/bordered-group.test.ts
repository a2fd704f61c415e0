/*
 * Feeds small pieces of WordprocessingML through the converter and checks the blocks that come
 * out, above all the one-column tables that stand for paragraph borders. A test builds its
 * paragraphs as strings, converts them and picks nodes by position or type: a table holds rows, a
 * row its cell, and the cell the text. Expected numbers are px, while the markup has several
 * units: 15 twips make 1 px, a `w:sz` of 6 (eighths of a point) 1 px, a `w:space` of 3 points 4
 * px, and 9525 EMU 1 px. The tests share no state, so they can run in any order.
 */
import { expect, it } from 'vitest'
import { bodyOf, convertBody, p, rootPart, textOf } from '../testing/convert-body.ts'

it('draws a line below an item of a list, from its marker on', () => {
  const numbering =
    '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>'
  const item =
    '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr><w:numPr><w:numId w:val="1"/></w:numPr><w:ind w:left="900" w:hanging="450"/>'
  // The table is the second block even though its paragraph is the first of the body, as another
  // block comes before it. Tests that add a paragraph of their own above find that one in this
  // place.
  const [, table] = bodyOf(p('a', item), { numbering })
  // The text stands at 900 twips, or 60 px, and its first line hangs 450 twips, or 30 px, to the
  // left. The line has to begin at the marker, so at 60 - 30 = 30 px.
  expect(table?.attrs?.indent).toBe(30)
  // The engine begins a marker 30 px before the text, which stands 6 px from the cell's edge.
  expect(table?.content?.[0]?.content?.[0]?.content?.[0]?.attrs?.indentLeft).toBe(-6)
})

it('keeps text off the lines above and below it alone', () => {
  const [, table] = bodyOf(
    p('a', '<w:pBdr><w:bottom w:val="single" w:sz="6" w:space="0"/></w:pBdr>'),
  )
  // A `w:space` of 0 still leaves 1 px above the bottom line. There is no line at the top, so
  // nothing is added there.
  const text = table?.content?.[0]?.content?.[0]?.content?.[0]?.attrs
  expect([text?.paddingTop ?? 0, text?.paddingBottom ?? 0]).toEqual([0, 1])
})

it('draws the lines above and below a page number in a box that is hardly wider', () => {
  // Counts the tables within the outer one, which is always found itself and therefore subtracted.
  // In this column of 600 twips, or 40 px, a line above or below still gets its table, but one at
  // the left alone doesn't.
  const linesOf = (side: string) => {
    const cell = `<w:tc>${p('7', `<w:pBdr><w:${side} w:val="single" w:sz="6"/></w:pBdr>`)}</w:tc>`
    const table = `<w:tbl><w:tblGrid><w:gridCol w:w="600"/></w:tblGrid><w:tr>${cell}</w:tr></w:tbl>`
    return JSON.stringify(bodyOf(table)).match(/"type":"table"/g)!.length - 1
  }
  expect(['top', 'bottom', 'left'].map(linesOf)).toEqual([1, 1, 0])
})

it('draws a frame around the neighbours that share it', () => {
  const line = (side: string) => `<w:${side} w:val="single" w:sz="6" w:color="FF0000" w:space="9"/>`
  const framed = `<w:pBdr>${line('top')}${line('left')}${line('bottom')}${line('right')}</w:pBdr><w:ind w:left="300"/><w:spacing w:before="150" w:after="300"/>`
  const [above, table, below] = bodyOf(p('a') + p('b', framed) + p('c', framed) + p('d'))
  expect(textOf(table!.content!)).toBe('b|c|')
  // The spaces before and after, 150 and 300 twips, stand outside the frame, so the neighbours
  // carry them as 10 and 20 px of padding.
  expect([above?.attrs?.paddingBottom, below?.attrs?.paddingTop]).toEqual([10, 20])
  // The text stays where it would be without a frame, 12 px from its left line, which is 1 px wide.
  expect(table?.attrs?.indent).toBe(7)
  // Each paragraph has a row of its own, so that a page can end between them. The 9 points of
  // `w:space` become 12 px of padding, above the first text and below the last one. The outer
  // lines are split likewise: the first cell has the top one, the last cell the bottom one, and
  // none is drawn where the two rows meet.
  const rows = table!.content!.map(({ content }) => content![0]!.content![0]!.attrs)
  expect([rows[0]?.paddingTop, rows[1]?.paddingBottom]).toEqual([12, 12])
  const cells = table!.content!.map(({ content }) => content![0]!.attrs)
  expect(cells).toMatchObject([
    { borderLeftColor: '#ff0000', borderTopWidth: 1, borderBottomWidth: 0 },
    { borderLeftColor: '#ff0000', borderTopWidth: 0, borderBottomWidth: 1 },
  ])
})

it('adds a line of its own to those of its style', () => {
  const line = (side: string) => `<w:pBdr><w:${side} w:val="single" w:sz="6"/></w:pBdr>`
  const styles = `<w:style w:type="paragraph" w:styleId="a"><w:pPr>${line('top')}</w:pPr></w:style>`
  // The paragraph's own `w:pBdr` names just the bottom line. It must not replace the whole set of
  // its style, or the top line would be lost.
  const [, table] = bodyOf(p('a', `<w:pStyle w:val="a"/>${line('bottom')}`), { styles })
  const cell = table?.content?.[0]?.content?.[0]?.attrs
  expect([cell?.borderTopWidth, cell?.borderBottomWidth]).toEqual([1, 1])
})

it('gives all between the lines its ground, but not the space above it', () => {
  const look =
    '<w:pBdr><w:top w:val="single" w:sz="6"/></w:pBdr><w:shd w:val="clear" w:fill="00C6BB"/><w:spacing w:before="300"/>'
  const [above, table] = bodyOf(p('a') + p('b', look))
  // The 300 twips are 20 px of padding in the paragraph above. Inside the table they would be
  // coloured with the ground.
  expect(above?.attrs?.paddingBottom).toBe(20)
  expect(table!.content).toHaveLength(1)
})

it('ends a line below the text with it, where none stands beside it', () => {
  const line = (side: string) => `<w:${side} w:val="single" w:sz="6" w:space="20"/>`
  const table = bodyOf(p('a', `<w:pBdr>${line('left')}${line('bottom')}</w:pBdr>`))[1]
  const [{ width }] = table!.attrs!.colgroup as [{ width: number }]
  // The 20 points are about 27 px, and with the left line's 1 px the table reaches 28 px beyond
  // the text. The width is the text's 624 px plus these 28; nothing is added at the right, where
  // no line stands.
  expect([table!.attrs!.indent, width]).toEqual([-28, 652])
})

it('draws a line between neighbours, where they have one', () => {
  const lined = '<w:pBdr><w:between w:val="single" w:sz="6"/></w:pBdr>'
  const table = bodyOf(p('a', lined) + p('b', lined)).find(({ type }) => type === 'table')
  // A line between neighbours is the bottom border of the upper row. The last row would have the
  // group's bottom line there, which these paragraphs lack.
  const widths = table!.content!.map(({ content }) => content![0]!.attrs!.borderBottomWidth)
  expect(widths).toEqual([1, 0])
})

it('leaves no empty frame above a page break that the paragraph begins with', () => {
  const lined = p('b', '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr>')
  // Puts the break into a run of its own before the text, so that the paragraph begins with it.
  const broken = lined.replace('<w:r>', '<w:r><w:br w:type="page"/></w:r><w:r>')
  const types = (body: string) => bodyOf(body).map(({ type }) => type)
  expect(types(p('a') + broken)).toEqual(['paragraph', 'page_break', 'table'])
  // Both paragraphs have the same borders, yet the break ends the first group, and a second table
  // begins on the next page.
  expect(types(p('a') + lined + broken).filter(type => type === 'table')).toHaveLength(2)
})

it('holds neighbours of two grounds in one frame', () => {
  const framed = (fill: string, properties = '') =>
    `<w:pBdr><w:left w:val="single" w:sz="6"/></w:pBdr><w:shd w:val="clear" w:fill="${fill}"/>${properties}`
  const numbering =
    '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>'
  // An item's sign hangs at 142 twips, which is as far to the left as the other text begins.
  const listed = '<w:numPr><w:numId w:val="1"/></w:numPr><w:ind w:left="502" w:hanging="360"/>'
  const blocks = bodyOf(
    p('Tip', framed('0000FF', '<w:ind w:left="142"/>')) + p('a', framed('DDDDFF', listed)),
    { numbering },
  )
  const rows = blocks.find(({ type }) => type === 'table')!.content!
  // The grounds are read from the cells. Grounds that differ must not split the group, so each row
  // keeps its own.
  const grounds = rows.map(({ content }) => content![0]!.attrs!.backgroundColor)
  expect(grounds).toEqual(['#0000ff', '#ddddff'])
})

it('has drawings count from the paragraph below a frame, not from the frame itself', () => {
  const title = '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr><w:spacing w:after="300"/>'
  const drawing =
    '<w:r><w:drawing><wp:anchor><wp:positionV relativeFrom="paragraph"><wp:posOffset>95250</wp:posOffset></wp:positionV><wp:extent cx="9525" cy="9525"/><wp:wrapNone/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:prstGeom prst="rect"/></wps:spPr></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>'
  const shape = bodyOf(`${p('a', title)}<w:p>${drawing}</w:p>`).at(-1)!.content![0]!
  // The offset of 95250 EMU is 10 px. The paragraph also carries the title's space below, 300
  // twips or 20 px, as padding at its top, which the drawing has to be moved down by.
  expect(shape.attrs!.config).toMatchObject({ top: 20 + 10 })
})

it('keeps no space from others of its style where it says so', () => {
  const look = '<w:spacing w:before="150" w:after="300"/><w:contextualSpacing/>'
  const line = '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr>'
  const paddings = (own: string) => {
    const { attrs } = bodyOf(p('a', line + own) + p('b', own)).at(-1)!
    return attrs?.paddingTop ?? 0
  }
  // Without `w:contextualSpacing`, the 20 px below the first paragraph and the 10 px above the
  // second count as the larger of the two, not as 30.
  expect([paddings(look), paddings(look.replace('<w:contextualSpacing/>', ''))]).toEqual([0, 20])
})

it('leaves a drawing where it was beside the framed text that it is anchored in', () => {
  const size = 'cx="914400" cy="914400"'
  // The shape is 96 px wide and high, and begins 48 px left of the column.
  const drawing = `<w:r><w:drawing><wp:anchor><wp:positionH relativeFrom="column"><wp:posOffset>-457200</wp:posOffset></wp:positionH><wp:positionV relativeFrom="paragraph"><wp:posOffset>0</wp:posOffset></wp:positionV><wp:extent ${size}/><wp:wrapNone/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"/></wps:spPr><wps:bodyPr/></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`
  const framed = '<w:pBdr><w:left w:val="single" w:sz="6"/></w:pBdr><w:ind w:left="1500"/>'
  const table = bodyOf(p('a', framed).replace('<w:r>', `${drawing}<w:r>`)).find(
    ({ type }) => type === 'table',
  )
  const [shape] = table!.content![0]!.content![0]!.content![0]!.content!
  // 48 px left of the margin; the cell's text begins 100 px right of it.
  expect(shape!.attrs!.config).toMatchObject({ alignment: 'over', left: -148 })
})

it.each(['', '<w:bidi/>'])('holds what hangs out at either side %s', direction => {
  const framed = '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr>'
  const hanging = `${direction}${framed}<w:ind w:left="300" w:hanging="300"/>`
  // The paragraph between them ends the first borders. Without it there might be one table, and
  // nothing to compare. The hanging text is indented by 20 px and its first line goes back by as
  // many, so both tables must have the same place and width.
  const tables = bodyOf(p('א', `${direction}${framed}`) + p('b') + p('א', hanging)).filter(
    ({ type }) => type === 'table',
  )
  const [usual, wide] = tables.map(({ attrs }) => [attrs!.indent, attrs!.colgroup])
  expect(wide).toEqual(usual)
})

it('says where the words between lines are, which may stand beside drawings', () => {
  const wordsOf = (align: string) => {
    const look = `<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr><w:jc w:val="${align}"/>`
    const { wordsLeft, wordsRight } = bodyOf(p('word', look)).find(({ type }) => type === 'table')!
      .attrs!
    return [Number(wordsLeft), Number(wordsRight)] as const
  }
  const [[left, end], [start, right]] = [wordsOf('left'), wordsOf('right')]
  expect(left).toBe(0)
  expect(end).toBeGreaterThan(15)
  // The word is as wide at the right as at the left, where it begins at 0 and `end` is thus its
  // width. Comparing the two needs no fixed number for how wide the text is.
  expect(right - start).toBeCloseTo(end, 1)
  expect(start).toBeGreaterThan(300)
})

it('draws a thick line and a thin one, and keeps text off both', () => {
  const line = '<w:top w:val="thinThickSmallGap" w:sz="24" w:space="3"/>'
  const ground = '<w:shd w:val="clear" w:fill="FFEEAA"/>'
  const [, table] = bodyOf(p('a', `<w:pBdr>${line}</w:pBdr>${ground}`))
  const [cell] = table!.content![0]!.content!
  // 3 pt outside, and 0.75 pt as far inside of it
  expect(cell!.attrs).toMatchObject({ borderTopWidth: 4, innerLines: { top: [1, 1] } })
  const { paddingTop, backgroundColor } = cell!.content![0]!.attrs!
  // The text stays 6 px below the outer line: 1 px of gap, 1 px of inner line and the 4 px of
  // `w:space`. It has no ground itself, since that would cover the inner line; the cell has it
  // instead.
  expect([paddingTop, backgroundColor]).toEqual([6, undefined])
})

it('ends borders with their section, whose page they may begin', () => {
  const lined = '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr>'
  const goesOn = '<w:sectPr><w:type w:val="continuous"/></w:sectPr>'
  const types = bodyOf(p('a', lined + goesOn) + p('b', lined) + goesOn).map(({ type }) => type)
  // The borders are equal and no page ends between them, but the end of the section still parts
  // them.
  expect(types.filter(type => type === 'table')).toHaveLength(2)

  const header = (id: string) => `<w:sectPr><w:headerReference r:id="${id}"/></w:sectPr>`
  const title = p('b', lined) + p('c', '<w:pageBreakBefore/>')
  const document = convertBody(p('a', header('one')) + title + header('two'), {
    headers: { one: p('1'), two: p('2') },
  })
  expect(textOf(rootPart(document, 'edit_area').content!)).toBe('a|§b|§c|')
  // The blocks are the first text, a page break, the table, another break and the last text. The
  // second section must begin at the table, block 2, so the borders have to be among the blocks
  // before its start is counted.
  expect(rootPart(document, 'page_decorate').attrs!.sections).toMatchObject([
    { block: 0 },
    { block: 2 },
  ])
})

it('leaves the free pages above borders that are all their section holds', () => {
  const pageBreak = '<w:p><w:r><w:br w:type="page"/></w:r></w:p>'
  const lined = p('b', '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr>')
  const end = '<w:p><w:pPr><w:sectPr/></w:pPr></w:p>'
  // Three breaks in a row leave two empty pages, which have to stay although the section holds
  // nothing but the bordered text after them.
  expect(textOf(bodyOf(p('a') + pageBreak.repeat(3) + lined + end + p('c')))).toBe('a|§|§|§b|§c|')
})

it('keeps the margin of a cell below borders at its end', () => {
  const margin = '<w:tblPr><w:tblCellMar><w:bottom w:w="600"/></w:tblCellMar></w:tblPr>'
  const lined = '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr>'
  const spaceBelow = (spacing: string) => {
    const cell = `<w:tc>${p('a', lined + spacing)}</w:tc>`
    const table = bodyOf(`<w:tbl>${margin}<w:tr>${cell}</w:tr></w:tbl>`)[1]
    return table!.content![0]!.content![0]!.content!.at(-1)!.attrs!.paddingTop
  }
  // An empty paragraph is 1 px high by itself.
  expect(spaceBelow('<w:spacing w:after="300"/>')).toBe(20 + 40 - 1)
  // Automatic space adds nothing at the end of the cell, so the margin alone is left.
  expect(spaceBelow('<w:spacing w:afterAutospacing="1"/>')).toBe(40 - 1)
})

it('has the space above framed text only once, though a page ends in it', () => {
  const framed = '<w:pBdr><w:bottom w:val="single" w:sz="6"/></w:pBdr><w:spacing w:before="300"/>'
  // Splits the paragraph's run at its end, so that the break stands in the middle of the text and
  // each half gets a table.
  const pageEnd = '</w:r><w:r><w:br w:type="page"/></w:r><w:r><w:t>c</w:t></w:r>'
  const blocks = bodyOf(p('a') + p('b', framed).replace('</w:r>', pageEnd))
  expect(blocks[0]!.attrs?.paddingBottom).toBe(20)
  // A second space above would show as a block between the break and the lower table.
  expect(blocks.map(({ type }) => type)).toEqual(['paragraph', 'table', 'page_break', 'table'])
})
