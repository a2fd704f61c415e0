/*
 * Checks where drawings end up after an OpenDocument text has gone through the whole conversion,
 * not just what its anchor says. Each case builds a small file with a single frame before the
 * letter b, opens it with `openOfficeFile` and passes the result to `convertDocx`. An expected
 * number thus depends both on how the anchor is written and on how it is read back. Positions are
 * pixels from the left margin, 96 to the inch, so a page of 8.5 in with margins of 1 in has 624
 * for its text. The cases share no state.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { rootPart } from '../../docx/testing/convert-body.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

// Margins of 2 cm on a page of 21 cm leave 17 cm for text, and the frame begins 1.9 cm into it.
// With a width of 10 it leaves 5.1 cm at its right, enough for text; with 13.2 only 1.9 cm remain
// there too, so neither side will do.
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
  // The left side is closed in both cases, as 1.9 cm are too few. Only when the right one is
  // closed as well does the text have to go below, so the exact edge for the narrower frame
  // doesn't matter here.
  expect([obstacle.left, obstacle.right === 10_000]).toEqual([-10_000, isBelow])
})

// The margins of the frame, 0.2 in and 0.4 in, are 19.2 and 38.4 px. They must count although text
// runs through the frame: at the left they become a plain offset, at the right an inset from that
// edge.
it.each([
  ['left', { left: 19, right: 115 }],
  ['right', { left: 624 - 38 - 96, right: 624 - 38 }],
])('aligns a frame at the %s together with the room around it', async (side, expected) => {
  const margins = 'fo:margin-left="0.2in" fo:margin-right="0.4in"'
  const bytes = makeOdf('text', {
    content:
      '<text:p><draw:frame draw:style-name="G" text:anchor-type="paragraph" svg:width="1in" svg:height="1in"><draw:text-box><text:p>a</text:p></draw:text-box></draw:frame>b</text:p>',
    styles: `<style:style style:name="G" style:family="graphic"><style:graphic-properties style:wrap="run-through" style:horizontal-pos="${side}" ${margins}/></style:style>`,
    masters:
      '<office:automatic-styles><style:page-layout style:name="L"><style:page-layout-properties fo:page-width="8.5in" fo:page-height="11in" fo:margin="1in"/></style:page-layout></office:automatic-styles>' +
      '<office:master-styles><style:master-page style:name="Standard" style:page-layout-name="L"/></office:master-styles>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [paragraph] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  const { left, width } = paragraph!.content![0]!.attrs!.config as { left: number; width: number }
  // The right edge is rounded as a sum: 19.2 + 96 gives 115.
  expect({ left: Math.round(left), right: Math.round(left + width) }).toEqual(expected)
})

// Where text runs to the left, `svg:x` counts from the right to the frame's right edge: 624 - 96 -
// 96 for 1 in and a width of 1 in. From the page, 3 in and the width are 384 px off its right
// edge, which lies at 720 when counted from the left margin. Beside a letter the distance goes to
// the frame's left edge, so 2 in give the same place as 1 in from the text. A named edge makes
// `svg:x` irrelevant.
it.each([
  ['the text', 'svg:x="1in"', 'horizontal-rel="paragraph"', 624 - 192],
  ['the page', 'svg:x="3in"', 'horizontal-rel="page"', 720 - 384],
  ['a letter', 'svg:x="2in"', 'horizontal-rel="char"', 624 - 192],
  ['an edge that it names', 'svg:x="1in"', 'horizontal-pos="left"', 0],
])('places drawings of text that runs to the left by %s', async (_, place, look, expected) => {
  const bytes = makeOdf('text', {
    content: `<text:p text:style-name="P"><draw:frame draw:style-name="G" text:anchor-type="char" ${place} svg:width="1in" svg:height="1in"><draw:text-box><text:p>a</text:p></draw:text-box></draw:frame>b</text:p>`,
    styles:
      `<style:style style:name="G" style:family="graphic"><style:graphic-properties style:wrap="run-through" style:${look}/></style:style>` +
      '<style:style style:name="P" style:family="paragraph"><style:paragraph-properties style:writing-mode="rl-tb"/></style:style>',
    masters:
      '<office:automatic-styles><style:page-layout style:name="L"><style:page-layout-properties fo:page-width="8.5in" fo:page-height="11in" fo:margin="1in"/></style:page-layout></office:automatic-styles>' +
      '<office:master-styles><style:master-page style:name="Standard" style:page-layout-name="L"/></office:master-styles>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [paragraph] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  const { left } = paragraph!.content![0]!.attrs!.config as { left: number }
  expect(Math.round(left)).toBe(expected)
})

// The indents are 96 px before the text and 192 px behind it; they change sides with `rl-tb`, so
// "left" moves from 96 to 192. Centring uses what is left between them: 96 + (336 - 96) / 2 = 216.
// With "paragraph" as origin the indents don't count, and just the 48 px of `svg:x` remain, which
// matter for "from-left" alone.
it.each([
  ['left', 'paragraph-content', 'lr-tb', 96],
  ['center', 'paragraph-content', 'lr-tb', 96 + (624 - 96 - 192 - 96) / 2],
  ['right', 'paragraph-content', 'lr-tb', 624 - 192 - 96],
  ['from-left', 'paragraph-content', 'lr-tb', 96 + 48],
  ['from-left', 'char', 'lr-tb', 96 + 48],
  ['from-left', 'paragraph', 'lr-tb', 48],
  ['left', 'paragraph-content', 'rl-tb', 192],
  ['right', 'paragraph-content', 'rl-tb', 624 - 96 - 96],
  ['from-left', 'paragraph-content', 'rl-tb', 624 - 96 - 48 - 96],
])(
  'places drawings at the %s of an indented paragraph by its "%s" (%s)',
  async (side, origin, direction, expected) => {
    const bytes = makeOdf('text', {
      content:
        '<text:p text:style-name="P"><draw:frame draw:style-name="G" text:anchor-type="char" svg:x="0.5in" svg:width="1in" svg:height="1in"><draw:text-box><text:p>a</text:p></draw:text-box></draw:frame>b</text:p>',
      styles:
        `<style:style style:name="G" style:family="graphic"><style:graphic-properties style:wrap="run-through" style:horizontal-pos="${side}" style:horizontal-rel="${origin}"/></style:style>` +
        `<style:style style:name="P" style:family="paragraph"><style:paragraph-properties fo:margin-left="1in" fo:margin-right="2in" style:writing-mode="${direction}"/></style:style>`,
      masters:
        '<office:automatic-styles><style:page-layout style:name="L"><style:page-layout-properties fo:page-width="8.5in" fo:page-height="11in" fo:margin="1in"/></style:page-layout></office:automatic-styles>' +
        '<office:master-styles><style:master-page style:name="Standard" style:page-layout-name="L"/></office:master-styles>',
    })
    const file = await openOfficeFile(bytes, new ReadingBudget())
    const [paragraph] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
    const { left } = paragraph!.content![0]!.attrs!.config as { left: number }
    expect(Math.round(left)).toBe(expected)
  },
)

it('has text keep off all that is seen of a turned picture', async () => {
  // A square of 1 in stands on its corner, with its middle 1 in from the left and 2 in below the paragraph's top.
  const turn = `rotate(${Math.PI / 4 - 0.001}) translate(0.2929in 2in)`
  // The 0.001 radians short of an eighth of a turn shift the corners by far less than a pixel, so
  // the sums for a square on its corner still hold.
  const bytes = makeOdf('text', {
    content: `<text:p><draw:frame draw:style-name="G" text:anchor-type="char" svg:width="1in" svg:height="1in" draw:transform="${turn}"><draw:text-box><text:p>a</text:p></draw:text-box></draw:frame>b</text:p>`,
    styles:
      '<style:style style:name="G" style:family="graphic"><style:graphic-properties draw:stroke="none" style:wrap="parallel" style:horizontal-pos="from-left" fo:margin="0in"/></style:style>',
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [paragraph] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  const { obstacle } = paragraph!.content![0]!.attrs!.config as DrawingJson
  // Unturned, the square would take 48 to 144. Its diagonal is 1.414 in, so turned it reaches
  // about 20 px further at each side, to 28 and 164. Margin and stroke are switched off in the
  // style, as they would add to this distance.
  expect([obstacle?.left, obstacle?.right].map(px => Math.round(px!))).toEqual([28, 164])
})
