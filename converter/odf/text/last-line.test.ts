/*
 * Converts a small justified text made in memory and checks that `fo:text-align-last` reaches the
 * `stretchesEnd` attribute of its blocks.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { rootPart } from '../../docx/testing/convert-body.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

it('has the last line of a justified paragraph as wide as the others where the text asks for it', async () => {
  const style = (name: string, last: string) =>
    `<style:style style:name="${name}" style:family="paragraph"><style:paragraph-properties fo:text-align="justify" fo:text-align-last="${last}"/></style:style>`
  // Both paragraphs have the same text and are justified, so only the last-line setting of their
  // styles can tell them apart.
  const bytes = makeOdf('text', {
    content: '<text:p text:style-name="A">a b</text:p><text:p text:style-name="B">a b</text:p>',
    styles: style('A', 'justify') + style('B', 'start'),
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const blocks = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  // Comparing with true makes an absent attribute false, so B passes whether the flag is false or
  // left out.
  expect(blocks.map(({ attrs }) => attrs!.stretchesEnd === true)).toEqual([true, false])
})
