/*
 * Checks how much space stays below the paragraphs of a header, once for each value of the setting
 * `HeaderSpacingBelowLastPara`. The document is built in memory, opened as an office file, and its
 * header part is read back as text to find the spaces.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

it.each([
  ['ends a header with its last line, whatever room its paragraph leaves', 'false', [1440, 0]],
  ['keeps that room where the file says so', 'true', [1440, 1440]],
])('%s', async (_, setting, expected) => {
  const bytes = makeOdf('text', {
    content: '<text:p>a</text:p>',
    masters: `<office:styles><style:style style:name="P" style:family="paragraph"><style:paragraph-properties fo:margin-bottom="1in"/></style:style></office:styles>
      <office:master-styles><style:master-page style:name="Standard"><style:header><text:p text:style-name="P">a</text:p><text:p text:style-name="P">b</text:p></style:header></style:master-page></office:master-styles>`,
    parts: {
      'settings.xml': `<a xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0"><config:config-item config:name="HeaderSpacingBelowLastPara">${setting}</config:config-item></a>`,
    },
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const header = JSON.stringify(file.readXml('word/header1.xml'))
  // Both paragraphs have 1in below them, which is 1440 twips. Only the last one ends the header,
  // so the first keeps its 1440 in both cases.
  const spaces = Array.from(header.matchAll(/"w:after":"(\d+)"/g), ([, space]) => Number(space))
  expect(spaces).toEqual(expected)
})
