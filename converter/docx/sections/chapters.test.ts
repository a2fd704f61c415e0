/*
 * Checks how headers repeat the headings of the text. A body with numbered headings and a header
 * made of STYLEREF fields is converted, and the result is read back as pairs: the text of the
 * block where a run of pages begins, and the header that those pages show. The sections and
 * headers come from `page_decorate`, the blocks they point at from `edit_area`. One case asks
 * `Chapters` directly, without a conversion.
 */
import { expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { PageSection } from '#office/schema/containers/page-sections.ts'
import { convertBody, p, rootPart, textOf } from '../testing/convert-body.ts'
import { Chapters } from './chapters.ts'

const level = (text: string, index: number) =>
  `<w:lvl w:ilvl="${index}"><w:start w:val="1"/><w:numFmt w:val="decimal"/><w:lvlText w:val="${text}"/></w:lvl>`
const numbering = `<w:abstractNum w:abstractNumId="0">${level('Part %1.', 0)}${level('%1.%2', 1)}</w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>`
/**
 * Outline level and list level share one index, counted from 0, while the fields count from 1:
 * index 0 is what `STYLEREF 1` finds.
 */
const heading = (text: string, index: number) =>
  p(
    text,
    `<w:outlineLvl w:val="${index}"/><w:numPr><w:ilvl w:val="${index}"/><w:numId w:val="1"/></w:numPr>`,
  )
const repeat = (code: string) =>
  `<w:fldSimple w:instr="STYLEREF ${code}"><w:r><w:t>saved</w:t></w:r></w:fldSimple>`
const section = '<w:sectPr><w:headerReference w:type="default" r:id="head"/></w:sectPr>'

/** By the text of the first block, what the headers of the pages show that begin with it. */
function headersIn(body: string, ...codes: string[]): string[][] {
  return headersWith('', body, ...codes)
}

function headersWith(settings: string, body: string, ...codes: string[]): string[][] {
  const fields = codes.map(repeat).join('<w:r><w:t xml:space="preserve">, </w:t></w:r>')
  const payload = convertBody(body + section, {
    numbering,
    settings,
    headers: { head: `<w:p>${fields}</w:p>` },
  })
  const { attrs, content } = rootPart(payload, 'page_decorate')
  const blocks = rootPart(payload, 'edit_area').content!
  // `block` is an index into the blocks of the text, and `header.normal` the name under which the
  // header is found among the decorations.
  return (attrs!.sections as PageSection[]).map(({ block, header }) => {
    const shown = content!.find(
      ({ type, attrs: own }) => type === 'header' && own?.type === header.normal,
    )
    return [textOf([blocks[block]!]), textOf([shown!])]
  })
}

itInTestFonts('repeats the latest headings in headers, also with their numbers', () => {
  const body = [
    p('cover'),
    heading('One', 0),
    p('a'),
    heading('First', 1),
    p('b'),
    heading('Second', 1),
    // The page begins with an empty line.
    '<w:p><w:r><w:br w:type="page"/></w:r></w:p><w:p/>',
    heading('Two', 0),
    heading('Third', 1),
  ].join('')
  // The cover shows One and First although both come later, since a level with no earlier heading
  // falls back to its first one. The number of One appears as Part 1, without the full stop of its
  // pattern.
  expect(headersIn(body, '&quot;Titre 1&quot;', '1 \\n', '2', '2 \\s')).toEqual([
    ['cover|', 'One, Part 1, First, 1.1|'],
    ['→One|', 'One, Part 1, First, 1.1|'],
    ['→Second|', 'One, Part 1, Second, 1.2|'],
    ['|', 'Two, Part 2, Third, 2.1|'],
  ])
})

itInTestFonts(
  'names the chapter of a page’s first line where the file asks for that, and none before the first one',
  () => {
    const body = [
      p('cover'),
      heading('One', 0),
      p('a'),
      heading('First', 1),
      p('b'),
      heading('Two', 0),
      p('c'),
    ].join('')
    const settings = '<w:compat><w:compatSetting w:name="namesTopChapters" w:val="1"/></w:compat>'
    // Level 2 also counts higher headings here, so page One shows One twice, and Two takes the
    // place of First, which belongs to the chapter before.
    expect(headersWith(settings, body, '1', '2')).toEqual([
      ['cover|', ', |'],
      ['→One|', 'One, One|'],
      ['→First|', 'One, First|'],
      ['→Two|', 'Two, Two|'],
    ])
  },
)

it('keeps what is stored where the text has no such heading', () => {
  expect(headersIn(p('a'), '1')).toEqual([['a|', 'saved|']])
})

it('has no title for the top of a text whose headings are still to come', () => {
  // With `isWhole` true the same call would give undefined, and the stored text would stay.
  const top = new Chapters([{ type: 'paragraph' }], new Map(), {
    isWhole: false,
    namesTopChapters: false,
  })
  expect(top.titleOf(0)).toEqual({ text: '', number: '' })
})

itInTestFonts('repeats no headings where there are too many to draw a header for each', () => {
  // This is the string's own `repeat`, not the field builder above.
  const headers = headersIn(heading('a', 0).repeat(500), '1')
  expect(headers.length).toBeLessThan(120)
  expect(headers.at(-1)).toEqual(['a|', '|'])
})

it('has the number of the chapter before that of the page, where pages are numbered so', () => {
  // `$&` puts the matched closing tag back, so the page numbering lands inside the section.
  const chapterSection = section.replace(
    '</w:sectPr>',
    '<w:pgNumType w:chapStyle="1" w:chapSep="period"/>$&',
  )
  const payload = convertBody(heading('One', 0) + heading('Two', 0) + chapterSection, {
    numbering,
    headers: {
      head: '<w:p><w:fldSimple w:instr="PAGE"><w:r><w:t>1</w:t></w:r></w:fldSimple></w:p>',
    },
  })
  const { content } = rootPart(payload, 'page_decorate')
  const headers = content!.filter(
    ({ type, content: own }) => type === 'header' && textOf(own!) !== '|',
  )
  expect(headers.map(({ content: own }) => textOf(own!))).toEqual(['1.1|', '2.1|'])
})
