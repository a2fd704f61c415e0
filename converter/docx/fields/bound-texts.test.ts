/*
 * Converts a small package whose controls are bound to its core properties or to a customXml part,
 * and compares the result with the data rather than with the content saved in the controls.
 * convert builds the same package around each body; bound and control write the bindings, the
 * first to the core properties, the second to the bill.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { convertDocx } from '../convert-docx.ts'
import { marksOf, p, rootPart, textOf } from '../testing/convert-body.ts'

const properties =
  'xmlns:cp="http://schemas.openxmlformats.org/package/2006/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/"'

function convert(body: string): NodeJson[] {
  const file = makePackage({
    '_rels/.rels': relationshipsXml({
      r1: ['officeDocument', 'word/document.xml'],
      r2: ['metadata/core-properties', 'docProps/core.xml'],
    }),
    'docProps/core.xml': `<cp:coreProperties ${properties}><dc:title>New &amp; true</dc:title><dc:creator/></cp:coreProperties>`,
    'word/document.xml': `<w:document><w:body>${body}</w:body></w:document>`,
    'word/_rels/document.xml.rels': relationshipsXml({
      r1: ['customXml', '../customXml/item1.xml'],
    }),
    'customXml/item1.xml':
      '<bill xmlns="urn:x" no="7"><color>r</color><day>2026-05-04</day><paid>true</paid><line><name>Pen</name></line><line><name>Ink</name></line></bill>',
  })
  const names = { nameOf: (part: string) => part, nameOfDrawing: (svg: string) => svg }
  return rootPart(convertDocx(file, names), 'edit_area').content!
}

/**
 * The path has other prefixes than the part, and there is no w:storeItemID: BoundData drops the
 * prefixes and, finding no item by id, picks the one whose root is coreProperties.
 */
const bound = (name: string, content: string) =>
  `<w:sdt><w:sdtPr><w:dataBinding w:xpath="/ns0:coreProperties[1]/ns1:${name}[1]"/></w:sdtPr><w:sdtContent>${content}</w:sdtContent></w:sdt>`
const runs = '<w:r><w:t>Old</w:t></w:r><w:r><w:t> title</w:t></w:r>'
const table = (cells: string) => `<w:tbl><w:tr>${cells}</w:tr></w:tbl>`

// The title replaces both runs, "Old" and " title". dc:creator is empty in the package, so
// "Somebody" stays.
it.each([
  ['a paragraph', bound('title', p('Old')), 'New & true|'],
  [
    'words',
    `<w:p><w:r><w:t xml:space="preserve">On </w:t></w:r>${bound('title', runs)}</w:p>`,
    'On New & true|',
  ],
  ['a cell', table(bound('title', `<w:tc>${p('Old')}</w:tc>`)), '|New & true|'],
  ['nothing where the file leaves it open', bound('creator', p('Somebody')), 'Somebody|'],
])('shows the document’s title in %s bound to it', (_place, body, text) => {
  expect(textOf(convert(body))).toBe(text)
})

it('keeps the looks of a title that is up to date', () => {
  // Together the runs already read "New & true", as the data does, so they keep their own marks.
  const runs = '<w:r><w:t>New </w:t></w:r><w:r><w:rPr><w:b/></w:rPr><w:t>&amp; true</w:t></w:r>'
  expect(marksOf(convert(`<w:p>${bound('title', runs)}</w:p>`))).toEqual(['', 'strong'])
})

const control = (path: string, properties: string, content: string) =>
  `<w:sdt><w:sdtPr><w:dataBinding w:xpath="/n:bill[1]/${path}"/>${properties}</w:sdtPr><w:sdtContent>${content}</w:sdtContent></w:sdt>`

it('shows the data that controls are bound to as each of them does', () => {
  const run = '<w:r><w:t>Old</w:t></w:r>'
  const list = '<w:dropDownList><w:listItem w:displayText="Red" w:value="r"/></w:dropDownList>'
  const date = '<w:date><w:dateFormat w:val="d MMMM yyyy"/><w:lid w:val="de-DE"/></w:date>'
  // In order: the attribute fills an empty control, "r" is shown as "Red", a path without a place
  // takes the first of two names, the date is written in German, true becomes a crossed box, and a
  // missing element leaves "Old".
  const controls = [
    control('@no', '<w:text/>', ''),
    control('n:color[1]', list, run),
    control('n:line/n:name', '<w:text/>', run),
    control('n:day[1]', date, run),
    control('n:paid[1]', '<w14:checkbox/>', run),
    control('n:none[1]', '<w:text/>', run),
  ]
  expect(textOf(convert(`<w:p>${controls.join('')}</w:p>`))).toBe('7RedPen4 Mai 2026☒Old|')
})

it('repeats a row for each line of the data', () => {
  // The path names line[1], which serves as the pattern: the second row shows the name of the
  // second line, "Ink".
  const cell = control('n:line[1]/n:name[1]', '<w:text/>', `<w:tc>${p('Name')}</w:tc>`)
  const item = `<w:sdt><w:sdtPr><w15:repeatingSectionItem/></w:sdtPr><w:sdtContent><w:tr>${cell}</w:tr></w:sdtContent></w:sdt>`
  const rows = control('n:line', '<w15:repeatingSection/>', item)
  expect(textOf(convert(`<w:tbl>${rows}</w:tbl>`))).toContain('Pen|Ink|')
})
