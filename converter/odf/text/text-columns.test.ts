import { expect, it } from 'vitest'
import type { ColumnSection } from '#office/schema/containers/column-sections.ts'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

async function columnsOf(look: string, columns: string): Promise<ColumnSection> {
  const bytes = makeOdf('text', {
    content:
      '<text:section text:style-name="S"><text:p>a</text:p></text:section><text:p>b</text:p>',
    styles: `<style:style style:name="S" style:family="section"><style:section-properties ${look}><style:columns fo:column-count="2">${columns}</style:columns></style:section-properties></style:style>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { content = [] } = convertDocx(file, new FileImages(file)).content.data!
  const text = content.find(({ type }) => type === 'edit_area')
  const [section] = text!.attrs!.columnSections as ColumnSection[]
  return section!
}

it('has equal columns as far apart as their own room at the sides says', async () => {
  const room = (side: string) => `<style:column style:rel-width="1*" fo:${side}-indent="0.25in"/>`
  const { columns, isBalanced, lines } = await columnsOf(
    '',
    `<style:column-sep style:width="0in"/>${room('end')}${room('start')}`,
  )
  const [first, second] = columns
  expect(second!.left - first!.width).toBeCloseTo(48)
  expect({ isBalanced, lines }).toEqual({ isBalanced: true, lines: undefined })
})

it('begins columns at the right where their text does, and leaves their ends as they come where the file says so', async () => {
  const look = 'style:writing-mode="rl-tb" text:dont-balance-text-columns="true"'
  const { columns, isBalanced } = await columnsOf(look, '')
  const [first, second] = columns
  expect(first!.left).toBeGreaterThan(second!.left)
  expect(isBalanced).toBeUndefined()
})

it('begins all columns below the space that their text has above it', async () => {
  const bytes = makeOdf('text', {
    content:
      '<text:p>a</text:p><text:section text:style-name="S"><text:p text:style-name="P">b</text:p></text:section>',
    styles:
      '<style:style style:name="S" style:family="section"><style:section-properties><style:columns fo:column-count="2"/></style:section-properties></style:style>' +
      '<style:style style:name="P" style:family="paragraph"><style:paragraph-properties fo:margin-top="1in"/></style:style>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const parts = JSON.stringify(file.readXml('word/document.xml')).matchAll(
    /"w:before":"([1-9]\d*)"|w:(sectPr)|"children":\["(b)"\]/g,
  )
  const order = Array.from(parts, ([, space, end, text]) => space ?? end ?? text)
  expect(order.slice(0, 3)).toEqual(['1420', 'sectPr', 'b'])
})

it('keeps the columns of a page where a section in them has its own', async () => {
  const columns = '<style:columns fo:column-count="2"/>'
  const bytes = makeOdf('text', {
    content:
      '<text:p>a</text:p><text:section text:style-name="S"><text:p>b</text:p></text:section><text:p>c</text:p>',
    styles: `<style:style style:name="S" style:family="section"><style:section-properties>${columns}</style:section-properties></style:style>`,
    masters: `<office:automatic-styles><style:page-layout style:name="L"><style:page-layout-properties>${columns}</style:page-layout-properties></style:page-layout></office:automatic-styles>
      <office:master-styles><style:master-page style:name="Standard" style:page-layout-name="L"/></office:master-styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const sections = JSON.stringify(file.readXml('word/document.xml')).match(/"w:sectPr"/g)
  expect(sections).toHaveLength(1)
})
