import { expect, it } from 'vitest'
import { OfficeFiles } from './office-files.ts'
import { packParts, relationshipsXml } from './testing/make-package.ts'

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
  expect(await files.checkEncrypt('docx', 'a', '')).toBe(true)
  const { storage, payload } = (await files.parse('docx', 'a', ''))!
  const text = await payload.text()
  expect(text).toContain('"text":"Hello"')
  const [name] = /(?<="file_id":")[^"]+/.exec(text)!
  expect(await files.getImageURL(storage!, name)).toBe('data:image/png;base64,AQID')
  expect(await files.getImageURL(storage!, 'constructor')).toBeUndefined()
  await files.cleanImages(storage!)
  expect(await files.getImageURL(storage!, name)).toBeUndefined()
  expect(await files.parse('docx', 'a', '')).toBeNull()
})

it('gives the first lines of a long table before the rest', async () => {
  const files = new OfficeFiles()
  await files.writeFile('a', new TextEncoder().encode('one,two\n'.repeat(200_000)))
  const tops: Blob[] = []
  const result = await files.parse('csv', 'a', '', top => tops.push(top))
  const rowsOf = async (json: Blob) => JSON.parse(await json.text()).sh_1.rowCount
  expect(await rowsOf(tops[0]!)).toBeLessThan(10_000)
  expect(await rowsOf(result!.payload)).toBe(200_000)
})

it.each(['docx', 'xlsx', 'csv'])('says what a text document named .%s is', async extension => {
  const files = new OfficeFiles()
  await files.writeFile('a', documentFile())
  expect((await files.parse(extension, 'a', ''))?.kind).toBe('docx')
})

it("gives null for what isn't an office file, whatever its name", async () => {
  const files = new OfficeFiles()
  await files.writeFile('a', new Uint8Array(1000))
  expect(await files.checkEncrypt('docx', 'a', '')).toBe(true)
  expect(await files.parse('docx', 'a', '')).toBeNull()
})

it.each([
  ['plain text named as a Word file', 'Dear all,\nhello', 'doc', ['Dear all,', 'hello']],
  [
    'a web page named as a Word file',
    '<html><body><p>Dear <b>all</b></p></body></html>',
    'doc',
    ['Dear ', 'all'],
  ],
  ['no plain text named as a table', 'a', 'xls', undefined],
])('shows %s', async (_, content, extension, texts) => {
  const files = new OfficeFiles()
  await files.writeFile('a', new TextEncoder().encode(content))
  const payload = await (await files.parse(extension, 'a', ''))?.payload.text()
  const found = payload?.matchAll(/"text":"([^"]*)"/g)
  expect(found && [...found].map(([, text]) => text)).toEqual(texts)
})
