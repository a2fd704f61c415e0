/*
 * Runs whole files through OfficeFiles and checks what comes back. Each test builds its bytes in
 * memory, stores them under the path 'a' with writeFile and hands parse an extension, which may
 * not fit the content. The result's payload is a Blob of JSON. Where a callback is passed, it
 * receives earlier payloads, here called tops, and most of those tests compare them with the
 * whole. Pictures are asked for separately, by the storage name that parse gives. Since parse
 * forgets a file that it has read, each test starts with an instance and a file of its own.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { NodeJson } from './document-json.ts'
import { makeOdf } from './odf/testing/make-odf.ts'
import { OfficeFiles } from './office-files.ts'
import { packParts, relationshipsXml } from './testing/make-package.ts'

// Two tests freeze performance.now. Without this, the clock would stand still for the tests after
// them, too.
afterEach(() => vi.restoreAllMocks())

/**
 * The extent is in EMU, 9525 to a pixel at 96 dpi, so 952500 makes 100 pixels. Each package that
 * uses this markup needs a relationship rId1 that leads to an image.
 */
const picture = `<w:drawing><wp:inline><wp:extent cx="952500" cy="952500"/><a:graphic><a:graphicData uri="http://schemas.openxmlformats.org/drawingml/2006/picture"><pic:pic><pic:blipFill><a:blip r:embed="rId1"/></pic:blipFill><pic:spPr/></pic:pic></a:graphicData></a:graphic></wp:inline></w:drawing>`

const documentFile = () =>
  packParts({
    'word/document.xml': `<w:document><w:body><w:p><w:r><w:t>Hello</w:t></w:r><w:r>${picture}</w:r></w:p></w:body></w:document>`,
    'word/_rels/document.xml.rels': relationshipsXml({ rId1: ['image', 'media/image1.png'] }),
    'word/media/image1.png': Uint8Array.of(1, 2, 3),
  })

it('reads a document once and gives its pictures until they are cleaned away', async () => {
  const files = new OfficeFiles()
  await files.writeFile('a', documentFile())
  // True means that no password is needed. The check leaves the file in place, so parse still
  // finds it.
  expect(await files.checkEncrypt('docx', 'a', '')).toBe(true)
  const { storage, payload } = (await files.parse('docx', 'a', ''))!
  const text = await payload.text()
  expect(text).toContain('"text":"Hello"')
  // The name of the picture is whatever stands between the quotes after file_id. If the payload
  // has none, exec gives null and the destructuring throws, which fails the test here.
  const [name] = /(?<="file_id":")[^"]+/.exec(text)!
  // The bytes 1, 2, 3 are the bits 000000 010000 001000 000011, which Base64 writes as AQID.
  expect(await files.getImageURL(storage!, name)).toBe('data:image/png;base64,AQID')
  // Plain objects inherit a property of this name, so a bare lookup in one would give a function
  // instead of undefined.
  expect(await files.getImageURL(storage!, 'constructor')).toBeUndefined()
  await files.cleanImages(storage!)
  expect(await files.getImageURL(storage!, name)).toBeUndefined()
  // The first parse dropped its input when it ended, so there is nothing left under this path.
  expect(await files.parse('docx', 'a', '')).toBeNull()
})

it('finds the character set of a table by itself', async () => {
  const files = new OfficeFiles()
  // Writes one byte per character: é becomes E9 and â becomes E2. In UTF-8, E9 would have to be
  // followed by continuation bytes, and the n after it isn't one, so reading this as UTF-8 can't
  // give the right text.
  const latin = Uint8Array.from('prénom;âge', character => character.charCodeAt(0))
  await files.writeFile('a', latin)
  const result = await files.parse('csv', 'a', '')
  // The s flag lets the dot pass line breaks, as the two cells may stand on different lines of the
  // payload.
  expect(await result!.payload.text()).toMatch(/prénom.*âge/s)
})

it('gives the first lines of a long table before the rest', async () => {
  const files = new OfficeFiles()
  // Eight bytes a line, so 1.6 MB in all. The line break at the very end must not count as one
  // more row: 200,000 are expected below.
  await files.writeFile('a', new TextEncoder().encode('one,two\n'.repeat(200_000)))
  const tops: Blob[] = []
  const result = await files.parse('csv', 'a', '', top => tops.push(top))
  const rowsOf = async (json: Blob) => JSON.parse(await json.text()).sh_1.rowCount
  expect(await rowsOf(tops[0]!)).toBeLessThan(10_000)
  expect(await rowsOf(result!.payload)).toBe(200_000)
})

const filler = 'and so on '.repeat(6)

const longDocx = () => {
  // Every paragraph has a colour of its own in its run, so formatting has to survive in the top as
  // well as text.
  const paragraph = (text: string, properties = '') =>
    `<w:p><w:pPr>${properties}</w:pPr><w:r><w:rPr><w:color w:val="112233"/></w:rPr><w:t>${text}</w:t></w:r></w:p>`
  const item = '<w:numPr><w:ilvl w:val="0"/><w:numId w:val="1"/></w:numPr>'
  // Puts a second, empty w:sectPr inside that of the cover. Whoever looks for the next w:sectPr
  // after the cover's finds this one first, and not the one that ends the text.
  const former = '<w:sectPrChange w:id="1"><w:sectPr/></w:sectPrChange>'
  // A section's properties stand in its last paragraph, and those of the last section at the end
  // of the body. So header1.xml belongs to everything up to "Cover ends", and header2.xml to what
  // follows.
  const cover = `<w:sectPr><w:headerReference w:type="default" r:id="rId2"/>${former}</w:sectPr>`
  const others = '<w:sectPr><w:headerReference w:type="default" r:id="rId3"/></w:sectPr>'
  // Every third paragraph, from index 0 on, is an item of one numbered list, so the numbering runs
  // through the whole text.
  const texts = Array.from({ length: 9000 }, (_, index) =>
    paragraph(`Line ${index} ${filler}`, index % 3 ? '' : item),
  )
  texts[200] = paragraph('Cover ends', cover)
  // The target of the link in the first paragraph. It lies thousands of paragraphs behind the
  // first pages, yet the link must look the same in the top as in the whole.
  texts[8000] = `<w:p><w:bookmarkStart w:id="1" w:name="far"/><w:r><w:t>Far</w:t></w:r></w:p>`
  // The only place that names SimSun. As it is the first block, the top has to list this font.
  const link =
    '<w:p><w:hyperlink w:anchor="far"><w:r><w:rPr><w:rFonts w:ascii="SimSun"/></w:rPr><w:t>Far</w:t></w:r></w:hyperlink></w:p>'
  const header = (text: string) => `<w:hdr>${paragraph(text)}</w:hdr>`
  return packParts({
    'word/document.xml': `<w:document><w:body>${link}<w:p><w:r>${picture}</w:r></w:p>${texts.join('')}${others}</w:body></w:document>`,
    'word/_rels/document.xml.rels': relationshipsXml({
      rId1: ['image', 'media/image1.png'],
      rId2: ['header', 'header1.xml'],
      rId3: ['header', 'header2.xml'],
    }),
    'word/header1.xml': header('On the cover'),
    'word/header2.xml': header('On most pages'),
    'word/media/image1.png': Uint8Array.of(1, 2, 3),
  })
}

/**
 * The counterpart of longDocx. Here a section changes by a paragraph style: P1 names the master
 * page "Others", so the text from "Cover ends" on gets the other header. P0 carries the font that
 * the test looks for.
 */
const longOdt = () => {
  const item =
    '<text:list text:style-name="L"><text:list-item><text:p>Item</text:p></text:list-item></text:list>'
  const texts = Array.from({ length: 9000 }, (_, index) =>
    index % 3
      ? `<text:p text:style-name="Standard">Line ${index} <text:span>${filler}</text:span></text:p>`
      : item,
  )
  texts[200] = '<text:p text:style-name="P1">Cover ends</text:p>'
  const frame =
    '<draw:frame text:anchor-type="as-char" svg:width="1cm" svg:height="1cm"><draw:image xlink:href="a.png"/></draw:frame>'
  const header = (name: string, text: string) =>
    `<style:master-page style:name="${name}"><style:header><text:p>${text}</text:p></style:header></style:master-page>`
  return makeOdf('text', {
    content: `<text:p text:style-name="P0">${frame} First</text:p>${texts.join('')}`,
    styles:
      '<style:style style:name="P0" style:family="paragraph"><style:text-properties fo:font-family="SimSun"/></style:style>' +
      '<style:style style:name="P1" style:family="paragraph" style:master-page-name="Others"/>' +
      '<text:list-style style:name="L"><text:list-level-style-number text:level="1" style:num-format="1"/></text:list-style>',
    masters: `<office:master-styles>${header('Standard', 'On the cover')}${header('Others', 'On most pages')}</office:master-styles>`,
    parts: { 'a.png': 'abc' },
  })
}

it.each([
  ['docx', longDocx],
  ['odt', longOdt],
])(
  'gives the first pages of a long .%s before the rest, as they are in the whole',
  async (extension, make) => {
    const files = new OfficeFiles()
    await files.writeFile('a', make())
    const tops: Promise<string>[] = []
    // The callback runs while parse is still at work. It only collects promises, which are awaited
    // once the whole is there.
    const result = await files.parse(extension, 'a', '', top => tops.push(top.text()))
    /** By type. Drawings have other ids each time. */
    const partsOf = (text: string): Record<string, NodeJson> =>
      Object.fromEntries(
        JSON.parse(text, (key, value) =>
          key === 'id' ? undefined : value,
        ).content.data.content.map((part: NodeJson) => [part.type, part]),
      )
    const text = await tops[0]!
    const { edit_area: pages, page_decorate: decoration, ...others } = partsOf(text)
    const whole = partsOf(await result!.payload.text())
    const { edit_area: allPages, page_decorate: allDecoration, ...allOthers } = whole
    expect(tops).toHaveLength(1)
    expect(pages!.content!.length).toBeLessThan(400)
    // Compares just as many blocks as the top holds. The ids were dropped while parsing, since a
    // reviver that returns undefined removes the property.
    expect(pages!.content).toEqual(allPages!.content!.slice(0, pages!.content!.length))
    // All parts besides the pages and their decoration must be complete in the top already.
    expect(others).toEqual(allOthers)
    // A later section comes with its first block.
    const sectionsOf = (part?: NodeJson) => part!.attrs!.sections as readonly object[]
    expect(sectionsOf(decoration)).toEqual(sectionsOf(allDecoration).slice(0, 1))
    // Each header or footer of the top has to occur in the whole, in whatever order. The whole may
    // have more.
    expect(allDecoration!.content).toEqual(expect.arrayContaining([...decoration!.content!]))
    expect(JSON.stringify(decoration)).toContain('On the cover')
    expect(JSON.stringify(allDecoration)).toContain('On most pages')
    const [name] = /(?<="file_id":")[^"]+/.exec(text)!
    expect(String(JSON.parse(text).fontRows)).toMatch(/simsun/i)
    // This top carries its pictures as URLs within its own JSON, because the worker can't answer
    // getImageURL while it reads in one go. They must equal what the storage gives later.
    expect(JSON.parse(text).pictures[name]).toBe(await files.getImageURL(result!.storage!, name))
  },
)

const longRows = (row: (text: string) => string) =>
  Array.from({ length: 9000 }, (_, index) => row(`Row ${index} ${filler}`)).join('')

it.each([
  [
    'docx',
    () => {
      const width = '<w:tcPr><w:tcW w:w="5000" w:type="dxa"/></w:tcPr>'
      const rows = longRows(
        text => `<w:tr><w:tc>${width}<w:p><w:r><w:t>${text}</w:t></w:r></w:p></w:tc></w:tr>`,
      )
      const table = `<w:tbl><w:tblGrid><w:gridCol w:w="5000"/></w:tblGrid>${rows}</w:tbl>`
      return packParts({
        'word/document.xml': `<w:document><w:body>${table}<w:p/><w:sectPr/></w:body></w:document>`,
      })
    },
  ],
  [
    'odt',
    () => {
      const rows = longRows(
        text =>
          `<table:table-row><table:table-cell><text:p>${text}</text:p></table:table-cell></table:table-row>`,
      )
      const content = `<table:table><table:table-column/>${rows}</table:table>`
      return makeOdf('text', { content })
    },
  ],
  [
    'rtf',
    () => {
      // Every row states its definition again, as \trowd resets the one before. The backslashes
      // are doubled for the template literal, and the file has single ones.
      const rows = longRows(text => `\\trowd\\cellx5000\\intbl ${text}\\cell\\row `)
      return new TextEncoder().encode(`{\\rtf1 ${rows}\\pard The end\\par}`)
    },
  ],
])('gives the first rows of a long table in a .%s before the rest', async (extension, make) => {
  const files = new OfficeFiles()
  await files.writeFile('a', make())
  const tops: Blob[] = []
  const result = await files.parse(extension, 'a', '', top => tops.push(top))
  const tableIn = async (json: Blob): Promise<NodeJson> => {
    const parts: NodeJson[] = JSON.parse(await json.text()).content.data.content
    return parts
      .find(({ type }) => type === 'edit_area')!
      .content!.find(({ type }) => type === 'table')!
  }
  const [top, whole] = [await tableIn(tops[0]!), await tableIn(result!.payload)]
  expect([top.content!.length < 300, whole.content!.length]).toEqual([true, 9000])
  expect(top.attrs).toEqual(whole.attrs)
  // The last row of the top is left out, as it may differ from the whole. With 120 rows in the
  // top, the first 119 are compared.
  expect(top.content!.slice(0, -1)).toEqual(whole.content!.slice(0, top.content!.length - 1))
})

/** Of one point */
const pngHead = Uint8Array.from(
  '\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\x01\0\0\0\x01\b\0\0\0\0',
  letter => letter.charCodeAt(0),
)

/**
 * Every slide holds the same two objects, a text that links to slide 15 and a photo. The
 * relationship ids of the slides are their file names. With a smaller count, the link leads to a
 * slide that the package doesn't have.
 */
const deckFile = (count = 15) => {
  const slides = Array.from({ length: count }, (_, at) => `slide${at + 1}.xml`)
  const link = '<a:rPr><a:hlinkClick r:id="last"/></a:rPr>'
  const text = `<p:sp><p:txBody><a:p><a:r>${link}<a:t>Text</a:t></a:r></a:p></p:txBody></p:sp>`
  const photo = '<p:pic><p:blipFill><a:blip r:embed="photo"/></p:blipFill></p:pic>'
  // A string as the pattern replaces the first match only. That is the end of the opening tag, so
  // the position becomes the first child of each object. 95250 EMU are 10 pixels.
  const objects = [text, photo].map(object =>
    object.replace(
      '>',
      '><p:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="95250" cy="95250"/></a:xfrm></p:spPr>',
    ),
  )
  const slide = `<p:sld><p:cSld><p:spTree>${objects.join('')}</p:spTree></p:cSld></p:sld>`
  const relationships = relationshipsXml({
    last: ['slide', 'slide15.xml'],
    photo: ['image', '../media/image1.png'],
  })
  return packParts({
    'ppt/presentation.xml': `<p:presentation><p:sldIdLst>${slides.map(name => `<p:sldId r:id="${name}"/>`).join('')}</p:sldIdLst></p:presentation>`,
    'ppt/_rels/presentation.xml.rels': relationshipsXml(
      Object.fromEntries(slides.map(name => [name, ['slide', `slides/${name}`] as const])),
    ),
    ...Object.fromEntries(
      slides.flatMap(name => [
        [`ppt/slides/${name}`, slide],
        [`ppt/slides/_rels/${name}.rels`, relationships],
      ]),
    ),
    'ppt/media/image1.png': pngHead,
  })
}

/**
 * The slides are the content of the third part of the document.
 */
const slidesIn = async (json: Blob): Promise<NodeJson[]> =>
  JSON.parse(await json.text()).content.data.content[2].content

it('gives the first slide of a deck and its pictures while it reads the others', async () => {
  const files = new OfficeFiles()
  await files.writeFile('a', deckFile())
  let first: Promise<[slides: NodeJson[], picture: Blob | undefined]>
  let sent: ReadonlyMap<string, Blob> | undefined
  const result = await files.parse('pptx', 'a', '', (top, _kind, storage, pictures) => {
    // The pictures are stored before the callback is called, so this request succeeds although
    // most of the deck is still unread.
    first = Promise.all([slidesIn(top), files.getImage(storage!, 'image1')])
    sent ??= pictures
  })
  const [slides, picture] = await first!
  const whole = await slidesIn(result!.payload)
  expect(picture?.size).toBe(pngHead.length)
  expect([...sent!]).toEqual([['image1', picture]])
  expect(slides[0]).toEqual(whole[0])
  // Slides that aren't read yet have their final ids already. The link on the first slide needs
  // that: it names slide 15 by its id, long before that slide has any objects.
  expect(slides.map(({ attrs }) => attrs!.id)).toEqual(whole.map(({ attrs }) => attrs!.id))
  expect(JSON.stringify(slides[0])).toContain(`"#${slides[14]!.attrs!.id}"`)
  const countObjects = ({ content }: NodeJson) => content![1]!.content!.length
  // The second child of a slide holds its objects: two on the first slide, none yet on the other
  // fourteen.
  expect(slides.map(countObjects)).toEqual([2, ...Array(14).fill(0)])
  expect(whole.map(countObjects)).toEqual(Array(15).fill(2))
})

it('reads on in a deck when the page has the pictures that it asked for', async () => {
  const files = new OfficeFiles()
  await files.writeFile('a', deckFile())
  const order: string[] = []
  // The callback doesn't wait for the picture. It can only come first if parse lets other work
  // have its turn before it ends.
  await files.parse('pptx', 'a', '', (_top, _kind, storage) => {
    // It takes the browser's decoder, and so several turns of the event loop.
    void files.getImage(storage!, 'image1-without-ffffff').then(() => order.push('picture'))
  })
  order.push('whole')
  expect(order).toEqual(['picture', 'whole'])
})

it('gives the first slide of a short deck before the others', async () => {
  const files = new OfficeFiles()
  await files.writeFile('a', deckFile(4))
  const tops: Promise<NodeJson[]>[] = []
  const result = await files.parse('pptx', 'a', '', top => void tops.push(slidesIn(top)))
  const whole = await slidesIn(result!.payload)
  const [slides] = await Promise.all(tops)
  expect(slides![0]).toEqual(whole[0])
  expect(slides!.map(({ content }) => content![1]!.content!.length)).toEqual([2, 0, 0, 0])
})

it('gives the others in view together, after the first slide', async () => {
  // On busy machines, too, they are read at once.
  vi.spyOn(performance, 'now').mockReturnValue(0)
  const files = new OfficeFiles()
  await files.writeFile('a', deckFile())
  const tops: Promise<NodeJson[]>[] = []
  await files.parse('pptx', 'a', '', top => {
    tops.push(slidesIn(top))
    // Takes effect before the callback returns, as readNext awaits nothing. The reader therefore
    // finds the new range when it next asks what is in view.
    void files.readNext('a', { first: 0, last: 2 })
  })
  const read = (slides: NodeJson[]) =>
    [...slides.keys()].filter(at => slides[at]!.content?.[1]?.content?.length)
  // Slide 0 comes alone, then 1 and 2 in one top. The twelve others arrive with the whole, without
  // a top of their own.
  expect((await Promise.all(tops)).map(read)).toEqual([[0], [1, 2]])
})

it('reads the slides that come into view before the others, and each once', async () => {
  vi.spyOn(performance, 'now').mockReturnValue(0)
  const files = new OfficeFiles()
  await files.writeFile('a', deckFile())
  const tops: Promise<NodeJson[]>[] = []
  const result = await files.parse('pptx', 'a', '', top => {
    tops.push(slidesIn(top))
    // The range grows with each top: after the first, last is 1 * 2 + 4 = 6, then 8, 10, 12 and
    // 14. The start stays at 1, so slides that were given already are in range each time and must
    // not come again.
    void files.readNext('a', { first: 1, last: tops.length * 2 + 4 })
  })
  const [, ...parts] = await Promise.all(tops)
  const whole = await slidesIn(result!.payload)
  // Later tops hold nodes of type 'slide' only at the places that they bring, so the indexes of
  // these nodes tell what was read.
  const given = parts.map(slides => [...slides.keys()].filter(at => slides[at]!.type === 'slide'))
  expect(given).toEqual([
    [1, 2, 3, 4, 5, 6],
    [7, 8],
    [9, 10],
    [11, 12],
    [13, 14],
  ])
  for (const [part, places] of given.entries()) {
    for (const at of places) expect(parts[part]![at]).toEqual(whole[at])
  }
  expect(whole.map(({ attrs }) => attrs!.id)).toEqual(
    (await tops[0]!).map(({ attrs }) => attrs!.id),
  )
})

it('reads no further in a deck that was closed', async () => {
  const files = new OfficeFiles()
  await files.writeFile('a', deckFile())
  let storage = ''
  const result = await files.parse('pptx', 'a', '', (_top, _kind, given) => {
    storage = given!
    const end = performance.now() + 20
    while (performance.now() < end);
    // Removes input and pictures before the callback returns. The reading goes on only while the
    // path is known, so parse gives null, and the picture stored just before this top is gone.
    void files.unlinkFile('a')
  })
  expect([result, await files.getImage(storage, 'image1')]).toEqual([null, undefined])
})

it.each(['docx', 'xlsx', 'csv'])('says what a text document named .%s is', async extension => {
  const files = new OfficeFiles()
  await files.writeFile('a', documentFile())
  // The content decides, not the ending: even as .csv, the zipped package isn't taken for a plain
  // table.
  expect((await files.parse(extension, 'a', ''))?.kind).toBe('docx')
})

it('shows the sheet of a workbook without folders that has lost all other parts', async () => {
  const files = new OfficeFiles()
  const cell = '<s:c r="A1"><s:v>57</s:v></s:c>'
  // The prefix on every element matters, too: the sheet has to be recognised by its names without
  // it. There is no workbook part, relationship or list of content types to lead to it.
  const sheet = `<s:worksheet><s:sheetData><s:row>${cell}</s:row></s:sheetData></s:worksheet>`
  await files.writeFile('a', packParts({ 'sheet1.xml': sheet }))
  const result = await files.parse('xlsx', 'a', '')
  expect(JSON.parse(await result!.payload.text()).content.sh_1.cells[0][0].v).toBe(57)
})

it("gives null for what isn't an office file, whatever its name", async () => {
  const files = new OfficeFiles()
  await files.writeFile('a', new Uint8Array(1000))
  // Says only that no password is asked for, not that the file can be read. An encryption that
  // can't be understood gives true as well, and parse is what fails.
  expect(await files.checkEncrypt('docx', 'a', '')).toBe(true)
  expect(await files.parse('docx', 'a', '')).toBeNull()
})

it.each([
  ['plain text named as a Word file', 'Dear all,\nhello', 'doc', ['Dear all,', 'hello']],
  ['plain text named as an OpenDocument text', 'Dear all', 'odt', ['Dear all']],
  [
    'a web page named as a Word file',
    '<html><body><p>Dear <b>all</b></p></body></html>',
    'doc',
    ['Dear ', 'all'],
  ],
  ['no plain text named as a table', 'a', 'xls', undefined],
])('shows %s', async (_, content, extension, texts) => {
  // Plain text counts as a document only under endings of text documents other than the modern
  // ones. As .xls, the same kind of content gives null, which the optional chaining below turns
  // into the undefined of the last case.
  const files = new OfficeFiles()
  await files.writeFile('a', new TextEncoder().encode(content))
  const payload = await (await files.parse(extension, 'a', ''))?.payload.text()
  const found = payload?.matchAll(/"text":"([^"]*)"/g)
  expect(found && [...found].map(([, text]) => text)).toEqual(texts)
})

/**
 * Three strings of 500,000 equal characters: spaces, the letter a and the digit 1.
 */
const [spaces, word, digits] = Array.from(' a1', letter => letter.repeat(500_000))

// Each run ends in something that doesn't fit, such as the "!" after the digits. A pattern that
// starts anew at each character and runs to the end each time would take about 500,000² / 2, or
// 125 billion, steps.
it.each([
  [
    'docx',
    packParts({
      'word/document.xml': `<w:document><w:body><w:p><w:r><w:t>a${spaces}b</w:t><w:pict><v:rect style="width:${digits}!"/></w:pict></w:r>
        <m:oMath><m:r><m:t>a${spaces}b</m:t></m:r></m:oMath></w:p></w:body></w:document>`,
    }),
  ],
  [
    'odp',
    makeOdf('presentation', {
      content: `<draw:page><draw:rect draw:transform="${word}"/></draw:page>`,
    }),
  ],
  [
    'ods',
    makeOdf('spreadsheet', {
      content: `<table:table><table:table-row><table:table-cell table:formula="of:=[${word}]"/></table:table-row></table:table>`,
    }),
  ],
])(
  'reads endless spaces, words and numbers in a .%s as fast as others',
  async (extension, bytes) => {
    const files = new OfficeFiles()
    await files.writeFile('a', bytes)
    // The time limit is the real check. The result only has to exist, so that a quick failure
    // doesn't pass for quick reading.
    expect(await files.parse(extension, 'a', '')).not.toBeNull()
  },
  // ms. Trying each letter of them takes minutes, which the usual limit leaves room for.
  60_000,
)
