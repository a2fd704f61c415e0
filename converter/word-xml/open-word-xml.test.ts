/*
 * Checks that Word documents in a single XML text, both the package form and the older one, reach
 * the editor's blocks with their text, marks and pictures. Each test writes a small document as a
 * string and passes it to `open`, which encodes it, opens it as a .doc and converts it. Results
 * are compared as flat text and marks, so a test doesn't depend on the whole tree of blocks.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { NodeJson } from '../document-json.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { marksOf, rootPart, textOf } from '../docx/testing/convert-body.ts'
import { openOfficeFile } from '../open-office-file.ts'

const picture = btoa('a picture')

/** The blocks of a text that is named .doc, with the names and bytes of its pictures. */
async function open(xml: string): Promise<{ blocks: NodeJson[]; pictures: string[] }> {
  const bytes = new TextEncoder().encode(`<?xml version="1.0"?>${xml}`)
  const file = await openOfficeFile(bytes, new ReadingBudget(), 'doc')
  const pictures: string[] = []
  // The converter asks for a name for each picture, and this reads the bytes at that moment, so
  // the base64 text is really decoded.
  const nameOf = (part: string) => {
    pictures.push(new TextDecoder().decode(file.readBytes(part)))
    return part
  }
  const document = convertDocx(file, { nameOf, nameOfDrawing: svg => svg })
  return { blocks: rootPart(document, 'edit_area').content!, pictures }
}

it('opens a package whose parts stand in one text', async () => {
  const relation = (id: string, type: string, target: string) =>
    `<r:Relationship Id="${id}" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/${type}" Target="${target}"/>`
  const part = (name: string, content: string) =>
    `<pkg:part pkg:name="${name}">${content}</pkg:part>`
  const xml = (content: string) => `<pkg:xmlData>${content}</pkg:xmlData>`
  const relations = (...each: string[]) =>
    xml(
      `<r:Relationships xmlns:r="http://schemas.openxmlformats.org/package/2006/relationships">${each.join('')}</r:Relationships>`,
    )
  // The id "p" belongs to the relationships of `/own/text.xml`, whose target `a.png` is relative
  // to that part and so leads to `/own/a.png`.
  const shape = '<v:shape style="width:30pt;height:30pt"><v:imagedata r:id="p"/></v:shape>'
  const body = `<w:p><w:r><w:rPr><w:b/></w:rPr><w:t>a</w:t></w:r><w:r><w:pict>${shape}</w:pict></w:r></w:p>`
  const { blocks, pictures } = await open(
    `<pkg:package xmlns:pkg="http://schemas.microsoft.com/office/2006/xmlPackage">${[
      part('/_rels/.rels', relations(relation('d', 'officeDocument', 'own/text.xml'))),
      part('/own/_rels/text.xml.rels', relations(relation('p', 'image', 'a.png'))),
      part('/own/text.xml', xml(`<w:document><w:body>${body}</w:body></w:document>`)),
      part('/own/a.png', `<pkg:binaryData>${picture}</pkg:binaryData>`),
    ].join('')}</pkg:package>`,
  )
  expect([textOf(blocks), marksOf(blocks)[0], pictures[0]]).toEqual(['a|', 'strong', 'a picture'])
})

it('opens the form from before there were packages, with what others keep in parts', async () => {
  // The paragraph's `w:ilfo` 1 leads to the `w:list` with that number, and its `w:ilst` 3 to the
  // `w:listDef` with the id 3.
  const lists = `<w:lists><w:listDef w:listDefId="3"><w:lvl w:ilvl="0"><w:start w:val="4"/><w:nfc w:val="1"/><w:lvlText w:val="%1."/></w:lvl></w:listDef><w:list w:ilfo="1"><w:ilst w:val="3"/></w:list></w:lists>`
  const styles = `<w:styles><w:style w:type="paragraph" w:default="on" w:styleId="N"><w:rPr><w:b/></w:rPr></w:style></w:styles>`
  // `wx:t` has no elements inside, so its "IV." vanishes. "dark-blue" has to become "darkBlue"
  // before it is known as a colour, #000080 below.
  const item = `<w:p><w:pPr><w:listPr><w:ilvl w:val="0"/><w:ilfo w:val="1"/><wx:t wx:val="IV."/></w:listPr></w:pPr><w:r><w:rPr><w:highlight w:val="dark-blue"/></w:rPr><w:t>item</w:t></w:r></w:p>`
  const link = '<w:hlink w:dest="https://a.example/"><w:r><w:t>link</w:t></w:r></w:hlink>'
  const note = '<w:r><w:footnote><w:p><w:r><w:t>note</w:t></w:r></w:p></w:footnote></w:r>'
  // The deleted "no" must not appear, while " new" has to keep its leading space without an
  // `xml:space` of its own.
  const changes = `<aml:annotation w:type="Word.Deletion"><aml:content><w:r><w:delText>no</w:delText></w:r></aml:content></aml:annotation><aml:annotation w:type="Word.Insertion"><aml:content><w:r><w:t> new</w:t></w:r></aml:content></aml:annotation>`
  // `w:binData` stands before `v:imagedata`, as the picture's id is looked up by name when the
  // latter is met.
  const drawing = `<w:r><w:pict><w:binData w:name="wordml://1.png">${picture}</w:binData><v:shape style="width:30pt;height:30pt"><v:imagedata src="wordml://1.png"/></v:shape></w:pict></w:r>`
  const { blocks, pictures } = await open(
    `<w:wordDocument xmlns:w="http://schemas.microsoft.com/office/word/2003/wordml" xmlns:aml="http://schemas.microsoft.com/aml/2001/core">${lists}${styles}<w:body><wx:sect>${item}<w:p>${link}${note}${changes}${drawing}</w:p></wx:sect></w:body></w:wordDocument>`,
  )
  expect(textOf(blocks)).toBe('→item|link1 new|note|')
  expect(blocks[0]!.attrs).toMatchObject({ listId: expect.anything() })
  // The item has no bold of its own: "strong" comes from the default paragraph style.
  expect(marksOf(blocks).slice(0, 2)).toEqual([
    expect.stringMatching(/strong.*#000080/),
    expect.stringContaining('link'),
  ])
  expect(pictures[0]).toBe('a picture')
})

it('keeps the words of authors who write "off"', async () => {
  const sign = (type: string, data = '') =>
    `<w:r><w:fldChar w:fldCharType="${type}">${data}</w:fldChar></w:r>`
  // The list names no chosen entry, and its only one is expected as the text.
  const choice = '<w:ffData><w:ddList><w:listEntry w:val="off"/></w:ddList></w:ffData>'
  const code = '<w:r><w:instrText> FORMDROPDOWN </w:instrText></w:r>'
  const { blocks } = await open(
    `<w:wordDocument xmlns:w="http://schemas.microsoft.com/office/word/2003/wordml"><w:body><w:p>${sign('begin', choice)}${code}${sign('end')}</w:p></w:body></w:wordDocument>`,
  )
  expect(textOf(blocks)).toBe('off|')
})
