/*
 * Builds small pieces of Word markup, converts them and checks where drawings and their text end
 * up. `box` writes the XML of an anchored shape from px values, `convertBody` turns the body
 * around it into a document, and the expectations read that document's parts by name: `edit_area`
 * for the body, `invisible` for what is placed on a page, `page_decorate` for headers. The tests
 * share builders but no state, as each converts markup of its own.
 */
import { describe, expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { convertBody, p, rootPart, textOf } from '../testing/convert-body.ts'

/**
 * What is left out falls back to the defaults in `box`: at the paragraph's own corner, before the
 * text, with lines above and below it.
 */
interface Place {
  /**
   * Goes into the vertical position alone; the horizontal one counts from the column in any case.
   */
  readonly from?: string
  /** px */
  readonly left?: number
  readonly top?: number
  readonly behind?: boolean
  readonly wrap?: 'None' | 'TopAndBottom' | 'Square'
}

/** A box with `text`, 96 px wide and `height` px high. */
function box(text: string, height: number, place: Place): string {
  const { from = 'paragraph', left = 0, top = 0, behind, wrap = 'TopAndBottom' } = place
  // 914400 EMU make an inch and 96 px do, too, so a px is 9525 of them.
  const emu = (px: number) => px * 9525
  const size = `cx="${emu(96)}" cy="${emu(height)}"`
  // Without text this is the empty string, so the shape has no text box at all rather than an
  // empty one.
  const words = text && `<wps:txbx><w:txbxContent>${text}</w:txbxContent></wps:txbx>`
  return `<w:r><w:drawing><wp:anchor behindDoc="${behind ? 1 : 0}"><wp:positionH relativeFrom="column"><wp:posOffset>${emu(left)}</wp:posOffset></wp:positionH><wp:positionV relativeFrom="${from}"><wp:posOffset>${emu(top)}</wp:posOffset></wp:positionV><wp:extent ${size}/><wp:wrap${wrap}/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"/></wps:spPr>${words}<wps:bodyPr/></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`
}

/**
 * A missing node gives undefined in spite of the type, so an expectation about it fails instead of
 * passing unseen.
 */
const configOf = (node: NodeJson | undefined) => node?.attrs?.config as Record<string, unknown>

describe('a drawing beside the text', () => {
  // This needs the space behind `<w:t`. Were it not in what `p` writes, `replace` would change
  // nothing and no page would be noted.
  const noted = p('a').replace('<w:t ', '<w:lastRenderedPageBreak/><w:t ')
  /** px */
  const pageHeight = 864
  const convert = (drawings: string, after = '') => {
    const payload = convertBody(`<w:p>${drawings}<w:r><w:t>text</w:t></w:r></w:p>${after}`)
    return {
      floating: rootPart(payload, 'invisible').content!,
      blocks: rootPart(payload, 'edit_area').content!,
    }
  }
  // One string for each block, so a drawing that is parted from its text shows as an item of its
  // own.
  const kinds = (drawings: string) =>
    convert(drawings).blocks.map(({ content }) => content?.map(({ type }) => type).join(' '))

  it('stands in the line when it is small', () => {
    expect(kinds(box('', 14, { left: 24, wrap: 'Square' }))).toEqual(['shape text'])
  })

  it('has lines of its own when it is high, with those beside it', () => {
    // The right one comes first in the file, so the order checked below has to come from `left`.
    const drawings = box(p('b'), 90, { left: 200 }) + box(p('a'), 90, { left: 50 })
    expect(kinds(drawings)).toEqual(['shape tab shape', 'text'])
    const { blocks } = convert(drawings)
    // The leftmost box sets the indent, and the next one is reached by a tab to its own `left`.
    expect(blocks[0]?.attrs).toMatchObject({ indentFirst: 50, tabStops: [{ pos: 200 }] })
    // Each box ends its own paragraph with a bar, and the line around them adds one more, hence
    // two bars after `b`.
    expect(textOf(blocks)).toBe('a|→b||text|')
  })

  it('has the text above it that fits there', () => {
    // `b` stands behind the anchor's paragraph in the file, yet it goes above the box, which
    // begins 40 px down.
    const { blocks } = convert(box(p('box'), 90, { top: 40 }), p('b') + p('c'))
    expect(textOf(blocks)).toBe('text|b|box||c|')
    // What two lines leave of the 40 px.
    expect(Number(blocks[2]?.attrs?.paddingTop)).toBeCloseTo(13, 0)
  })

  it('is placed on the page when the file says where', () => {
    const { floating, blocks } = convert(box(p('a'), 90, { from: 'page', left: 10, top: 196 }))
    expect(textOf(blocks)).toBe('text|')
    // The text begins an inch from the edges of the page, whose paper is a hair shorter here.
    const config = configOf(floating[0])
    expect(config.alignment).toBe('break')
    expect(Math.round(Number(config.left))).toBe(106)
    // 196 px from the page's edge less an inch of 96 px would be 100; the shorter paper accounts
    // for the last px.
    expect(Math.round(Number(config.top))).toBe(101)
  })

  // The last item lists the pages expected, counted from zero; an empty list means that nothing is
  // placed on a page. With 200 noted paragraphs it is 199, so the first note adds no page.
  it.each([
    ['stays with its text where nobody knows on which page that is', p('a').repeat(200), []],
    ['is placed on the page that the last drawing of the file noted', noted.repeat(200), [199]],
    ['is placed on the page after a break', p('a') + p('a', '<w:pageBreakBefore/>'), [1]],
  ])('%s', (_fact, before, pages) => {
    const drawing = `<w:p>${box(p('b'), 90, { from: 'page', top: 196 })}</w:p>`
    const floating = rootPart(convertBody(before + drawing), 'invisible').content!
    // Tops run on from page to page. About 100 px into the second page is 964, and 964 / 864
    // rounds down to 1.
    expect(floating.map(node => Math.floor(Number(configOf(node).top) / pageHeight))).toEqual(pages)
  })

  // The box in the margin is 96 px wide, so from -97 it ends 1 px before the column and needs no
  // room in spite of its square wrap.
  it.each<[string, Place, object]>([
    ['over text', { wrap: 'None', left: 5, top: -7 }, { alignment: 'over', left: 5, top: -7 }],
    ['behind it', { wrap: 'None', behind: true }, { alignment: 'over', order: -1 }],
    [
      'over its page',
      { wrap: 'None', from: 'page', top: 300 },
      { alignment: 'over-page', top: 300 },
    ],
    ['in the margin', { wrap: 'Square', left: -97 }, { alignment: 'over', left: -97 }],
  ])('takes no room %s', (_case, place, config) => {
    // At 900 px the box is far higher than those that get lines of their own above, so it stays in
    // the line because of its place alone.
    const { blocks } = convert(box('', 900, place))
    expect(blocks.map(({ content }) => content?.map(({ type }) => type))).toEqual([
      ['shape', 'text'],
    ])
    expect(configOf(blocks[0]?.content?.[0])).toMatchObject(config)
  })
})

describe('a header', () => {
  // 900 twips are 60 px, the distance that the padding below is worked out from.
  const section =
    '<w:sectPr><w:headerReference w:type="default" r:id="header1"/><w:pgMar w:header="900"/></w:sectPr>'
  const headerOf = (header1: string) => {
    const payload = convertBody(p('body') + section, { headers: { header1 } })
    const headers = rootPart(payload, 'page_decorate').content!
    const body = textOf(rootPart(payload, 'edit_area').content!)
    return { header: headers.find(({ attrs }) => attrs?.type === 'normal')!.content!, body }
  }

  it('has its text beside a logo, and both as far from the edge as in the file', () => {
    const logo = box('', 60, { wrap: 'Square', top: -10 })
    const [first, second] = headerOf(`<w:p>${logo}<w:r><w:t>a</w:t></w:r></w:p>${p('b')}`).header
    // 60 px, of which the engine itself keeps 11
    expect(first?.attrs).toMatchObject({ indentLeft: 96, indentFirst: 96, paddingTop: 49 })
    // The logo's own -10 px are added to the 49 px of padding, which makes 39.
    expect(configOf(first?.content?.[0])).toMatchObject({ alignment: 'over', top: 39 })
    // The 60 px logo reaches down beside the second paragraph, so that one is indented as well.
    expect(second?.attrs).toMatchObject({ indentLeft: 96 })
  })

  // The header keeps one empty paragraph, while its forty lines stand before the body's text.
  it('begins the text when it is higher than half of it', () => {
    const { header, body } = headerOf(p('a').repeat(40))
    expect(textOf(header)).toBe('|')
    expect(body).toBe(`${'a|'.repeat(40)}body|`)
  })
})

it('makes a link of a picture inside one', () => {
  const linked = `<w:hyperlink r:id="link">${box('', 14, {})}</w:hyperlink>`
  const payload = convertBody(`<w:p>${linked}</w:p>`, { links: { link: 'https://example.org/' } })
  const [line] = rootPart(payload, 'edit_area').content!
  expect(line?.content?.[0]?.marks).toEqual([{ _: 'link', href: 'https://example.org/' }])
})

it('gives a text box the lists in it', () => {
  const numbering =
    '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>'
  const item = p('a', '<w:numPr><w:numId w:val="1"/></w:numPr>')
  const payload = convertBody(`<w:p>${box(item, 90, {})}</w:p>`, { numbering })
  const [line] = rootPart(payload, 'edit_area').content!
  const textBox = line?.content?.[0]?.content?.[0]
  // The box has to carry the list that its paragraph names, and no other, in a map of its own.
  const id = textBox?.content?.[0]?.attrs?.listId
  expect(Object.keys(textBox?.attrs?.listMap as object)).toEqual([id])
})
