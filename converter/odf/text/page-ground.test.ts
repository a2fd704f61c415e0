/*
 * Builds small text documents with two page masters, converts them and reads the fill and width of
 * the rectangle behind the first page from its header. The second master only supplies a colour to
 * compare with, as a colour that all masters share gets no rectangle.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

/** What the first header has behind the text of an A4 page. */
async function groundOf(look: string, inside = '', otherColor = 'transparent') {
  const page = 'fo:page-width="8in" fo:page-height="10in" fo:margin="1in"'
  const layout = (name: string, attributes: string, content = '') =>
    `<style:page-layout style:name="${name}"><style:page-layout-properties ${page} ${attributes}>${content}</style:page-layout-properties></style:page-layout>`
  const master = (name: string) =>
    `<style:master-page style:name="${name}" style:page-layout-name="${name}"/>`
  // The tested look goes to `Standard`, the master that pages fall back to.
  const masters = `<office:styles><draw:gradient draw:name="g" draw:style="linear" draw:start-color="#ff0000" draw:end-color="#0000ff"/></office:styles><office:automatic-styles>${layout('Standard', look, inside)}${layout('Other', `fo:background-color="${otherColor}"`)}</office:automatic-styles><office:master-styles>${master('Standard')}${master('Other')}</office:master-styles>`
  const file = await openOfficeFile(
    makeOdf('text', { content: '<text:p>a</text:p>', masters }),
    new ReadingBudget(),
  )
  // Without a header this is an empty string: neither pattern matches, and the result is
  // undefined.
  const header = JSON.stringify(file.readXml('word/header1.xml') ?? '')
  const [, fill] = /"a:(solidFill|gradFill|blipFill)"/.exec(header) ?? []
  const [, width] = /"wp:extent","attributes":{"cx":"?(\d+)/.exec(header) ?? []
  // EMU to inches: 7315200 / 914400 = 8.
  return fill && [fill, Number(width) / 914_400]
}

// 8 is the whole page; 6 leaves out both margins of 1in, as there is no `draw:fill`.
it.each([
  ['a gradient', 'draw:fill="gradient" draw:fill-gradient-name="g"', 'none', ['gradFill', 8]],
  ['a colour of its own', 'fo:background-color="#ffff00"', '#00ff00', ['solidFill', 6]],
  ['the colour of all pages', 'fo:background-color="#ffff00"', '#ffff00', undefined],
])('puts %s behind a page', async (_, look, otherColor, ground) => {
  expect(await groundOf(look, '', otherColor)).toEqual(ground)
})
