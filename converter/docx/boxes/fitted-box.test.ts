/*
 * Converts small documents and checks the boxes that come out: their height, the room around their
 * text, their lines and letters. Line heights depend on fonts, so most tests first measure a text
 * in a box that is as high as its text, then store a height a few px off that and compare. Markup
 * gives sizes in px, in twips (15 to a px) or in EMU (9525 to a px). The fitted fonts have to be
 * provided before anything is measured.
 */
import { beforeAll, expect, it } from 'vitest'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import { convertBody, lineHeightOf, p, rootPart } from '../testing/convert-body.ts'

beforeAll(provideFittedFonts)

/** A box of 96 px width as it is shown. */
function boxOf(stored: number, text: string, style: string): { height: number; box: NodeJson } {
  // An empty `style` leaves the box at its stored height, unless a line would be cut; the fit
  // style makes it follow its text.
  const box = `<v:textbox style="${style}"><w:txbxContent>${text}</w:txbxContent></v:textbox>`
  const body = `<w:p><w:r><w:pict><v:rect style="width:96px;height:${stored}px">${box}</v:rect></w:pict></w:r></w:p>`
  const [shape] = rootPart(convertBody(body), 'edit_area').content![0]!.content as NodeJson[]
  const { height } = shape!.attrs!.config as { height: number }
  return { height, box: shape!.content![0]! }
}

/**
 * With a stored height of 1 px, this gives the height of the text plus the insets above and below
 * it, which the tests below use as their measure.
 */
const heightOf = (stored: number, text: string, style = 'mso-fit-shape-to-text:t') =>
  boxOf(stored, text, style).height

it('makes a box as high as its text where its stored height is plainly wrong', () => {
  // Both heights hold the same insets, so their difference is that of two lines.
  const [one, three] = [heightOf(1, p('word')), heightOf(1, p('incomprehensible '.repeat(3)))]
  // Each of the long words takes a line.
  expect((three - one) / 2).toBeGreaterThan(10)
  expect(three).toBeLessThan(105)
  // A word without a space has to be broken, here into more than three lines.
  expect(heightOf(1, p('m'.repeat(60)))).toBeGreaterThan(three)
  // 400 px is far more than one word fills, so the box shrinks to its text. Five spare px are few
  // enough for the stored height to stand, and without the fit style even 400 px stay.
  expect(heightOf(400, p('word'))).toBe(one)
  expect(heightOf(one + 5, p('word'))).toBe(one + 5)
  expect(heightOf(400, p('word'), '')).toBe(400)
  // Some programs write its text into a second box.
  expect(heightOf(400, p(''))).toBe(400)
})

it('aligns a box without line breaks by the width of its text', () => {
  const boxWith = (text: string, wrap = 'none') => {
    // Without insets at the sides, the width of a narrowed box is that of its text alone.
    const shape = `<wps:wsp><wps:spPr><a:prstGeom prst="rect"/></wps:spPr><wps:txbx><w:txbxContent>${text}</w:txbxContent></wps:txbx><wps:bodyPr wrap="${wrap}" lIns="0" rIns="0"><a:spAutoFit/></wps:bodyPr></wps:wsp>`
    // A centred box has the same middle whether it is narrowed or not, which makes the two cases
    // comparable.
    const place = '<wp:positionH relativeFrom="margin"><wp:align>center</wp:align></wp:positionH>'
    const anchor = `<wp:anchor>${place}<wp:extent cx="1828800" cy="1828800"/><wp:wrapNone/><a:graphic><a:graphicData>${shape}</a:graphicData></a:graphic></wp:anchor>`
    const foot = `<w:p><w:r><w:drawing>${anchor}</w:drawing></w:r></w:p>`
    const section = '<w:sectPr><w:footerReference w:type="default" r:id="foot"/></w:sectPr>'
    const footer = rootPart(convertBody(p('a') + section, { footers: { foot } }), 'page_decorate')
    const box = findShape(footer)!
    const { left, width } = box.attrs!.config as { left: number; width: number }
    const aligns = box.content![0]!.content!.map(({ attrs }) => attrs?.textAlign)
    return { middle: Math.round(left + width / 2), width, aligns }
  }
  const wide = boxWith(p('12'), 'square')
  // 1828800 EMU are 192 px: a box that wraps its text keeps its stored width and sets no
  // alignment.
  expect(wide).toMatchObject({ width: 192, aligns: [undefined] })
  const field = '<w:fldSimple w:instr="PAGE"><w:r><w:t>1</w:t></w:r></w:fldSimple>'
  const number = boxWith(`<w:p>${field}</w:p>`)
  expect(number).toMatchObject({ middle: wide.middle, aligns: ['center'] })
  // Later pages have three digits.
  expect(number.width).toBeGreaterThan(boxWith(p('12')).width)
  expect(number.width).toBeLessThan(30)
  // With a second paragraph, the text is no longer centred by its box.
  expect(boxWith(p('Page') + p('1')).aligns).toEqual([undefined, undefined])
  // An indent of 900 twips is 60 px, which the box needs on top of the text.
  expect(boxWith(p('12', '<w:ind w:left="900"/>')).width).toBe(boxWith(p('12')).width + 60)
})

/**
 * Depth first, so the outermost shape is found before any within its text.
 */
const findShape = (node: NodeJson): NodeJson | undefined =>
  node.type === 'shape' ? node : node.content?.map(findShape).find(Boolean)

it('cuts through no line at the end of a box', () => {
  const line = heightOf(1, p('word'))
  const text = p('one') + p('two')
  const both = heightOf(1, text)
  // Without the fit style, the stored height changes only where no other remedy keeps the lines
  // whole.
  const shownIn = (stored: number, content = text) => {
    const { height, box } = boxOf(stored, content, '')
    const { bIns } = box.attrs as { bIns: number }
    return { height, bIns, lines: lineHeightOf(box.content![0]) }
  }
  const usualLines = undefined
  // An exact fit changes nothing: the bottom inset stays at its default of 4.8 px, and the lines
  // get no `lineBox` of their own.
  expect(shownIn(both)).toEqual({ height: both, bIns: 4.8, lines: usualLines })
  // The room around the text gives way first, then that between its lines.
  expect(shownIn(both - 5)).toMatchObject({ height: both - 5, lines: usualLines })
  // Ten px are more than the insets of 4.8 px above and below can give together, so the five lines
  // have to share the rest.
  const five = text + text + p('five')
  const closer = shownIn(heightOf(1, five) - 10, five)
  expect(closer.height).toBe(heightOf(1, five) - 10)
  expect(closer.lines).not.toBe(usualLines)
  // Two lines can't come close enough to save 14 px, so the box grows.
  expect(shownIn(both - 14).height).toBeGreaterThan(both - 14)
  // It may hide lines, but none that has room to its end, and leaves nothing of the others to be seen.
  expect(shownIn(line - 5)).toMatchObject({ height: line - 5, bIns: 0 })
  // The second line would show about 3 px above the bottom inset. Nobody can read that, so the
  // inset grows to the top of that line: 4.8 + 3 = 7.8 px where no space parts the paragraphs.
  expect(shownIn(line + 3, text + p('three')).bIns).toBeGreaterThan(4.8)
  // Empty paragraphs at the end don't count as text to be kept whole.
  expect(shownIn(both - 5, text + p('')).height).toBe(both - 5)
})

it('has lines on the page’s grid where the box has room for them', () => {
  const linesIn = (height: number) => {
    // A pitch of 600 twips is 40 px, so two lines on the grid need 80 px.
    const grid = '<w:sectPr><w:docGrid w:type="lines" w:linePitch="600"/></w:sectPr>'
    const box = `<v:textbox><w:txbxContent>${p('one') + p('two')}</w:txbxContent></v:textbox>`
    const body = `<w:p><w:r><w:pict><v:rect style="width:96px;height:${height}px">${box}</v:rect></w:pict></w:r></w:p>`
    const [shape] = rootPart(convertBody(body + grid), 'edit_area').content![0]!.content!
    const { height: line, isLeast } = shape!.content![0]!.content![0]!.attrs!.lineBox as LineBox
    return { line, isLeast }
  }
  // Below the top inset, 100 px leave 95.2, enough for the 80. A box of 60 px leaves 55.2, so its
  // lines leave the grid: `isLeast` becomes false.
  expect(linesIn(100)).toEqual({ line: 40, isLeast: true })
  expect(linesIn(60).isLeast).toBe(false)
})

it('keeps the last line of a table that is a little higher than its box', () => {
  const row = `<w:tr><w:tc>${p('word')}</w:tc></w:tr>`
  const table = `<w:tbl>${row.repeat(20)}</w:tbl>`
  // Includes both insets of 4.8 px. The table itself needs only the upper one and 1 px for its
  // last line, which is 3.8 px less than `whole`.
  const whole = heightOf(1, table)
  expect(heightOf(whole - 15, table, '')).toBeGreaterThan(whole - 15)
  // The room below the text gives way first.
  const { height, box } = boxOf(whole - 3, table, '')
  // The stored height is 0.8 px more than the table needs, and that is what remains as bottom
  // inset.
  expect(height).toBe(whole - 3)
  expect(box.attrs?.bIns).toBeLessThan(1.9)
  // What its author saw cut off stays so.
  expect(heightOf(whole / 2, table, '')).toBe(whole / 2)
})

it('is as high as a text with lines around it and the space below that', () => {
  const border = '<w:pBdr><w:top w:val="single" w:sz="8"/></w:pBdr>'
  const framed = (after: number) =>
    heightOf(1, p('word', `${border}<w:spacing w:after="${after}"/>`))
  // 300 twips are 20 px. The border is in both heights and cancels out.
  expect(framed(300) - framed(0)).toBeCloseTo(20, 0)
})

it('draws text smaller that would lose its first line at the top of a box', () => {
  const sizeOf = (anchor: string, text: string, font = 'Georgia', below = '') => {
    // `w:sz` counts half points, so 36 is the size of 18 that the tests expect where letters stay
    // as they are.
    const run = `<w:p><w:pPr><w:spacing w:after="0"/></w:pPr><w:r><w:rPr><w:rFonts w:ascii="${font}"/><w:sz w:val="36"/></w:rPr><w:t>${text}</w:t></w:r></w:p>`
    const box = `<v:textbox inset="0,0,0,0"><w:txbxContent>${run}${below}</w:txbxContent></v:textbox>`
    // The long text is a little wider.
    const width = font === 'Georgia' ? 372 : 340
    const look = `width:${width}px;height:30px;v-text-anchor:${anchor}`
    const body = `<w:p><w:r><w:pict><v:rect style="${look}">${box}</v:rect></w:pict></w:r></w:p>`
    const [shape] = rootPart(convertBody(body), 'edit_area').content![0]!.content as NodeJson[]
    const [letters] = shape!.content![0]!.content![0]!.content!
    return letters!.marks!.find(({ _ }) => _ === 'font_size')!.value
  }
  expect(sizeOf('bottom', 'The people of the town had not seen it')).toBeLessThan(18)
  // In a font that the device has, the author saw two lines, too.
  expect(sizeOf('bottom', 'The people of the town had not seen it', 'Times New Roman')).toBe(18)
  // This text already fits on one line.
  expect(sizeOf('bottom', 'The people of the town')).toBe(18)
  expect(sizeOf('middle', 'The people of the town', 'Georgia', '<w:p/>')).toBe(18)
  // Text much too long for the box isn't drawn smaller at all.
  expect(sizeOf('bottom', 'The people of the town had not seen it'.repeat(5))).toBe(18)
})

it('keeps a line whole in the half of its height that a diamond has for text', () => {
  // The exact line is 16 px high and the space after it 13.3 px. These 29.3 px fit below the top
  // inset of the full 40 px, but not in the 20 px within the outline, so the text is anchored at
  // the top.
  const text = p('Ready?', '<w:spacing w:after="200" w:line="240" w:lineRule="exact"/>')
  const shape = `<wps:wsp><wps:spPr><a:prstGeom prst="diamond"/></wps:spPr><wps:txbx><w:txbxContent>${text}</w:txbxContent></wps:txbx><wps:bodyPr anchor="ctr"/></wps:wsp>`
  const size = `<wp:extent cx="${270 * 9525}" cy="${40 * 9525}"/>`
  const inline = `<wp:inline>${size}<a:graphic><a:graphicData>${shape}</a:graphicData></a:graphic></wp:inline>`
  const payload = convertBody(`<w:p><w:r><w:drawing>${inline}</w:drawing></w:r></w:p>`)
  const { attrs, content } = findShape(rootPart(payload, 'edit_area'))!
  const { anchor, tIns, bIns } = content![0]!.attrs as Record<string, number>
  // The insets change, but the diamond keeps its height.
  expect([anchor, (attrs!.config as { height: number }).height]).toEqual(['t', 40])
  // The line is 16 px high.
  expect(tIns! + 16 + bIns!).toBeLessThanOrEqual(20)
})

it('cuts through no line at the end of a turned box, which stays as high as it is', () => {
  const upright = heightOf(1, p('word'))
  const box = `<wps:txbx><w:txbxContent>${p('word')}</w:txbxContent></wps:txbx><wps:bodyPr/>`
  // Turned by 90 degrees (`rot` counts 60000ths of one), the box is 5 px too low for its text and
  // its insets.
  const size = `cx="1270000" cy="${Math.round((upright - 5) * 9525)}"`
  const shape = `<wps:wsp><wps:spPr><a:xfrm rot="5400000"><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm></wps:spPr>${box}</wps:wsp>`
  const drawing = `<wp:inline><wp:extent ${size}/><a:graphic><a:graphicData>${shape}</a:graphicData></a:graphic></wp:inline>`
  const body = `<w:p><w:r><w:drawing>${drawing}</w:drawing></w:r></w:p>`
  const [turned] = rootPart(convertBody(body), 'edit_area').content![0]!.content as NodeJson[]
  expect((turned!.attrs!.config as { height: number }).height).toBeCloseTo(upright - 5, 1)
  expect(turned!.content![0]!.attrs!.bIns).toBeLessThan(3)
})

it('shows the first line in boxes of a group that was made lower, whatever follows it', () => {
  const insetsIn = (words: string) => {
    const place = (height: number) =>
      `<a:xfrm><a:off x="0" y="0"/><a:ext cx="914400" cy="${height}"/>`
    const text = `<wps:txbx><w:txbxContent>${p(words)}</w:txbxContent></wps:txbx><wps:bodyPr><a:spAutoFit/></wps:bodyPr>`
    const box = `<wps:wsp><wps:spPr>${place(254_000)}</a:xfrm></wps:spPr>${text}</wps:wsp>`
    const scale = '<a:chOff x="0" y="0"/><a:chExt cx="914400" cy="254000"/></a:xfrm>'
    // The group draws its boxes 15.7 px high instead of 26.7. As it has two, growth of the first
    // could run over the next, so the insets give way although the boxes ask to fit their text.
    const group = `<wpg:wgp><wpg:grpSpPr>${place(150_000)}${scale}</wpg:grpSpPr>${box}${box}</wpg:wgp>`
    const drawing = `<wp:inline><wp:extent cx="914400" cy="150000"/><a:graphic><a:graphicData>${group}</a:graphicData></a:graphic></wp:inline>`
    const body = `<w:p><w:r><w:drawing>${drawing}</w:drawing></w:r></w:p>`
    const [shape] = rootPart(convertBody(body), 'edit_area').content![0]!.content as NodeJson[]
    const { tIns, bIns } = shape!.content![0]!.attrs as { tIns: number; bIns: number }
    return tIns + bIns
  }
  expect(insetsIn('word')).toBeLessThan(2)
  // Of a text with three lines, the later ones are hidden, but the first still gets the room.
  expect(insetsIn('incomprehensible '.repeat(3))).toBeLessThan(2)
})
