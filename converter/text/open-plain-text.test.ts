/*
 * Runs openPlainText on small texts and checks either the Word parts it builds or, by way of
 * blocksOf, the document that convertDocx makes of them. A string becomes bytes, then a built
 * file, then blocks with attributes and marks, so the tests that use blocksOf depend on the
 * converter for Word files as well. Every file is opened with a new ReadingBudget, so that what
 * one text uses up can't count against another.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { NodeJson } from '../document-json.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { marksOf, rootPart, textOf } from '../docx/testing/convert-body.ts'
import { childElement, childrenNamed, elements } from '../xml/xml-element.ts'
import { openPlainText } from './open-plain-text.ts'

it('takes over all of a text, however many lines it has', () => {
  // Splitting gives 310,001 lines, the last one empty because the text ends with a line end.
  // readText drops that one, which leaves 310,000 paragraphs.
  const bytes = new TextEncoder().encode('a\n'.repeat(310_000))
  const file = openPlainText(bytes, new ReadingBudget())
  const body = childElement(file.readXml(file.mainPart), 'w:body')
  expect(body?.children.length).toBe(310_000)
})

const open = (text: string) => openPlainText(new TextEncoder().encode(text), new ReadingBudget())

function blocksOf(text: string): { blocks: NodeJson[]; pictures: string[] } {
  const file = open(text)
  const pictures: string[] = []
  // Keeps the bytes of a picture as text, so that tests can use plain words as pictures and tell
  // by them which were taken over, and in what order.
  const nameOf = (part: string) => {
    pictures.push(new TextDecoder().decode(file.readBytes(part)))
    return part
  }
  const document = convertDocx(file, { nameOf, nameOfDrawing: svg => svg })
  return { blocks: rootPart(document, 'edit_area').content!, pictures }
}

it('reads a page in single bytes that names a character set of double ones', () => {
  const page = '<html><meta charset=unicode><p>caf\u00e9 au lait, tr\u00e8s bon</p></html>'
  // One byte for each letter: "é" is U+00E9 and fits in one. The `open` helper would encode it as
  // UTF-8, in two bytes, and the page would no longer contradict the character set it names in the
  // way that is tested.
  const bytes = Uint8Array.from(page, letter => letter.charCodeAt(0))
  const file = openPlainText(bytes, new ReadingBudget())
  expect(JSON.stringify(file.readXml(file.mainPart))).toContain('caf\u00e9 au lait')
})

it('shows a web page as its style sheet says', () => {
  const { blocks } = blocksOf(
    '<html><style>p { background: transparent } .warn { color: #f00 } table.grid td { border: 2px solid #00f; background: #eee }</style>' +
      '<p style="margin: 0 0 12px"><b class=warn>a</b> b</p><table class=grid width=300><td width="25%">c<td>d</table>',
  )
  // The class gives the colour, with #f00 written out as #ff0000, and the `b` tag the strong mark.
  // The other entries may be anything but null or undefined, yet there must be exactly four.
  expect(marksOf(blocks)).toEqual([
    expect.stringContaining('strong,color #ff0000'),
    expect.anything(),
    expect.anything(),
    expect.anything(),
  ])
  // Of three words for a margin, the third is the bottom one.
  expect(blocks[0]!.attrs).toMatchObject({ paddingBottom: 12 })
  expect(blocks[0]!.attrs).not.toHaveProperty('backgroundColor')
  const table = blocks.find(({ type }) => type === 'table')!
  // A quarter of 300 is 75, and the column without a width gets the remaining 225.
  expect(table.attrs!.colgroup).toEqual([{ width: 75 }, { width: 225 }])
  expect(table.content![0]!.content![0]!.attrs).toMatchObject({
    backgroundColor: '#eeeeee',
    borderLeftWidth: 2,
    borderLeftColor: '#0000ff',
  })
})

it('shows nothing of what a page hides', () => {
  // A field, a rule and a table are made in other ways than plain text, so each has to heed the
  // hidden element around it.
  const hidden = `<p>a<span style='mso-field-code:" PAGE "'></span><hr><table><td>b</table>`
  const { blocks } = blocksOf(`<html><div style="display: none">${hidden}</div><p>c`)
  expect(blocks.map(({ type, content = [] }) => [type, textOf(content)])).toEqual([
    ['paragraph', 'c'],
  ])
})

it('shows the pictures that a page has in it, or in its archive', () => {
  const picture = btoa('in it')
  const archive = [
    'Date: Thu, 1 Jan 2026 00:00:00 +0000',
    'MIME-Version: 1.0',
    'Content-Type: multipart/related;\n boundary="x"',
    '',
    '--x',
    'Content-Type: text/html',
    '',
    `<p>a<img src="pic1"><img src="data:image/png;base64,${picture}"><img src="https://a.example/b.png">`,
    '--x',
    'Content-Type: application/octet-stream',
    'Content-Transfer-Encoding: base64',
    'Content-Location: file:///C:/pic1',
    '',
    // A letter too many, as in damaged files.
    `${btoa('beside')}A`,
    '--x--',
  ]
  // The order is that of the `img` tags, not of the archive's parts. "pic1" is found by the end of
  // its part's location, and the picture at a web address adds nothing. "beside" makes 8 letters
  // of base64; the ninth must not spoil them.
  expect(blocksOf(archive.join('\n')).pictures).toEqual(['beside', 'in it'])
})

it('has usual lines again in a block that asks for them', () => {
  // The inner paragraph would inherit the double height from the `div`. Comparing with an empty
  // style shows that "normal" undoes this, without fixing which attributes usual lines have.
  const linesIn = (style: string) =>
    blocksOf(`<html><div style="${style}"><p style="line-height: normal">a`).blocks[0]!.attrs
  expect(linesIn('line-height: 2')).toEqual(linesIn(''))
})

it('knows drawings by the older name of their type', () => {
  const file = open('<html><img src="data:image/x-emf;base64,AAAA">')
  const targets = Array.from(file.relationshipsOf(file.mainPart).values(), ({ target }) => target)
  expect(targets).toContain('word/media/page1.emf')
})

it('opens at once whatever a style goes on about', () => {
  // The value has 600,000 characters. readStyle passes over values longer than 1000 before it
  // looks for the parts of a border, so the paragraph loses this declaration but keeps its text.
  const { blocks } = blocksOf(`<html><p style="border: ${'a('.repeat(300_000)}">text`)
  expect(textOf(blocks)).toBe('text|')
})

it('gives pages the size, the breaks and the headers that a word processor reads', () => {
  const file = open(
    `<html><style>@page A { size: 21cm 29.7cm; margin: 2cm } @page B { size: 29.7cm 21cm; mso-header: h1 }
      div.a { page: A } div.b { page: B }</style><body>
      <div class=a>one<br style="page-break-before:always">two</div><div class=b>three</div>
      <table><td><div id=h1 style="mso-element:header">top<span style='mso-field-code:" PAGE "'></span></div></table>`,
  )
  const body = childElement(file.readXml(file.mainPart), 'w:body')!
  // A section's properties stand in the last paragraph of that section, but those of the last
  // section directly in the body. Putting the body at the end therefore keeps the sections in the
  // order of the pages.
  const sections = [...elements(body).map(block => childElement(block, 'w:pPr')), body].flatMap(
    holder => childrenNamed(holder, 'w:sectPr'),
  )
  const widths = sections.map(section => childElement(section, 'w:pgSz')!.attributes['w:w'])
  // In twentieths of a point, 21 cm / 2.54 × 1440 is about 11906, and 29.7 cm about 16838.
  expect(widths).toEqual(['11906', '16838'])
  expect(childElement(sections[1], 'w:headerReference')).toBeDefined()
  // The one break comes from the `br`; the change from A to B is made by the section and must not
  // add another.
  expect(JSON.stringify(body).match(/"w:type":"page"/g)).toHaveLength(1)
  // The header's text has to leave the body, or it would show twice.
  expect(JSON.stringify(body)).not.toContain('["top"]')
})

it('has the lines and columns of Arabic pages begin at the right', () => {
  const { blocks } = blocksOf(
    '<html><body dir=rtl><p>\u0623<p style="text-align: left">\u0628<p dir=ltr>c<table><td>1<td>2</table>',
  )
  const [, , , table] = blocks
  // A paragraph without an alignment counts as left, so the test doesn't ask whether left is
  // written out or left away.
  expect(blocks.slice(0, 3).map(({ attrs }) => attrs?.textAlign ?? 'left')).toEqual([
    'right',
    'left',
    'left',
  ])
  const cells = table!.content![0]!.content!
  // The cells are stored in the order in which they are seen from the left, so the first one of
  // the page comes last.
  expect(textOf(cells)).toBe('2|1|')
  expect(cells.map(cell => cell.content![0]!.attrs?.direction)).toEqual(['rtl', 'rtl'])
})

it('takes the markers of lists that a word processor wrote out', () => {
  // The number and the spaces behind it are text of the page. The number stays, and the run of
  // spaces becomes a single "→" in what textOf gives.
  const marker = "<span style='mso-list:Ignore'>1.<span>&nbsp;&nbsp;&nbsp; </span></span>"
  const { blocks } = blocksOf(`<html><p style='margin-left:36pt;text-indent:-18pt'>${marker}item`)
  expect(textOf(blocks)).toBe('1.→item|')
})
