/*
 * Converts small ODF texts that hold one table and checks what becomes of row heights, table width
 * and indent. Each test builds its file in memory and opens it with a fresh budget. The first two
 * look at the JSON of `word/document.xml`, which the opened file offers though it was made as ODF;
 * the last goes on through `convertDocx` to the blocks of the editor.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { rootPart } from '../../docx/testing/convert-body.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

it('has rows grow with their text only where they name the least height', async () => {
  // Both styles give 1in and differ only in the property that holds it, so the rule found below
  // can come from nothing else.
  const style = (name: string, property: string) =>
    `<style:style style:name="${name}" style:family="table-row"><style:table-row-properties ${property}="1in"/></style:style>`
  const row = (name: string) =>
    `<table:table-row table:style-name="${name}"><table:table-cell><text:p/></table:table-cell></table:table-row>`
  const bytes = makeOdf('text', {
    content: `<table:table>${row('A')}${row('B')}</table:table>`,
    styles: style('A', 'style:row-height') + style('B', 'style:min-row-height'),
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const part = JSON.stringify(file.readXml('word/document.xml'))
  // Takes the value of each `w:hRule` in document order: row A has a fixed height, row B a least
  // one.
  expect(part.match(/(?<="w:hRule":")\w+/g)).toEqual(['exact', 'atLeast'])
})

it('has a table without a width of its own end at its margins', async () => {
  const bytes = makeOdf('text', {
    content:
      '<table:table table:style-name="T"><table:table-column table:style-name="C"/><table:table-row><table:table-cell/></table:table-row></table:table>',
    styles: `<style:style style:name="T" style:family="table"><style:table-properties table:align="margins" fo:margin-left="1in" fo:margin-right="2in"/></style:style>
      <style:style style:name="C" style:family="table-column"><style:table-column-properties style:rel-column-width="9*"/></style:style>`,
    masters:
      '<office:automatic-styles><style:page-layout style:name="L"><style:page-layout-properties fo:page-width="8in" fo:page-height="11in" fo:margin="1in"/></style:page-layout></office:automatic-styles>' +
      '<office:master-styles><style:master-page style:name="Standard" style:page-layout-name="L"/></office:master-styles>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const part = JSON.stringify(file.readXml('word/document.xml'))
  // The page leaves 8 - 1 - 1 = 6 inches for text, and the table's margins take 1 + 2 = 3 of them.
  // The remaining half is 2500, since `pct` widths count 5000 as the whole.
  expect(part).toContain('"w:tblW","attributes":{"w:type":"pct","w:w":"2500"}')
})

// `writeTable` measures a table from right to left at its right margin, unless `table:align` is
// `left` as here.
it('leaves a table from right to left at the side that it names, as far from there', async () => {
  const bytes = makeOdf('text', {
    content:
      '<table:table table:style-name="T"><table:table-column/><table:table-row><table:table-cell><text:p>a</text:p></table:table-cell></table:table-row></table:table>',
    styles:
      '<style:style style:name="T" style:family="table"><style:table-properties style:width="1in" table:align="left" fo:margin-left="0.5in" style:writing-mode="rl-tb"/></style:style>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const blocks = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  const table = blocks.find(({ type }) => type === 'table')
  // The left margin of 0.5in comes out as 48 pixels, at 96 to the inch, and no alignment is set
  // beside it.
  expect([table!.attrs!.align, table!.attrs!.indent]).toEqual([undefined, 48])
})
