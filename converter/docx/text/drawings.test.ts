import { describe, expect, it } from 'vitest'
import { convertBody, p, rootPart, textOf } from '../testing/convert-body.ts'

interface Place {
  readonly from?: string
  /** px */
  readonly left?: number
  readonly top?: number
  readonly behind?: boolean
}

/** A box with `text`, 96 px wide and `height` px high. */
function box(text: string, height: number, { from, left = 0, top = 0, behind }: Place): string {
  const emu = (px: number) => px * 9525
  const size = `cx="${emu(96)}" cy="${emu(height)}"`
  const words = text && `<wps:txbx><w:txbxContent>${text}</w:txbxContent></wps:txbx>`
  return `<w:r><w:drawing><wp:anchor behindDoc="${behind ? 1 : 0}"><wp:positionH relativeFrom="column"><wp:posOffset>${emu(left)}</wp:posOffset></wp:positionH><wp:positionV relativeFrom="${from ?? 'paragraph'}"><wp:posOffset>${emu(top)}</wp:posOffset></wp:positionV><wp:extent ${size}/><wp:wrapNone/><a:graphic><a:graphicData><wps:wsp><wps:spPr><a:xfrm><a:off x="0" y="0"/><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"/></wps:spPr>${words}<wps:bodyPr/></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r>`
}

describe('a drawing beside the text', () => {
  const convert = (drawings: string) => {
    const payload = convertBody(`<w:p>${drawings}<w:r><w:t>text</w:t></w:r></w:p>`)
    return {
      floating: rootPart(payload, 'invisible').content!,
      blocks: rootPart(payload, 'edit_area').content!,
    }
  }
  const kinds = (drawings: string) =>
    convert(drawings).blocks.map(({ content }) => content?.map(({ type }) => type).join(' '))

  it('stands in the line when it is small', () => {
    expect(kinds(box('', 14, { left: 24 }))).toEqual(['shape text'])
  })

  it('has lines of its own when it is high, with those beside it', () => {
    const drawings = box(p('b'), 90, { left: 200 }) + box(p('a'), 90, { left: 50 })
    expect(kinds(drawings)).toEqual(['shape tab shape', 'text'])
    const { blocks } = convert(drawings)
    expect(blocks[0]?.attrs).toMatchObject({ indentFirst: 50, tabStops: [{ pos: 200 }] })
    expect(textOf(blocks)).toBe('a|→b||text|')
  })

  it('is placed on the page when the file says where', () => {
    const { floating, blocks } = convert(box(p('a'), 90, { from: 'page', left: 10, top: 196 }))
    expect(textOf(blocks)).toBe('text|')
    // The text begins an inch from the edges of the page, whose paper is a hair shorter here.
    const config = floating[0]?.attrs?.config as Record<string, number>
    expect(config.alignment).toBe('break')
    expect(Math.round(config.left!)).toBe(106)
    expect(Math.round(config.top!)).toBe(101)
  })

  it('takes the place of the empty lines that it covers', () => {
    const drawing = box(p('a'), 45, { left: 0 })
    const payload = convertBody(`<w:p>${drawing}</w:p>${p(' ').repeat(5)}${p('b')}`)
    // Five lines of 15 px are left of the six.
    expect(textOf(rootPart(payload, 'edit_area').content!)).toBe('a|| | | |b|')
  })

  it('is left out when it only colours the ground', () => {
    expect(kinds(box('', 90, { behind: true }))).toEqual(['text'])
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
  const id = textBox?.content?.[0]?.attrs?.listId
  expect(Object.keys(textBox?.attrs?.listMap as object)).toEqual([id])
})
