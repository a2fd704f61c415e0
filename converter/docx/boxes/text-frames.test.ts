/*
 * Sends small bodies with `w:framePr` through the whole conversion and looks at the boxes that
 * come out. `bodyOf` gives the converted blocks, and a box is found ahead of the text in the
 * paragraph that follows its frame, so the tests take it from that paragraph's content and read
 * its `config`. Lengths go in as twips, 15 to a px, and are compared in px.
 */
import { expect, it } from 'vitest'
import { pxFromPt } from '#common/css-units.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import { pxFromTwips } from '../../drawing/units.ts'
import { bodyOf, p, textOf } from '../testing/convert-body.ts'

const frame = (attributes: string) => `<w:framePr ${attributes}/>`

it('puts framed paragraphs into one box at their place of the page', () => {
  // `b` and `c` have the same place and so share one box. Its 3000 twips are 200 px of width, and
  // 300 twips from the top are 20 px.
  const place = frame('w:w="3000" w:hAnchor="page" w:vAnchor="page" w:x="1500" w:y="300"')
  const blocks = bodyOf(p('a') + p('b', place) + p('c', place) + p('d'))
  // The box comes before the text of `d`, and no block of its own is left for the frame, hence two
  // blocks in all.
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

it('makes a frame as wide as the text that is seen', () => {
  // The frame names no width, so its box is measured by its text, in which a hidden run must not
  // count.
  const hidden = '<w:r><w:rPr><w:vanish/></w:rPr><w:t>and a note that is hidden</w:t></w:r>'
  const widthOf = (runs: string) => {
    const framed = `<w:p><w:pPr>${frame('w:x="1500" w:y="300"')}</w:pPr>${runs}</w:p>`
    const [box] = bodyOf(p('a') + framed + p('c'))[1]!.content!
    return (box!.attrs!.config as DrawingConfig).width
  }
  const seen = '<w:r><w:t>seen</w:t></w:r>'
  expect(widthOf(seen + hidden)).toBe(widthOf(seen))
})

it('lies over the text without moving it where nothing is to stand beside it', () => {
  const obstacleOf = (wrap: string) => {
    const place = frame(`w:w="3000" w:x="100" w:y="300" w:wrap="${wrap}"`)
    const [box] = bodyOf(p('a') + p('b', place) + p('c'))[1]!.content!
    return (box!.attrs!.config as DrawingConfig).obstacle
  }
  expect(obstacleOf('around')).toBeDefined()
  expect(obstacleOf('none')).toBeUndefined()
})

it('leaves drawings in their place of the page that are anchored in framed paragraphs', () => {
  // An offset in a drawing is in EMU, 9525 to a px.
  const start = (name: string, px: number) =>
    `<wp:position${name} relativeFrom="page"><wp:posOffset>${px * 9525}</wp:posOffset></wp:position${name}>`
  const line = `<w:r><w:drawing><wp:anchor>${start('H', 300)}${start('V', 200)}<wp:extent cx="952500" cy="0"/><wp:wrapNone/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="952500" cy="0"/></a:xfrm><a:prstGeom prst="line"/><a:ln w="9525"><a:solidFill><a:srgbClr val="000000"/></a:solidFill></a:ln></wps:spPr><wps:bodyPr/></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`
  const place = frame('w:w="3000" w:hAnchor="page" w:vAnchor="page" w:x="1500" w:y="300"')
  const framed = `<w:p><w:pPr>${place}</w:pPr>${line}<w:r><w:t>b</w:t></w:r></w:p>`
  // The last child is the text `c`; what stands before it came out of the frame.
  const drawings = bodyOf(p('a') + framed + p('c'))[1]!.content!.slice(0, -1)
  const lefts = drawings.map(({ attrs }) => Math.round((attrs!.config as DrawingConfig).left!))
  // Both count from the text's edge at 96 px: 300 - 96 = 204 for the line, and 1500 twips or 100 -
  // 96 = 4 for the box. The line comes first because `boxesOfFrame` puts drawings of the page
  // ahead of the box.
  expect(lefts).toEqual([204, 4])
})

it('stands at the end of its page where it only says that', () => {
  const place = frame('w:w="3000" w:h="1500" w:hRule="exact" w:yAlign="bottom"')
  const [box] = bodyOf(p('a') + p('b', place) + p('c'))[1]!.content!
  const { alignment, top } = box!.attrs!.config as { alignment: string; top: number }
  // 1500 twips make the box 100 px high. Rounding to tens leaves room for paper in whole mm: a top
  // of about 855 to 865 px passes.
  expect([alignment, Math.round(top / 10)]).toEqual(['over-page', 86])
})

it('stands on the page that the paragraph below it begins', () => {
  const initial = frame('w:dropCap="drop" w:lines="3" w:wrap="around" w:vAnchor="text"')
  // An initial waits for its paragraph even across the page break, while boxes of tables alone
  // would get a holder before it.
  const blocks = bodyOf(p('a') + p('W', initial) + p('hen', '<w:pageBreakBefore/>'))
  expect(blocks.map(block => block.type === 'page_break' || textOf([block]))).toEqual([
    'a|',
    true,
    'W|hen|',
  ])
})

it('holds a frame that no paragraph follows', () => {
  // With no paragraph left to take it, the box goes into the `holder` that `framesAsBoxes` adds at
  // the end; else its text would be lost.
  expect(textOf(bodyOf(p('a', frame('w:wrap="around"'))))).toContain('a|')
})

const styles = `<w:style w:type="paragraph" w:styleId="F"><w:pPr>${frame('w:w="3000" w:hAnchor="page" w:vAnchor="page" w:x="1500" w:y="300"')}</w:pPr></w:style>`

it.each([
  '',
  'w:w="0" w:hRule="auto" w:wrap="auto" w:vAnchor="margin" w:hAnchor="text" w:xAlign="left" w:yAlign="inline"',
])('leaves a paragraph in the text whose frame says nothing (%s)', attributes => {
  // Style `F` has a full place, yet the paragraph's own `w:framePr` without a useful value takes
  // it back.
  const blocks = bodyOf(p('a') + p('b', `<w:pStyle w:val="F"/>${frame(attributes)}`), { styles })
  expect(blocks.map(block => textOf([block]))).toEqual(['a|', 'b|'])
})

it('leaves the text in its place where all of it is in a frame without a size', () => {
  const nothing = `<w:pPrDefault><w:pPr>${frame('w:w="0" w:h="0" w:hRule="exact"')}</w:pPr></w:pPrDefault>`
  // The frame comes from the defaults of the document, so it holds for all paragraphs at once.
  const [block] = bodyOf(p('a'), { styles: `<w:docDefaults>${nothing}</w:docDefaults>` })
  expect(block!.content).toMatchObject([{ type: 'text', text: 'a' }])
})

it('takes from its style what a frame itself leaves open', () => {
  // The paragraph's own 600 twips win over the 300 of its style, so the top is 40 px; left and
  // width still come from the style.
  const place = `<w:pStyle w:val="F"/>${frame('w:wrap="around" w:y="600"')}`
  const [box] = bodyOf(p('a') + p('b', place) + p('c'), { styles })[1]!.content!
  expect(box?.attrs?.config).toMatchObject({ left: 3.81, top: 40, width: 200 })
})

it('has room in its box for the lines at the sides of its text', () => {
  const line = (side: string) => `<w:${side} w:val="single" w:sz="6" w:space="1"/>`
  const lined = `${frame('w:w="3000" w:hAnchor="page" w:vAnchor="page" w:x="1500" w:y="300"')}<w:pBdr>${line('left')}${line('right')}</w:pBdr>`
  const [box] = bodyOf(p('a') + p('b', lined) + p('c'))[1]!.content!
  const table = box?.content?.[0]?.content?.find(({ type }) => type === 'table')
  // 3000 twips alone would be 200 px; the other 14 are room at the sides for the lines.
  expect(box?.attrs?.config).toMatchObject({ width: 214 })
  expect(table?.attrs).toMatchObject({ colgroup: [{ width: 213 }], indent: 0 })
})

it('has lines around its text that are as high as itself', () => {
  const lined = `${frame('w:w="3000" w:h="1500" w:x="1500" w:y="300"')}<w:pBdr><w:top w:val="single"/><w:bottom w:val="single"/></w:pBdr>`
  const [box] = bodyOf(p('a') + p('b', lined) + p('c'))[1]!.content!
  const [table] = box!.content![0]!.content!.filter(({ type }) => type === 'table')
  const lines = table!.content!.map(row => row.content![0]!.attrs)
  // Two rows share the lines: the first has the upper one and the last has the lower one.
  expect(lines.map(cell => [cell?.borderTopWidth, cell?.borderBottomWidth])).toEqual([
    [1, 0],
    [0, 1],
  ])
})

it('puts an initial that is as high as several lines beside them, or into the margin', () => {
  const initial = (kind: string) =>
    frame(`w:dropCap="${kind}" w:lines="3" w:wrap="around" w:vAnchor="text" w:hAnchor="text"`)
  const placeOf = (kind: string) => {
    const [box, text] = bodyOf(p('W', initial(kind)) + p('hen'))[0]!.content!
    // This holds for both kinds of initial, so it is checked here for each call.
    expect([textOf([box!]), text?.text]).toEqual(['W|', 'hen'])
    return box!.attrs!.config as DrawingConfig & { left: number; width: number; height: number }
  }
  const { left, width, height, alignment, obstacle } = placeOf('drop')
  expect([left, alignment]).toEqual([0, 'over'])
  // It reaches into the last of its lines, and into no other where these are lower.
  expect(obstacle!.bottom / height).toBeCloseTo(2.75 / 3, 1)
  // A "W" of 11 pt
  expect(width).toBeGreaterThan(10)
  expect(width).toBeLessThan(20)
  // In the margin, the box ends where the text begins, so its left is its own width below zero.
  expect(placeOf('margin').left).toBe(-width)
  // From right to left the initial gets no box: it stays a text before that of its paragraph.
  const arabic = p('W', `<w:bidi/>${initial('drop')}`) + p('hen', '<w:bidi/>')
  expect(bodyOf(arabic)[0]!.content!.map(({ type }) => type)).toEqual(['text', 'text'])
})

it.each(['Q', '永'])(
  'has the initial %s stand on the last of its lines, with room for all of it',
  letter => {
    // The sizes belong together: `w:sz` 107 is 53.5 pt, and the exact line of 827 twips is about
    // 55 px, as high as the three lines beside it.
    const place = frame('w:dropCap="drop" w:lines="3" w:wrap="around" w:vAnchor="text"')
    const spacing = '<w:spacing w:after="0" w:line="827" w:lineRule="exact"/>'
    // Three lines of 11 pt in Calibri, 827 twips together
    const initial = p(
      letter,
      place + spacing,
      '<w:rFonts w:eastAsia="SimSun"/><w:position w:val="-9"/><w:sz w:val="107"/>',
    )
    const [box] = bodyOf(initial + p('he'))[0]!.content!
    const { lineBox } = box!.content![0]!.content![0]!.attrs!
    const { height, baseline } = lineBox as LineBox
    const { top } = box!.attrs!.config as DrawingConfig & { top: number }
    // The baseline has to lie about 50.5 px below the top, 2.75 / 3 of 55.1 px, whatever share of
    // the letter's font lies below it. That leaves less than 5 px in the lines, so the box must
    // reach out of them to hold a tail of over 14 px.
    expect((top + baseline) / pxFromTwips(827)).toBeCloseTo(2.75 / 3, 1)
    // A fifth of its 53.5 pt is the tail of a "Q".
    expect(height - baseline).toBeGreaterThan(pxFromPt(53.5) / 5)
  },
)

it('leaves the text of a framed table in its cells', () => {
  // Both paragraphs of the cell have a place, which is how `isInFramedTable` knows that the frame
  // is the table's and not theirs.
  const text = p('a', frame('w:w="3000" w:hAnchor="page" w:x="1500" w:y="300"'))
  const table = bodyOf(`<w:tbl><w:tr><w:tc>${text}${text}</w:tc></w:tr></w:tbl>`)[1]
  expect(textOf([table!])).toBe('a|a|')
  expect(JSON.stringify(table)).not.toContain('"shape"')
})

it('has room for the numbers of later pages', () => {
  // The stored result has one digit, and a box measured by that would be too narrow from page 10
  // on.
  const number = '<w:fldSimple w:instr="PAGE"><w:r><w:t>4</w:t></w:r></w:fldSimple>'
  const framed = `<w:p><w:pPr>${frame('w:wrap="around" w:xAlign="right" w:y="1"')}</w:pPr>${number}</w:p>`
  const [box] = bodyOf(framed + p('a'))[0]!.content!
  // Three digits of 10 pt
  expect((box!.attrs!.config as { width: number }).width).toBeGreaterThan(23)
})

it('is as wide as a box in its line, which files have in two forms', () => {
  const text = `<w:txbxContent>${p('words '.repeat(9))}</w:txbxContent>`
  const shape = `<a:graphic><a:graphicData><wps:wsp><wps:txbx>${text}</wps:txbx></wps:wsp></a:graphicData></a:graphic>`
  const drawing = `<w:drawing><wp:inline><wp:extent cx="952500" cy="952500"/>${shape}</wp:inline></w:drawing>`
  const older = '<w:pict><v:shape style="width:75pt;height:75pt"/></w:pict>'
  const run = `<w:r><mc:AlternateContent><mc:Choice>${drawing}</mc:Choice><mc:Fallback>${older}</mc:Fallback></mc:AlternateContent></w:r>`
  const framed = `<w:p><w:pPr>${frame('w:wrap="around" w:x="1" w:y="1"')}</w:pPr>${run}</w:p>`
  const [box] = bodyOf(framed + p('a'))[0]!.content!
  // Both forms say 100 px: 952500 EMU and 75 pt. Counting the two would give 200, and the nine
  // words inside must not count either. A difference below 5 px passes.
  expect((box!.attrs!.config as { width: number }).width).toBeCloseTo(100, -1)
})

it('keeps text that runs down a cell whose table stands in a frame', () => {
  const place = frame('w:w="3000" w:x="1500" w:y="300"')
  // Text that runs down such a cell stands in a box of its own, so the frame is met again inside
  // `w:txbxContent`.
  const down = '<w:tcPr><w:tcW w:w="700" w:type="dxa"/><w:textDirection w:val="tbRlV"/></w:tcPr>'
  const row = `<w:tr><w:trPr><w:trHeight w:val="3000"/></w:trPr><w:tc>${down}${p('小结', place)}</w:tc></w:tr>`
  expect(JSON.stringify(bodyOf(`<w:tbl>${row}</w:tbl>`))).toContain('小结')
})
