import { expect, it } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { NodeJson } from '../document-json.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { FileImages } from '../images/file-images.ts'
import { elements } from '../xml/xml-element.ts'
import { openRtf } from './open-rtf.ts'

function read(content: string) {
  const bytes = Uint8Array.from(`{\\rtf1\\ansi ${content}}`, character => character.charCodeAt(0))
  const file = openRtf(bytes, new ReadingBudget())
  const document = convertDocx(file, new FileImages(file)).content.data!
  return { file, body: document.content!.find(({ type }) => type === 'edit_area')! }
}

const find = (node: NodeJson, type: string): NodeJson[] => [
  ...(node.type === type ? [node] : []),
  ...(node.content ?? []).flatMap(child => find(child, type)),
]
const textOf = (node: NodeJson): string =>
  node.type === 'text' ? node.text! : (node.content ?? []).map(textOf).join('')
const paragraphsOf = (node: NodeJson) => find(node, 'paragraph').map(textOf)

it.each([
  ['a group that ends', '{\\b bold} plain\\par next', ['bold plain', 'next']],
  ['numbers with a fallback', "\\uc1 \\u26085?\\u26412\\'3f \\u-10179?\\u-8704?", ['日本 😀']],
  ['bytes of the font', "{\\fonttbl{\\f1\\fcharset128 MS;}}\\f1 \\'93\\'fa", ['日']],
  ['signs and hidden groups', '{\\*\\unknown no}a\\~b\\emdash c{\\info no}', ['a\u00a0b—c']],
  ['what was deleted', 'kept {\\deleted gone}', ['kept ']],
  ['a file that is cut off', '{\\b one{\\i two', ['onetwo']],
])('reads the text of %s', (_, content, paragraphs) => {
  expect(paragraphsOf(read(content).body)).toEqual(paragraphs)
})

it('reads tables with cells that reach over columns, and tables in them', () => {
  const { body } = read(
    '\\trowd\\cellx2000\\cellx4000\\pard\\intbl a\\cell b\\cell\\row' +
      '\\trowd\\cellx4000\\pard\\intbl wide' +
      '\\par\\itap2 in\\nestcell{\\*\\nesttableprops\\trowd\\cellx900\\nestrow}' +
      '\\pard\\intbl\\cell\\row\\pard after',
  )
  const [outer, inner] = find(body, 'table')
  expect(outer!.content!.map(row => row.content!.map(textOf))).toEqual([
    ['a', 'b'],
    ['widein', ''],
  ])
  expect(outer!.content![1]!.content![0]!.attrs).toMatchObject({ colspan: 2 })
  expect(textOf(inner!)).toBe('in')
  expect(paragraphsOf(body).at(-1)).toBe('after')
})

it('keeps links, notes, pictures and lists', () => {
  const { body, file } = read(
    "{\\*\\listtable{\\list{\\listlevel\\levelnfc23{\\leveltext\\'01\\u8226 ?;}{\\levelnumbers;}}\\listid5}}" +
      '{\\*\\listoverridetable{\\listoverride\\listid5\\ls1}}' +
      '{\\field{\\*\\fldinst HYPERLINK "https://a.example/"}{\\fldrslt link}}{\\footnote note}\\par' +
      '{\\pard\\ls1{\\listtext x}item\\par}{\\pict\\pngblip\\picwgoal300\\pichgoal150 89504e47}',
  )
  expect(JSON.stringify(body)).toContain('https://a.example/')
  expect(paragraphsOf(body)).toContain('item')
  expect(JSON.stringify(find(body, 'paragraph')[1])).toContain('list')
  expect(find(body, 'picture')).toHaveLength(1)
  expect(file.has('word/footnotes.xml')).toBe(true)
})

it('gives East Asian text and the ends of paragraphs sizes of their own', () => {
  const { file } = read('\\pard\\fs24\\dbch\\afs18 {\\fs30\\par}\\u26085?{\\loch\\fs40 a}\\par')
  const [body] = elements(file.readXml('word/document.xml')!)
  const sizes = [...JSON.stringify(body).matchAll(/"w:sz","attributes":{"w:val":"(\d+)"/g)]
  // An empty paragraph, then the mark and the texts of the other one
  expect(sizes.map(([, size]) => size)).toEqual(['30', '24', '18', '40'])
})

it('keeps the place of a picture in a header', () => {
  const { file } = read(
    '{\\header {\\shp{\\*\\shpinst\\shpleft100\\shptop-40\\shpright700\\shpbottom500\\shpbxpage' +
      '{\\sp{\\sn pib}{\\sv {\\pict\\pngblip 89504e47}}}}}\\par}text',
  )
  const header = [...file.relationshipsOf('word/document.xml').values()].find(
    ({ type }) => type === 'header',
  )!
  const text = JSON.stringify(file.readXml(header.target))
  const id = /"r:id":"(\w+)"/.exec(text)![1]!
  expect(file.relationshipsOf(header.target).get(id)?.type).toBe('image')
  expect(text).toMatch(/margin-left:5pt;margin-top:-2pt;width:30pt;.*horizontal-relative:page/)
})
