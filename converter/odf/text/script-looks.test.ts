/*
 * Follows a small text document through the whole conversion, from packed file to JSON, and
 * compares its stretches of equal looks. That way it covers how scripts are told apart and also
 * how neighbouring runs with the same marks end up as one text.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import type { NodeJson } from '../../document-json.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

/** The letters of a text that have the same looks, with the names and values of their marks. */
const runsOf = (node: NodeJson): string[] => [
  ...(node.type === 'text'
    ? [`${node.text}|${(node.marks ?? []).map(({ _, value }) => value ?? _).join(' ')}`]
    : []),
  ...(node.content ?? []).flatMap(runsOf),
]

it('gives Hebrew, Arabic and East Asian text the look that the file has for its letters', async () => {
  const content =
    '<text:p text:style-name="Title">12 Title שנה, 3 Part 4</text:p>' +
    '<text:p text:style-name="Left">5 <text:span text:style-name="Larger">سنة</text:span> 6<text:s/>b</text:p>' +
    '<text:p text:style-name="Title">year 日本</text:p>'
  const style = (name: string, family: string, properties: string) =>
    `<style:style style:name="${name}" style:family="${family}">${properties}</style:style>`
  // Italics are only set for western letters and bold only for complex ones, so each mark shows
  // which set of properties was used.
  const styles =
    '<style:default-style style:family="paragraph"><style:text-properties style:font-name="Arial" fo:font-size="10pt" ' +
    'style:font-size-asian="11pt" style:font-name-complex="Courier New" style:font-size-complex="20pt"/></style:default-style>' +
    style(
      'Title',
      'paragraph',
      '<style:text-properties fo:font-style="italic" style:font-weight-complex="bold"/>',
    ) +
    style('Left', 'paragraph', '<style:paragraph-properties style:writing-mode="rl-tb"/>') +
    style('Larger', 'text', '<style:text-properties style:font-size-complex="150%"/>')
  const file = await openOfficeFile(makeOdf('text', { content, styles }), new ReadingBudget())
  const { data } = convertDocx(file, new FileImages(file)).content
  const body = data!.content!.find(({ type }) => type === 'edit_area')!
  // The comma and the 3 look like the Hebrew word before them, while the 5 has no word before it
  // and follows its right-to-left paragraph. The span's 150% of 20 pt gives 30. East Asian letters
  // lose the italics, as the style names no slant for them, and take their own 11 pt.
  expect(runsOf(body)).toEqual([
    '12 Title |em',
    'שנה, 3 |20 Courier New strong',
    'Part 4|em',
    '5 |20 Courier New',
    'سنة|30 Courier New',
    ' 6 |20 Courier New',
    'b|',
    'year |em',
    '日本|11',
  ])
})
