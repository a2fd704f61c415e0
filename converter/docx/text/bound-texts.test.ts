/*
 * Checks that content controls bound to a property of the file show its present value instead of
 * the text stored in them. The package is made here because the properties are found through a
 * relationship of the package's root, which `convertBody` doesn't write. `dc:title` has a value to
 * fill in, while `dc:creator` is empty and so leaves its control alone.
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
  })
  const names = { nameOf: (part: string) => part, nameOfDrawing: (svg: string) => svg }
  return rootPart(convertDocx(file, names), 'edit_area').content!
}

/**
 * Only the property's name behind the prefix is looked up, so `ns1` here needn't match `dc` in the
 * properties.
 */
const bound = (name: string, content: string) =>
  `<w:sdt><w:sdtPr><w:dataBinding w:xpath="/ns0:coreProperties[1]/ns1:${name}[1]"/></w:sdtPr><w:sdtContent>${content}</w:sdtContent></w:sdt>`
/**
 * The first text takes the whole title and the second one goes, or the title would be followed by
 * leftovers.
 */
const runs = '<w:r><w:t>Old</w:t></w:r><w:r><w:t> title</w:t></w:r>'
const table = (cells: string) => `<w:tbl><w:tr>${cells}</w:tr></w:tbl>`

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

// Both runs together already read "New & true", so the control isn't filled, which would drop the
// second run and its bold.
it('keeps the looks of a title that is up to date', () => {
  const runs = '<w:r><w:t>New </w:t></w:r><w:r><w:rPr><w:b/></w:rPr><w:t>&amp; true</w:t></w:r>'
  expect(marksOf(convert(`<w:p>${bound('title', runs)}</w:p>`))).toEqual(['', 'strong'])
})
