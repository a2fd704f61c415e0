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
