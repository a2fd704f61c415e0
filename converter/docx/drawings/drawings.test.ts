/*
 * Builds small DOCX bodies as XML strings, converts them with `convertBody` and checks where
 * anchored drawings end up in the resulting tree of blocks. `box` makes the anchored drawing in
 * these bodies, and `rootPart` or `bodyOf` then picks the blocks to look at. Expectations mostly
 * concern a shape's `config`: its alignment, its offsets in px, its `order` in the stack and the
 * `obstacle` that text keeps clear of. The first cases cover limits on how much is laid out as
 * shapes, later ones the body, headers, footers, table cells and text boxes.
 */
import { describe, expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { cutLongParagraphs } from '../../long-paragraphs.ts'
import { bodyOf, convertBody, p, rootPart, textOf } from '../testing/convert-body.ts'

/**
 * How a box is anchored. What is left out falls back to the defaults in `box`: 96 px wide, at the
 * start of its column and paragraph, in front of the text, with text above and below only.
 */
interface Place {
  readonly from?: string
  /** px */
  readonly left?: number
  readonly top?: number
  readonly width?: number
  readonly behind?: boolean
  readonly wrap?: 'None' | 'TopAndBottom' | 'Square'
  /**
   * Written as `wrapText` whatever `wrap` is; the cases here set it only together with `Square`.
   */
  readonly side?: 'right' | 'largest'
  /**
   * Becomes `relativeHeight`, by which the file says which of two drawings covers the other.
   */
  readonly order?: number
}

/** A box with `text`, `height` px high. */
function box(text: string, height: number, place: Place): string {
  const { from = 'paragraph', left = 0, top = 0, behind, wrap = 'TopAndBottom' } = place
  const { side = 'bothSides', order = 0, width = 96 } = place
  // DOCX gives these lengths in EMU, 914400 to an inch. At 96 px to an inch that makes 9525 for a
  // px, so the default width of 96 is written as 914400.
  const emu = (px: number) => px * 9525
  const size = `cx="${emu(width)}" cy="${emu(height)}"`
  // Without text there is no `wps:txbx` element at all, so the result is a plain rectangle and not
  // an empty text box.
  const words = text && `<wps:txbx><w:txbxContent>${text}</w:txbxContent></wps:txbx>`
  return `<w:r><w:drawing><wp:anchor behindDoc="${behind ? 1 : 0}" relativeHeight="${order}"><wp:positionH relativeFrom="column"><wp:posOffset>${emu(left)}</wp:posOffset></wp:positionH><wp:positionV relativeFrom="${from}"><wp:posOffset>${emu(top)}</wp:posOffset></wp:positionV><wp:extent ${size}/><wp:wrap${wrap} wrapText="${side}"/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"/></wps:spPr>${words}<wps:bodyPr/></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`
}

it('shows as many drawings of one paragraph as a browser can lay out at once, and the text of all', () => {
  const convert = (text: string) => {
    const boxes = box(text, 20, { wrap: 'None' }).repeat(3000)
    return rootPart(convertBody(`<w:p>${boxes}</w:p>${p('end')}`), 'edit_area').content!
  }
  // The bounds are loose, so that the limit can be tuned without touching the test. What matters
  // is that far fewer than the 3000 boxes become shapes of the one paragraph.
  const shown = convert('')[0]!.content!.length
  expect(shown).toBeGreaterThan(800)
  expect(shown).toBeLessThan(1600)
  const nested = `<w:p>${box(p('in'), 20, { wrap: 'None' })}</w:p>`
  // Each outer box now holds a line of text and a paragraph with a second box, so fewer of them
  // fit than of the empty ones above.
  const [paragraph, ...below] = convert(p('text') + nested)
  const inBoxes = paragraph!.content!.length
  expect(inBoxes).toBeGreaterThan(200)
  expect(inBoxes).toBeLessThan(800)
  // A box that isn't shown leaves its text in the blocks below, so the two counts add up to 3000.
  // The next check looks for the innermost text in shown and unshown boxes together: none may be
  // lost or doubled.
  expect(textOf(below).match(/text/g)).toHaveLength(3000 - inBoxes)
  expect(JSON.stringify([paragraph, below]).match(/"in"/g)).toHaveLength(3000)
})

it('has drawings count from where their paragraph goes on on their page', () => {
  const seen = '<w:lastRenderedPageBreak/>'
  const run = (text: string) => `<w:r>${text}</w:r>`
  const [one, two, three] = [1, 2, 3].map(order => box('', 20, { wrap: 'Square', order }))
  const first = `${one}${run('<w:t>One, </w:t>')}`
  const second = `${run(`${seen}<w:t>two</w:t><w:br/>`)}${two}`
  const third = `${run(`${seen}<w:t>three</w:t>`)}${run(seen)}${three}`
  const payload = convertBody(`<w:p>${first}${second}${third}</w:p>`)
  // Changes the payload in place, so it has to run before `rootPart` reads the blocks.
  cutLongParagraphs(payload.content!.data)
  const parts = rootPart(payload, 'edit_area').content!
  const drawn = parts.map(({ content }) => content!.filter(({ type }) => type === 'shape').length)
  expect(parts.map(part => textOf([part]))).toEqual(['|One,|', '||two↵three|'])
  expect(drawn).toEqual([1, 2])
  // Offsets count text but not the two shapes in front of it: 4 is "two" and its line break, 9
  // adds the five letters of "three". The third drawing follows the last page mark, so that page
  // begins behind all the text.
  expect(parts[1]!.attrs!.pageStarts).toEqual([0, 4, 9])
})

it('has a page begin with the same letter behind a number, whose tab stands before all of them', () => {
  const numbering =
    '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>'
  const item = '<w:numPr><w:numId w:val="1"/></w:numPr><w:ind w:left="1440" w:hanging="1440"/>'
  const text = '<w:r><w:t>One,</w:t><w:lastRenderedPageBreak/><w:t>two</w:t></w:r>'
  const partsOf = (drawing: string) => {
    const body = `<w:p><w:pPr>${item}</w:pPr>${text}${drawing}</w:p>`
    const payload = convertBody(body, { numbering })
    cutLongParagraphs(payload.content!.data)
    return rootPart(payload, 'edit_area').content!
  }
  const [whole] = partsOf('')
  // Without a drawing the paragraph stays whole and only notes its page start: the tab after the
  // number and the four characters of "One," make 5.
  expect([textOf([whole!]), whole!.attrs!.pageStarts]).toEqual(['→One,two|', [5]])
  const parts = partsOf(box('', 20, { wrap: 'Square' }))
  // The drawing comes after "two" in the file but stands before it here, at the start of the part
  // that is on its page.
  expect(parts.map(part => textOf([part]))).toEqual(['→One,|', '|two|'])
})

it('shows the text of a table in its place where a browser has too many cells in boxes to lay out', () => {
  const shown = (rows: number) => {
    const cells = `<w:tc>${p('cell')}</w:tc>`.repeat(10)
    const table = `<w:tbl>${`<w:tr>${cells}</w:tr>`.repeat(rows)}</w:tbl>`
    const [paragraph] = rootPart(
      convertBody(`<w:p>${box(table, 200, { wrap: 'None' })}</w:p>${p('end')}`),
      'edit_area',
    ).content!
    return JSON.stringify(paragraph).includes('"type":"shape"')
  }
  // That is 400 cells against 3000. Beyond the limit no shape is left in the first block.
  expect([shown(40), shown(300)]).toEqual([true, false])
})

it('shows all drawings of paragraphs and rows that are laid out one by one', () => {
  const twenty = `<w:p>${box(p('text'), 9, { wrap: 'None' }).repeat(20)}</w:p>`
  const rows = `<w:tr><w:tc>${twenty}</w:tc></w:tr>`.repeat(150)
  const body = convertBody(`${twenty.repeat(50)}<w:tbl>${rows}</w:tbl>`)
  // 50 paragraphs and 150 table rows hold 20 boxes each, 4000 in all. This is more than one
  // paragraph may show in the first test, so the limit must not add up over the whole document.
  expect(JSON.stringify(body).match(/"type":"shape"/g)).toHaveLength(20 * 200)
})

it('shows the boxes of all pages that end within one paragraph', () => {
  // Each box alone holds 1500 paragraphs. With the page break between them neither may use up the
  // room of the other.
  const list = box(p('text').repeat(1500), 900, { wrap: 'None' })
  const pages = convertBody(`<w:p>${list}<w:r><w:br w:type="page"/></w:r>${list}</w:p>`)
  expect(JSON.stringify(pages).match(/"type":"shape"/g)).toHaveLength(2)
})

/**
 * Gives undefined for a missing node, which the cast hides from the type checker. Tests that read
 * a property of the result straight away fail with a TypeError then.
 */
const configOf = (node: NodeJson | undefined) => node?.attrs?.config as Record<string, unknown>

describe('a drawing in the body', () => {
  // The drawings go in front of the word "text" in the same paragraph. As the string is pasted in
  // as it is, a case may also close that paragraph and open another.
  const blocksOf = (drawings: string) =>
    rootPart(convertBody(`<w:p>${drawings}<w:r><w:t>text</w:t></w:r></w:p>`), 'edit_area').content!

  // An obstacle ends where the box does: left 20 and the width of 96 give right 116, top 5 and the
  // height of 90 give bottom 95. A side where no text may stand is moved out to 10000 px, so that
  // no line fits there.
  it.each<[string, Place, object]>([
    [
      'beside it',
      { wrap: 'Square', left: 20, top: 5 },
      { left: 20, top: 5, right: 116, bottom: 95 },
    ],
    ['above and below it', { top: 5 }, { left: -10000, top: 5, right: 10000, bottom: 95 }],
    ['at its right only', { wrap: 'Square', side: 'right' }, { left: -10000, right: 96 }],
    [
      'at the larger side',
      { wrap: 'Square', side: 'largest', left: 400 },
      { left: 400, right: 10000 },
    ],
  ])('stands at its place, with the text %s', (_case, place, obstacle) => {
    const [paragraph, ...others] = blocksOf(box('', 90, place))
    expect(others).toEqual([])
    expect(paragraph?.content?.map(({ type }) => type)).toEqual(['shape', 'text'])
    const { left = 0, top = 0 } = place
    const config = { alignment: 'over', left, top, obstacle }
    expect(configOf(paragraph?.content?.[0])).toMatchObject(config)
  })

  it.each<[string, Place, object]>([
    ['over text', { wrap: 'None', left: 5, top: -7 }, { alignment: 'over', left: 5, top: -7 }],
    [
      'over its page',
      { wrap: 'None', from: 'page', top: 300 },
      { alignment: 'over-page', top: 300 },
    ],
  ])('takes no room %s', (_case, place, config) => {
    const found = configOf(blocksOf(box('', 900, place))[0]?.content?.[0])
    expect(found).toMatchObject(config)
    expect(found).not.toHaveProperty('obstacle')
  })

  it('covers others as the file says, whatever their paragraphs', () => {
    const place: Place = { wrap: 'None' }
    const drawings =
      box('', 9, { ...place, order: 7 }) +
      box('', 9, { ...place, order: 5 }) +
      box('', 9, { ...place, order: 6, behind: true })
    const orders = blocksOf(drawings)[0]!
      .content!.slice(0, 3)
      .map(node => configOf(node).order)
    // The shapes come sorted by the file's order, 5, 6, 7, and not as they were written. The one
    // behind the text keeps its place in the middle of the list, but its own `order` turns
    // negative.
    expect(orders).toEqual([5, expect.any(Number), 7])
    expect(orders[1]).toBeLessThan(0)
  })

  it('stands on the page after a break that comes before it', () => {
    const drawing = box('', 90, { wrap: 'None', from: 'page', top: 300 })
    const blocks = blocksOf(`<w:r><w:t>a</w:t><w:br w:type="page"/></w:r>${drawing}`)
    expect(blocks.map(({ type }) => type)).toEqual(['paragraph', 'page_break', 'paragraph'])
    expect(blocks[2]?.content?.map(({ type }) => type)).toEqual(['shape', 'text'])
  })

  it('lies behind no text that flows around it', () => {
    const behind = (wrap: Place['wrap']) =>
      configOf(blocksOf(box('', 9, { wrap, behind: true }))[0]?.content?.[0])
    // A drawing that text flows around loses its `behindDoc`: its order is 0, not negative. Only
    // without wrapping does it go behind.
    expect(behind('Square')).toMatchObject({ order: 0, obstacle: { right: 96 } })
    expect(behind('None').order).toBeLessThan(0)
  })

  it('has the text below it after a break that asks for that', () => {
    const drawing = box('', 90, { wrap: 'Square' })
    const [paragraph] = blocksOf(`${drawing}<w:r><w:br w:clear="all"/></w:r>`)
    expect(paragraph?.content?.map(({ type }) => type)).toEqual(['shape', 'text'])
    // In the drawing's own paragraph the break vanishes, and the obstacle is widened to both sides
    // instead. In a later paragraph, as below, the break stays as a node with `goesBelow`.
    expect(configOf(paragraph?.content?.[0]).obstacle).toMatchObject({ left: -10000, right: 10000 })
    const [, next] = blocksOf(`${drawing}</w:p><w:p><w:r><w:br w:clear="all"/></w:r>`)
    expect(next?.content?.[0]).toMatchObject({ type: 'hard_break', attrs: { goesBelow: true } })
  })
})

describe('a header', () => {
  const section =
    '<w:sectPr><w:headerReference w:type="default" r:id="header1"/><w:pgMar w:header="900"/></w:sectPr>'
  const headerOf = (header1: string) => {
    const payload = convertBody(p('body') + section, { headers: { header1 } })
    const headers = rootPart(payload, 'page_decorate').content!
    const body = textOf(rootPart(payload, 'edit_area').content!)
    const header = headers.find(({ attrs }) => attrs?.type === 'normal')!.content!
    return { header, body, sections: rootPart(payload, 'page_decorate').attrs!.sections }
  }

  it('has its text beside a logo, and both as far from the edge as in the file', () => {
    // The logo spans from 10 px above its paragraph to 30 px below its start. That is further than
    // the first line reaches, so the second paragraph needs the indent too.
    const logo = box('', 40, { wrap: 'Square', top: -10 })
    const [first, second] = headerOf(`<w:p>${logo}<w:r><w:t>a</w:t></w:r></w:p>${p('b')}`).header
    // 60 px, of which the engine itself keeps 11, and the usual paper 1: it is as much lower than the file’s
    expect(first?.attrs).toMatchObject({ indentLeft: 96, indentFirst: 96, paddingTop: 48 })
    expect(configOf(first?.content?.[0])).toMatchObject({ alignment: 'over', top: 38 })
    expect(second?.attrs).toMatchObject({ indentLeft: 96 })
  })

  it('has the text of the page keep clear of a logo that reaches below it', () => {
    const reachOf = (height: number) => {
      const logo = box('', height, { wrap: 'Square' })
      const { header } = headerOf(`<w:p>${logo}<w:r><w:t>a</w:t></w:r></w:p>`)
      return configOf(header[0]?.content?.[0])
    }
    // `placeByPage` compares the logo's lower end with the top of the page's text. If it reaches
    // at least `leastReach` px further, it is placed by the page and remains an obstacle; the logo
    // of 30 px falls short and loses its obstacle.
    expect(reachOf(90)).toMatchObject({
      alignment: 'over-page',
      top: 59.24,
      obstacle: { top: 59.24 },
    })
    expect(reachOf(30)).toMatchObject({ alignment: 'over', obstacle: undefined })
  })

  it('has its text over a banner that leaves no room beside itself', () => {
    // Less than `leastRoom`, 96 px, is left at either side, so `HeaderRoom` sets no indent and the
    // words run over the banner, which has to lie behind them.
    const banner = box('', 60, { wrap: 'Square', width: 600 })
    const [first] = headerOf(`<w:p>${banner}<w:r><w:t>a</w:t></w:r></w:p>`).header
    expect(first?.attrs?.indentLeft ?? 0).toBe(0)
    expect(configOf(first?.content?.[0]).order).toBeLessThan(0)
  })

  it('has banners that reach into the margins at their place, above its text', () => {
    const place = { wrap: 'TopAndBottom', from: 'page', left: -96, width: 816 } as const
    const banner = `<w:p>${box('', 100, place)}<w:r><w:t>a</w:t></w:r></w:p>`
    const [first, second] = headerOf(banner).header
    // `stackRows` moves the banner's left edge from -96 to 0, as it is wider than the text, and
    // keeps the difference as `shift`. `shifted` adds that to the left padding and takes it from
    // the right, so the room in the line stays the same.
    expect(configOf(first?.content?.[0])).toMatchObject({ paddingLeft: -96, paddingRight: 96 })
    expect([first?.attrs?.paddingTop, textOf([second!])]).toEqual([0, 'a|'])
  })

  it('begins the text when it is higher than half of it', () => {
    const { header, body, sections } = headerOf(p('a').repeat(40))
    // The header keeps one empty paragraph, while its 40 paragraphs become blocks 0 to 39 of the
    // body. The text proper therefore starts a section of its own at block 40.
    expect(textOf(header)).toBe('|')
    expect(body).toBe(`${'a|'.repeat(40)}body|`)
    // Where the header would begin, on the first page alone
    expect(sections).toMatchObject([{ block: 0, margins: { top: 59.24 } }, { block: 40 }])
    expect(sections).not.toHaveProperty('[1].margins.top')
  })
})

it('has the banner of a footer at its place of the page, however low that is', () => {
  const place = { wrap: 'TopAndBottom', from: 'page', left: -96, top: 980, width: 816 } as const
  const section =
    '<w:sectPr><w:footerReference w:type="default" r:id="foot"/><w:pgMar w:footer="700"/></w:sectPr>'
  const footers = { foot: `<w:p>${box('', 76, place)}</w:p>` }
  const { content } = rootPart(convertBody(p('body') + section, { footers }), 'page_decorate')
  const footer = content!.find(({ type, attrs }) => type === 'footer' && attrs?.type === 'normal')
  const banner = configOf(footer!.content![0]!.content![0])
  // Unlike the header's banner above, this one gets its place from the page and no padding: `left`
  // itself is -96.
  expect(banner).toMatchObject({ alignment: 'over-page', left: -96, top: 980 })
})

it('counts from the top of its cell where it would from that of the page', () => {
  const emblem = `<w:p>${box('', 20, { wrap: 'None', from: 'page', top: 5 })}</w:p>`
  const line = p('a', '<w:spacing w:line="300" w:lineRule="exact"/>')
  const [, table] = bodyOf(`<w:tbl><w:tr><w:tc>${line.repeat(3)}${emblem}</w:tc></w:tr></w:tbl>`)
  const { content } = table!.content![0]!.content![0]!
  // 300 twips are 20 px, so the three exact lines above put the emblem's paragraph 60 px down in
  // the cell. To stand 5 px below the cell's top it needs an offset of -55.
  expect(configOf(content![3]!.content![0])).toMatchObject({ alignment: 'over', top: 5 - 3 * 20 })
})

it('makes a link of a picture inside one', () => {
  const linked = `<w:hyperlink r:id="link">${box('', 14, {})}</w:hyperlink>`
  const payload = convertBody(`<w:p>${linked}</w:p>`, { links: { link: 'https://example.org/' } })
  const [line] = rootPart(payload, 'edit_area').content!
  expect(line?.content?.[0]?.marks).toEqual([{ _: 'link', href: 'https://example.org/' }])
})

it('bends letters in their own font and size', () => {
  const look = '<w:rFonts w:ascii="Courier New"/><w:sz w:val="60"/>'
  const bent = box(p('Fair', '', look), 300, { width: 300 }).replace(
    '<wps:bodyPr/>',
    '<wps:bodyPr><a:prstTxWarp prst="textArchUp"/></wps:bodyPr>',
  )
  const [line] = rootPart(convertBody(`<w:p>${bent}</w:p>`), 'edit_area').content!
  const drawn = String(configOf(line!.content![0]).file_id)
  expect(drawn).toContain('Courier New')
  // px, of letters that are written in 100
  const [, a, b] = /matrix\((\S+) (\S+)/.exec(drawn)!.map(Number)
  // The first two numbers of the matrix give its scale, whatever the angle of the letter. `w:sz`
  // counts half points: 60 are 30 pt, or 40 px, which is a scale of 0.4 for letters of 100 px.
  expect(Math.hypot(a!, b!) * 100).toBeCloseTo(40, 0)
})

it('gives a text box the lists in it', () => {
  const numbering =
    '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>'
  const item = p('a', '<w:numPr><w:numId w:val="1"/></w:numPr>')
  const payload = convertBody(`<w:p>${box(item, 90, {})}</w:p>`, { numbering })
  const [line] = rootPart(payload, 'edit_area').content!
  const textBox = line?.content?.[0]?.content?.[0]
  const id = textBox?.content?.[0]?.attrs?.listId
  // The paragraph's list must be in the map of the text box that holds it, and no other list with
  // it.
  expect(Object.keys(textBox?.attrs?.listMap as object)).toEqual([id])
})

it('stands above a picture in the lines of its paragraph, and below the margin of its cell', () => {
  const inline =
    '<w:r><w:pict><v:shape style="width:90pt;height:30pt"><v:imagedata/></v:shape></w:pict></w:r>'
  const logo = box('', 20, { wrap: 'None', top: 5 })
  const margin = '<w:tcPr><w:tcMar><w:top w:w="300"/></w:tcMar></w:tcPr>'
  const table = (content: string) =>
    `<w:tbl><w:tr><w:tc>${margin}<w:p>${content}</w:p></w:tc></w:tr></w:tbl>`
  // Hides the outer `configOf` within this test. It takes the second block, the table, and goes
  // down through row, cell and paragraph to the first node there.
  const configOf = (content: string) => {
    const [, found] = rootPart(convertBody(table(content)), 'edit_area').content!
    return found!.content![0]!.content![0]!.content![0]!.content![0]!.attrs!.config
  }
  // The margin of 300 twips is 20 px, which with the offset of 5 makes 25. Only the picture in the
  // line raises the order from 0 to 1.
  expect(configOf(logo + inline)).toMatchObject({ top: 25, order: 1 })
  expect(configOf(logo)).toMatchObject({ top: 25, order: 0 })
})

it('counts from the text where a header is higher than the margin above it', () => {
  const topBelow = (header: string) => {
    const section = '<w:sectPr><w:headerReference w:type="default" r:id="head"/></w:sectPr>'
    const body = `<w:p>${box('', 20, { wrap: 'None', from: 'margin' })}</w:p>${section}`
    const [paragraph] = rootPart(convertBody(body, { headers: { head: header } }), 'edit_area')
      .content!
    return (paragraph!.content![0]!.attrs!.config as { top: number }).top
  }
  const usual = topBelow(p('a'))
  const line = '<w:spacing w:line="300" w:lineRule="exact"/>'
  // `usual` is taken from both sides and cancels out. What is checked is a top of 287.25 px, to
  // within half a px: 47.25 and twelve lines of 20.
  expect(topBelow(p('a', line).repeat(12)) - usual).toBeCloseTo(47.25 + 12 * 20 - usual, 0)
  // What floats in it takes none of its lines.
  expect(topBelow(`<w:p>${box('', 300, { wrap: 'None' })}</w:p>`)).toBe(usual)
})

it('has the line below a paragraph end with its text, above drawings that stand lower and beside others', () => {
  const rule = '<w:pPr><w:pBdr><w:bottom w:val="single" w:sz="8"/></w:pBdr></w:pPr>'
  const ruled = (top: number, left: number) => {
    const drawing = box('', 100, { top, left, wrap: 'Square' })
    return bodyOf(`<w:p>${rule}${drawing}<w:r><w:t>Title</w:t></w:r></w:p>${p('text')}`)
  }
  // The border comes out as a table around the title. A drawing that begins beside the title is
  // inside that table; one that begins 60 px down is below the text and has to be outside, or the
  // line would be drawn under it.
  const holdsShape = (top: number) =>
    JSON.stringify(ruled(top, 0).find(({ type }) => type === 'table')).includes('"shape"')
  expect([holdsShape(0), holdsShape(60)]).toEqual([true, false])
  // At 300 px from the left the drawing has a paragraph of its own outside the table, so
  // `keepWithNext` has to tie it to the block that follows.
  const beside = ruled(0, 300).find(({ content }) => content?.[0]?.type === 'shape')
  expect(beside!.attrs!.keepWithNext).toBe(true)
  expect(configOf(beside!.content![0])).toMatchObject({ left: 300, obstacle: { left: 300 } })
})
