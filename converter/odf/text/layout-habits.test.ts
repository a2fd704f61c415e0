/*
 * Opens small ODF texts and checks how the habits of the program that wrote them show in spaces,
 * indents and line heights. Habits come from a `settings.xml` or from the generator in `meta.xml`,
 * while the Chinese lines vary only by font. Some tests read the `word/document.xml` that the
 * opened file offers, where lengths are in 1/20 pt. Others convert on to blocks with lengths in
 * px, so their expected points are multiplied by 96/72.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { convertDocx } from '../../docx/convert-docx.ts'
import { lineHeightOf, rootPart } from '../../docx/testing/convert-body.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { makeOdf } from '../testing/make-odf.ts'

/** 12 pt letters in lines 13.4 pt high, which are doubled */
const styles = `<style:style style:name="P" style:family="paragraph">
  <style:paragraph-properties fo:line-height="200%" fo:margin-top="20pt" fo:margin-bottom="10pt"/>
  <style:text-properties fo:font-family="Liberation Sans" fo:font-size="12pt"/></style:style>`

/**
 * Values stand in the XML as text, so a boolean is passed as 'true' or 'false', the strings that
 * `readLayoutHabits` compares with.
 */
const settingsWith = (...items: readonly (readonly [name: string, value: string])[]) => {
  const written = items.map(
    ([name, value]) => `<config:config-item config:name="${name}">${value}</config:config-item>`,
  )
  return {
    'settings.xml': `<a xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0">${written.join('')}</a>`,
  }
}

// The doubled line leaves 13.4 pt free, which is 268. Where that counts as part of the spaces, 400
// - 268 = 132 remain above, and 200 - 268 ends at 0 below.
it.each([
  ['have the room of wide lines in the space between them', 'true', [132, 0]],
  ['have it beside that space in newer files', 'false', [400, 200]],
])('paragraphs %s', async (_, isFormer, expected) => {
  // `joinsLineRoom` also needs `joinsSpaces`, so the first setting is 'false' in both cases and
  // only the second one varies.
  const bytes = makeOdf('text', {
    content: '<text:p text:style-name="P">a</text:p>',
    styles,
    parts: settingsWith(['AddParaTableSpacing', 'false'], ['UseFormerLineSpacing', isFormer]),
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const text = JSON.stringify(file.readXml('word/document.xml'))
  // Without a match both numbers become NaN, which fails the comparison below.
  const [, above, below] = /"w:before":"(\d+)","w:after":"(\d+)"/.exec(text) ?? []
  expect([Number(above), Number(below)]).toEqual(expected)
})

// Between the paragraphs meet 10 pt below the first and 20 pt above the second: the larger is 20,
// the sum 30.
it.each([
  [
    'the larger of two spaces between paragraphs in files of Word',
    'MicrosoftOffice/15.0 MicrosoftWord',
    20,
  ],
  ['both spaces in other files without settings', 'ODFPY/1.4.1', 30],
])('has %s', async (_, program, pt) => {
  const bytes = makeOdf('text', {
    content: '<text:p text:style-name="P">a</text:p><text:p text:style-name="P">b</text:p>',
    styles,
    parts: {
      'meta.xml': `<office:document-meta><office:meta><meta:generator>${program}</meta:generator></office:meta></office:document-meta>`,
    },
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [first, second] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  // A second block without `paddingTop` adds nothing.
  const space = Number(first!.attrs!.paddingBottom) + Number(second!.attrs!.paddingTop ?? 0)
  expect(space).toBeCloseTo((pt * 96) / 72, 1)
})

// The margin of 20 pt is 400. A line within the indents adds its 2 pt and its padding of 8 pt: 400
// + 40 + 160 = 600.
it.each([
  ['its indent, with the line outside of it', 'true', 400],
  ['the line, which begins at its indent', 'false', 600],
])('text with a line at its left begins at %s', async (_, isInverted, expected) => {
  const bytes = makeOdf('text', {
    content: '<text:p text:style-name="P">a</text:p>',
    styles:
      '<style:style style:name="P" style:family="paragraph"><style:paragraph-properties fo:margin-left="20pt" fo:border-left="2pt solid #000000" fo:padding-left="8pt"/></style:style>',
    parts: settingsWith(['InvertBorderSpacing', isInverted]),
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const text = JSON.stringify(file.readXml('word/document.xml'))
  expect(Number(/"w:ind","attributes":{"w:left":"(\d+)"/.exec(text)?.[1])).toBe(expected)
})

// Points that a line of 10 pt letters is high. The Western font is the same in each case, so the
// Asian one decides.
it.each([
  ['Noto Sans CJK SC', 14.48],
  ['SimSun', 11.41],
  ['Liberation Serif', 11.5],
])('Chinese lines in %s are as high as the font has them', async (font, pt) => {
  const bytes = makeOdf('text', {
    content: '<text:p text:style-name="P">中文</text:p>',
    styles: `<style:style style:name="P" style:family="paragraph"><style:text-properties style:font-name-asian="${font}" fo:font-family="Liberation Serif" fo:font-size="10pt" style:font-size-asian="10pt"/></style:style>`,
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  const [paragraph] = rootPart(convertDocx(file, new FileImages(file)), 'edit_area').content!
  expect(lineHeightOf(paragraph)).toBeCloseTo((pt * 96) / 72, 0)
})
