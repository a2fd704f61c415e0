import { expect, it } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { NodeJson } from '../document-json.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { FileImages } from '../images/file-images.ts'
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
