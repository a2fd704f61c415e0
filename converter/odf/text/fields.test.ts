/*
 * Checks page and chapter fields in two ways: the code that is made from the attributes of one
 * element, and the text and look that a chapter's name has in the header of a converted document.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { marksOf, rootPart, textOf } from '../../docx/testing/convert-body.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeElement } from '../../xml/make-element.ts'
import { makeOdf } from '../testing/make-odf.ts'
import { fieldCode } from './fields.ts'

it.each([
  [{ 'text:select-page': 'current' }, 'PAGE'],
  [{ 'text:select-page': 'current', 'text:page-adjust': '-1' }, '= {PAGE} - 1'],
  [{ 'text:select-page': 'next', 'style:num-format': 'i' }, '= {PAGE} + 1 \\* roman'],
  [{ 'text:select-page': 'previous', 'text:page-adjust': '1' }, 'PAGE'],
])('counts pages from where %o says', (attributes, code) => {
  // The chosen page and the adjustment are added up: "previous" is -1, and with an adjustment of 1
  // that gives 0, so a plain PAGE is enough. "next" alone gives + 1.
  expect(fieldCode(makeElement('text:page-number', attributes))).toBe(code)
})

it('names a chapter as its header looks, also where the file has no result', async () => {
  // The chapter element is empty, so "One" can only come from the heading in the text.
  const header =
    '<style:header><text:p text:style-name="H"><text:chapter text:display="name" text:outline-level="1"/></text:p></style:header>'
  const bytes = makeOdf('text', {
    content: '<text:h text:outline-level="1">One</text:h>',
    masters: `<office:styles><style:style style:name="H" style:family="paragraph"><style:text-properties fo:font-size="7pt"/></style:style></office:styles>
      <office:master-styles><style:master-page style:name="Standard">${header}</style:master-page></office:master-styles>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const { content } = rootPart(convertDocx(file, new FileImages(file)), 'page_decorate')
  const shown = content!.find(({ attrs }) => attrs?.type === 'normal')!
  // The size is that of the header's style "H", 7 pt, and not the one of the heading.
  expect([textOf([shown]), marksOf([shown])]).toEqual(['One|', ['font_size 7']])
})
