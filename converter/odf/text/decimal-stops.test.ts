/*
 * Converts a text with one tab stop at 2 in that lines up by a given sign, and looks where the
 * stop ends up in the result. The number behind the tab moves the stop to the right only if it
 * contains that sign.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { rootPart } from '../../docx/testing/convert-body.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

it.each([
  ['DE', ',', '4,125', true],
  ['CH', '.', '4,125', false],
  ['CH', '.', '4.125', true],
])(
  'lines up numbers by the sign that the country writes: %s "%s", %s',
  async (country, sign, number, isMoved) => {
    const bytes = makeOdf('text', {
      content: `<text:p text:style-name="Standard">a<text:tab/>${number}</text:p>`,
      styles:
        '<style:style style:name="Standard" style:family="paragraph">' +
        `<style:paragraph-properties><style:tab-stops><style:tab-stop style:position="2in" style:type="char" style:char="${sign}"/></style:tab-stops></style:paragraph-properties>` +
        `<style:text-properties fo:language="de" fo:country="${country}"/></style:style>`,
    })
    const file = await openOfficeFile(bytes, new ReadingBudget())
    const [paragraph] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
    const [stop] = paragraph!.attrs!.tabStops as readonly { pos: number }[]
    // 2 in are 192 px. With the sign "." the stop stays there for "4,125", which has no point, but
    // moves on for "4.125".
    expect(stop!.pos > 192).toBe(isMoved)
  },
)
