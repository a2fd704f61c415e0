import { strToU8, zipSync } from 'fflate'
import { expect, it } from 'vitest'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { NodeJson } from '../document-json.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { FileImages } from '../images/file-images.ts'
import { openOfficeFile } from '../open-office-file.ts'
import { convertXlsx } from '../xlsx/convert-xlsx.ts'

const namespaces = ['office', 'text', 'table', 'style']
  .map(name => `xmlns:${name}="urn:oasis:names:tc:opendocument:xmlns:${name}:1.0"`)
  .concat('xmlns:fo="urn:oasis:names:tc:opendocument:xmlns:xsl-fo-compatible:1.0"')
  .join(' ')

async function open(kind: 'text' | 'spreadsheet', content: string, styles = '') {
  const bytes = zipSync({
    mimetype: [strToU8(`application/vnd.oasis.opendocument.${kind}`), { level: 0 }],
    'content.xml': strToU8(
      `<office:document-content ${namespaces}><office:automatic-styles>${styles}</office:automatic-styles>` +
        `<office:body><office:${kind}>${content}</office:${kind}></office:body></office:document-content>`,
    ),
  })
  return openOfficeFile(bytes, new ReadingBudget())
}

const find = (node: NodeJson, type: string): NodeJson[] => [
  ...(node.type === type ? [node] : []),
  ...(node.content ?? []).flatMap(child => find(child, type)),
]
const textOf = (node: NodeJson): string =>
  node.type === 'text' ? node.text! : (node.content ?? []).map(textOf).join('')

it('reads a text with its spaces, styles of styles, lists and notes', async () => {
  const file = await open(
    'text',
    '<text:p>a <text:span text:style-name="T2">b</text:span> <text:span>c</text:span><text:s text:c="2"/>d\n  e</text:p>' +
      '<text:list text:style-name="L"><text:list-item><text:p>one</text:p><text:p>more</text:p></text:list-item></text:list>' +
      '<text:p>x<text:note text:note-class="footnote"><text:note-citation>1</text:note-citation>' +
      '<text:note-body><text:p>note</text:p></text:note-body></text:note></text:p>',
    '<style:style style:name="T1" style:family="text"><style:text-properties fo:font-size="20pt"/></style:style>' +
      '<style:style style:name="T2" style:family="text" style:parent-style-name="T1">' +
      '<style:text-properties fo:font-weight="bold" fo:font-size="50%"/></style:style>' +
      '<text:list-style style:name="L"><text:list-level-style-bullet text:level="1" text:bullet-char="-"/></text:list-style>',
  )
  const body = find(convertDocx(file, new FileImages(file)).content.data!, 'edit_area')[0]!
  const paragraphs = find(body, 'paragraph')
  expect(paragraphs.slice(0, 4).map(textOf)).toEqual(['a b c  d e', 'one', 'more', 'x1'])
  const bold = find(body, 'text').find(({ text }) => text === 'b')
  expect(JSON.stringify(bold)).toMatch(/bold|strong/)
  expect(paragraphs.slice(1, 3).map(({ attrs }) => attrs?.listId !== undefined)).toEqual([
    true,
    false,
  ])
  expect(JSON.stringify(file.readXml('word/footnotes.xml'))).toContain('note')
})

it('reads sheets with values, formulas and cells that are written once for many', async () => {
  const cell = (attributes: string, text = '') =>
    `<table:table-cell ${attributes}>${text && `<text:p>${text}</text:p>`}</table:table-cell>`
  const file = await open(
    'spreadsheet',
    '<table:table table:name="One"><table:table-column table:number-columns-repeated="16384"/><table:table-row>' +
      cell('office:value-type="float" office:value="1.5"', '1,5') +
      cell('office:value-type="date" office:date-value="2020-01-01"', '1.1.20') +
      cell('table:number-columns-repeated="2" office:value-type="string"', 'two  spaces') +
      '</table:table-row><table:table-row>' +
      cell(
        'table:formula="of:=IF([.A1]&gt;1;SUM([.A1:.B1];[$\'My; sheet\'.$C$3]);&quot;;&quot;)" office:value-type="float" office:value="2"',
      ) +
      cell('table:number-columns-repeated="16383"') +
      '</table:table-row><table:table-row table:number-rows-repeated="1048574">' +
      `${cell('table:number-columns-repeated="16384"', '').replace('></', '>\n</')}</table:table-row></table:table>` +
      '<table:table table:name="My; sheet"/>',
  )
  const { content } = convertXlsx(file, new FileImages(file)) as unknown as {
    content: { sh_1: { cells: Record<number, Record<number, { v?: unknown }>>; rowCount: number } }
  }
  const rows = Object.values(content.sh_1.cells).map(row => Object.values(row).map(({ v }) => v))
  expect(rows).toEqual([
    [1.5, 43_831, 'two spaces', 'two spaces'],
    [`=IF(A1>1,SUM(A1:B1,'My; sheet'!$C$3),";")`],
  ])
})
