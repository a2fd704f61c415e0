import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { rootPart, textOf } from '../../docx/testing/convert-body.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

const documentOf = async (inside: string, attributes = '') => {
  const shape = `<draw:custom-shape ${attributes} draw:style-name="G" svg:width="4in" svg:height="1in">${inside}</draw:custom-shape>`
  const bytes = makeOdf('text', {
    content: `<text:p>${shape}</text:p>`,
    styles:
      '<style:style style:name="M" style:family="paragraph"><style:paragraph-properties fo:margin-bottom="1in"/></style:style><style:style style:name="G" style:family="graphic"><style:graphic-properties draw:fill="solid" draw:fill-color="#0070c0" draw:auto-grow-height="true" fo:min-height="0in" fo:padding-top="3pt"/></style:style>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  return JSON.stringify(file.readXml('word/document.xml'))
}

it('keeps the table in a shape', async () => {
  const cell = '<loext:table-cell><text:p>x</text:p></loext:table-cell>'
  const drawn = await documentOf(
    `<loext:table><loext:table-column/><loext:table-row>${cell}${cell}</loext:table-row></loext:table>`,
  )
  expect(drawn.match(/"name":"w:tc"/g)).toHaveLength(2)
})

it('ends the text of a shape with its last line, whatever room its paragraph leaves', async () => {
  const drawn = await documentOf(
    '<text:p text:style-name="M">a</text:p><text:p text:style-name="M">b</text:p>',
  )
  // The paragraph that holds it, then its own two
  expect([...drawn.matchAll(/"w:after":"(\d+)"/g)].map(([, after]) => after)).toEqual([
    '0',
    '1440',
    '0',
  ])
})

it('bends lettering as its shape says, in the colour of that', async () => {
  const drawn = await documentOf(
    '<text:p>Fair</text:p><draw:enhanced-geometry draw:type="fontwork-arch-up-curve" draw:text-path="true"/>',
  )
  expect(drawn).toContain('"prst":"textCanUp"')
  expect(drawn).toContain('"name":"w:color","attributes":{"w:val":"0070c0"}')
  // The shape names no width for its line.
  expect(drawn).toContain('"name":"w14:textOutline","attributes":{"w":"9525"')
})

it.each([
  ['leans', 30, [0, 0]],
  // That of what is seen: the middle stays where it is.
  ['lies on its side', 90, [1.5, -1.5]],
])('anchors a shape that %s at its place before it was turned', async (_, degrees, [x, y]) => {
  const middle = 'translate (-2in -0.5in)'
  const turn = `${middle} rotate (${(degrees * Math.PI) / 180}) translate (2in 0.5in)`
  const drawn = await documentOf('<text:p/>', `draw:transform="${turn}"`)
  const offsets = [...drawn.matchAll(/"wp:posOffset","attributes":{},"children":\["(-?\d+)"/g)]
  expect(offsets.map(([, offset]) => Number(offset) / 914_400)).toEqual([x, y])
})

it('has the box of a caption be as high as its text, however high it was stored', async () => {
  const drawn = await documentOf(
    '<text:p>Figure 1</text:p><draw:enhanced-geometry draw:type="ooxml-rect"/>',
  )
  expect(drawn).toContain('"name":"a:spAutoFit","attributes":{"growing sides":"down"}')
  expect(drawn).toContain(`"cy":"${3 * 12_700}"`)
})

it('fills shapes that hold a text box like others, not like frames', async () => {
  const style = (name: string, parent: string, look: string) =>
    `<style:style style:name="${name}" style:parent-style-name="${parent}" style:family="graphic"><style:graphic-properties ${look}/></style:style>`
  const bytes = makeOdf('text', {
    content:
      '<text:p><draw:custom-shape draw:style-name="G" svg:width="1in" svg:height="1in"/></text:p>',
    styles:
      style('Frame', '', 'draw:fill="none"') + style('G', 'Frame', 'draw:fill-color="#00aa00"'),
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  expect(JSON.stringify(file.readXml('word/document.xml'))).toContain('"val":"00aa00"')
})

it.each([
  ['without more words', '', '1'],
  ['over it', 'style:run-through="foreground"', '0'],
  ['below it', 'style:run-through="background"', '1'],
])('has a frame that text runs through %s lie over or below that', async (_, layer, isBehind) => {
  const bytes = makeOdf('text', {
    content:
      '<text:p><draw:frame draw:style-name="G" text:anchor-type="paragraph" svg:width="1in" svg:height="1in"><draw:text-box/></draw:frame></text:p>',
    styles: `<style:style style:name="G" style:family="graphic"><style:graphic-properties style:wrap="run-through" ${layer}/></style:style>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  expect(JSON.stringify(file.readXml('word/document.xml'))).toContain(`"behindDoc":"${isBehind}"`)
})

it('leaves the ground of a frame out that nobody sees', async () => {
  const look =
    'draw:fill="solid" draw:fill-color="#00aa00" fo:background-color="transparent" style:background-transparency="100%"'
  const bytes = makeOdf('text', {
    content:
      '<text:p><draw:frame draw:style-name="G" svg:width="1in" svg:height="1in"><draw:text-box/></draw:frame></text:p>',
    styles: `<style:style style:name="G" style:family="graphic"><style:graphic-properties ${look}/></style:style>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  expect(JSON.stringify(file.readXml('word/document.xml'))).not.toContain('00aa00')
})

it.each([
  ['a frame without a colour', '', 'text:anchor-type="char"', ['ffffff']],
  [
    'one that is to be seen through',
    'style:background-transparency="100%"',
    'text:anchor-type="char"',
    [],
  ],
  ['one in a line, which may have a ground', '', 'text:anchor-type="as-char"', []],
  ['one in a yellow paragraph', '', 'text:anchor-type="char"', ['ffff00'], 'P'],
  ['one whose look is based on no style', '', 'text:anchor-type="char"', [], '', ''],
])('has the colour of what is behind %s', async (...row) => {
  const [, look, anchor, colors, paragraph = '', parent = 'Graphics'] = row
  const bytes = makeOdf('text', {
    content: `<text:p text:style-name="${paragraph}"><draw:frame draw:style-name="G" ${anchor} svg:width="1in" svg:height="1in"><draw:text-box/></draw:frame></text:p>`,
    styles: `<style:style style:name="P" style:family="paragraph"><style:paragraph-properties fo:background-color="#ffff00"/></style:style><style:style style:name="G" style:family="graphic" style:parent-style-name="${parent}"><style:graphic-properties draw:fill="none" ${look}/></style:style>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const drawn = JSON.stringify(file.readXml('word/document.xml'))
  const fills = drawn.matchAll(
    /"a:solidFill","attributes":{},"children":\[{"name":"a:srgbClr","attributes":{"val":"(\w+)"/g,
  )
  expect(Array.from(fills, ([, color]) => color)).toEqual(colors)
})

it('leaves a linked picture at its place', async () => {
  const frame =
    '<draw:frame text:anchor-type="as-char" svg:width="1in" svg:height="1in"><draw:text-box/></draw:frame>'
  const content = `<text:p><draw:a xlink:href="https://example.org/">${frame}</draw:a></text:p>`
  const file = await openOfficeFile(makeOdf('text', { content }), new ReadingBudget())
  const drawn = JSON.stringify(file.readXml('word/document.xml'))
  expect(drawn).toMatch(/"w:hyperlink".*"wp:inline"/)
})

it('has the drawings of a page on it, whatever breaks their own texts name', async () => {
  const frame = (page: number) =>
    `<draw:frame draw:name="${page}" text:anchor-page-number="${page}" svg:width="1in" svg:height="1in"><draw:text-box><text:p text:style-name="B"/></draw:text-box></draw:frame>`
  const bytes = makeOdf('text', {
    content: `${frame(1)}${frame(3)}<text:p>one</text:p><text:p text:style-name="B">two</text:p><text:p text:style-name="B">three</text:p>`,
    styles:
      '<style:style style:name="B" style:family="paragraph" style:master-page-name="M"><style:paragraph-properties fo:break-before="page"/></style:style>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const drawn = JSON.stringify(file.readXml('word/document.xml'))
  const order = [...drawn.matchAll(/"name":"([13])"|"children":\["(one|two|three)"\]/g)]
  expect(order.map(([, page, word]) => page ?? word)).toEqual(['1', 'one', 'two', '3', 'three'])
  expect(drawn).toContain('"relativeFrom":"page"')
})

it('goes on with a text in the frame that it names, and leaves the first one as high as it is', async () => {
  const frame = (name: string, next: string, text: string) =>
    `<draw:frame text:anchor-type="paragraph" draw:name="${name}" svg:width="1in"><draw:text-box fo:min-height="0.5in" ${next}>${text}</draw:text-box></draw:frame>`
  const words = '<text:p>important necessary something different</text:p>'
  const first = frame('One', 'draw:chain-next-name="Two"', words)
  const content = `<text:p>${frame('Two', '', '<text:p/>')}${first}</text:p>`
  const file = await openOfficeFile(makeOdf('text', { content }), new ReadingBudget())
  const [paragraph] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  const shapes = paragraph!.content!.filter(({ type }) => type === 'shape')
  expect(shapes.map(({ content }) => textOf(content!))).toEqual([
    'something different|',
    'important necessary |',
  ])
})

it.each([
  ['from the margins', 'page-content', 'margin'],
  ['from the margins where it says nothing', '', 'margin'],
  ['from the margins where it names the text of a paragraph', 'paragraph-content', 'margin'],
  ['from the edge of the paper where it names a line of the text', 'line', 'page'],
])('places a frame on its page %s', async (_, origin, from) => {
  const bytes = makeOdf('text', {
    content:
      '<draw:frame draw:style-name="F" text:anchor-type="page" svg:width="1in" svg:height="1in"><draw:text-box/></draw:frame><text:p>a</text:p>',
    styles: `<style:style style:name="F" style:family="graphic"><style:graphic-properties style:vertical-rel="${origin}"/></style:style>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const text = JSON.stringify(file.readXml('word/document.xml'))
  expect(text).toContain(`"wp:positionV","attributes":{"relativeFrom":"${from}"`)
})

it('shows the bitmap beside a picture that browsers can’t draw', async () => {
  const image = (name: string) => `<draw:image xlink:href="Pictures/${name}"/>`
  const bytes = makeOdf('text', {
    content: `<text:p><draw:frame svg:width="1in" svg:height="1in">${image('a.eps')}${image('a.gif')}</draw:frame></text:p>`,
    parts: { 'Pictures/a.eps': '%!PS-Adobe-3.0 EPSF-3.0', 'Pictures/a.gif': 'GIF89a' },
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  expect(['eps', 'gif'].map(kind => file.has(`Pictures/a.${kind}`))).toEqual([false, true])
})

it.each([
  ['stands off the line around it', 'fo:border="1pt solid #000000"', true],
  ['fills a frame without a line', '', false],
])('has a picture that %s', async (_, line, hasRoom) => {
  const bytes = makeOdf('text', {
    content:
      '<text:p><draw:frame draw:style-name="F" svg:width="1in" svg:height="2in"><draw:image xlink:href="a.gif"/></draw:frame></text:p>',
    styles: `<style:style style:name="F" style:family="graphic"><style:graphic-properties fo:padding="0.1in" ${line}/></style:style>`,
    parts: { 'a.gif': 'GIF89a' },
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const text = JSON.stringify(file.readXml('word/document.xml'))
  const inset = '"a:fillRect","attributes":{"l":"10000","t":"5000","r":"10000","b":"5000"}'
  expect(text.includes(inset)).toBe(hasRoom)
})
