import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import type { NodeJson } from '../../document-json.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { rootPart } from '../../docx/testing/convert-body.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

it.each([
  ['beside a frame', 10, false],
  ['below a frame that leaves less than 2 cm at each side', 13.2, true],
])('has text with the best side left to it stand %s', async (_, width, isBelow) => {
  const bytes = makeOdf('text', {
    content: `<text:p><draw:frame draw:style-name="G" text:anchor-type="paragraph" svg:x="1.9cm" svg:width="${width}cm" svg:height="2cm"><draw:text-box><text:p>a</text:p></draw:text-box></draw:frame>b</text:p>`,
    styles:
      '<style:style style:name="G" style:family="graphic"><style:graphic-properties style:wrap="dynamic" style:horizontal-pos="from-left"/></style:style>',
    masters:
      '<office:automatic-styles><style:page-layout style:name="L"><style:page-layout-properties fo:page-width="21cm" fo:page-height="29cm" fo:margin="2cm"/></style:page-layout></office:automatic-styles>' +
      '<office:master-styles><style:master-page style:name="Standard" style:page-layout-name="L"/></office:master-styles>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [paragraph] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  const [frame] = paragraph!.content as NodeJson[]
  const { obstacle } = frame!.attrs!.config as { obstacle: { left: number; right: number } }
  expect([obstacle.left, obstacle.right === 10_000]).toEqual([-10_000, isBelow])
})
