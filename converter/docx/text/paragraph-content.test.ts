/*
 * Converts small WordprocessingML snippets with `bodyOf` and checks what the resulting paragraphs
 * say of line heights, page starts, fonts, letter spacing and points at a line's end. Most tests
 * pair a snippet with a variant that differs in one setting, font or size, and compare the two
 * results or both with fixed values. Line heights are read with `lineHeightOf`, or from the
 * `lineBox` attribute where the height for a certain letter size matters. The tests share no
 * state, so their order is free.
 */
import { expect, it } from 'vitest'
import { pxFromPt } from '#common/css-units.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { lineHeightFor, readLineBox } from '#common/text/lines/line-box.ts'
import { bodyOf, lineHeightOf, p } from '../testing/convert-body.ts'

itInTestFonts('leaves out the gap that fonts ask for between lines where the file says so', () => {
  const run = '<w:r><w:rPr><w:rFonts w:ascii="Arial"/></w:rPr><w:t>a</w:t></w:r>'
  const heightOf = (settings: string) =>
    lineHeightOf(bodyOf(`<w:p>${run}</w:p>${p('')}`, { settings })[0])!
  const without = heightOf('<w:compat><w:noLeading/></w:compat>')
  // The ratio is about 1.0295, and two digits allow less than 0.005 either way, so equal heights
  // would fail.
  expect(heightOf('') / without).toBeCloseTo(1.15 / 1.117, 2)
})

// On several lines, `lineFontIn` lets a higher font win only with more than 8 characters for each
// line after the first. The 2 signs beside 650 Latin characters don't reach that.
it('gives titles in two scripts even lines, whichever has more letters', () => {
  const fonts = '<w:rFonts w:ascii="Arial" w:eastAsia="MS Gothic"/>'
  const run = (text: string) => `<w:r><w:rPr>${fonts}</w:rPr><w:t>${text}</w:t></w:r>`
  const heightOf = (...texts: string[]) =>
    lineHeightOf(bodyOf(`<w:p>${texts.map(run).join('')}</w:p>${p('')}`)[0])
  const latin = heightOf('Introduction')
  const both = heightOf('Introduction ', '検査')
  expect(both).not.toBe(latin)
  // Latin leads by 13 characters to 2 in the first title, East Asian by 10 to 2 in the second. On
  // a single line the higher font wins, whichever leads.
  expect(both).toBe(heightOf('A ', '検査に関する詳細要件'))
  // One word in a long text leaves most of its lines as they are.
  expect(heightOf('Introduction '.repeat(50), '検査')).toBe(latin)
})

it('has East Asian lines as high as their font makes them, or that of most systems where none is named', () => {
  const heightOf = (fonts: string, settings?: string) =>
    lineHeightOf(
      bodyOf(`<w:p><w:r><w:rPr>${fonts}</w:rPr><w:t>検査</w:t></w:r></w:p>${p('')}`, {
        settings,
      })[0],
    )!
  const usual = heightOf('<w:rFonts w:eastAsia="SimSun"/>')
  const high = heightOf('<w:rFonts w:eastAsia="Microsoft YaHei"/>')
  expect(high / usual).toBeGreaterThan(1.25)
  expect(heightOf('')).toBe(usual)
  // A `w:themeFontLang` without an East Asian language leads to the height of Microsoft YaHei,
  // here to within 0.5; leaving out the whole element doesn't.
  expect(heightOf('', '<w:themeFontLang w:val="en-US"/>')).toBeCloseTo(high, 0)
  expect(heightOf('', '<w:themeFontLang w:val="en-US" w:eastAsia="zh-CN"/>')).toBe(usual)
})

it.each([
  ['Courier', 56],
  ['Courier New', 49],
])('has room on a page for as many lines in %s as its author saw', (font, expected) => {
  // `w:sz` counts half points, so this is 11 pt.
  const fonts = `<w:rFonts w:ascii="${font}"/><w:sz w:val="22"/>`
  const [line] = bodyOf(p('a', '<w:spacing w:line="276" w:lineRule="auto"/>', fonts) + p(''))
  // Rounding down leaves a narrow window: 56 lines need a height above 714.35 / 57, about 12.53
  // pt, and of at most 714.35 / 56, about 12.76 pt.
  expect(Math.floor(pxFromPt(714.35) / lineHeightOf(line)!)).toBe(expected)
})

it('notes where its author saw pages begin', () => {
  const seen = '<w:lastRenderedPageBreak/>'
  const text = `${seen}<w:t>One</w:t><w:tab/>${seen}<w:t>two</w:t>`
  const body = bodyOf(`<w:p><w:r>${text}<w:br w:type="page"/>${seen}<w:t>three</w:t></w:r></w:p>`)
  // Positions count from the start of each part: "One" and the tab make 4, and the page break sets
  // the count back to 0. The break itself is the middle node, without starts.
  expect(body.map(({ attrs }) => attrs?.pageStarts)).toEqual([[0, 4], undefined, [0]])
})

it('takes no page to begin where a cell only goes back to the one before', () => {
  const cell = (text: string) => `<w:tc><w:p><w:r>${text}</w:r></w:p></w:tc>`
  const seen = '<w:lastRenderedPageBreak/>'
  const row = [`<w:t>One</w:t>${seen}<w:t>two</w:t>`, `${seen}<w:t>three</w:t>`].map(cell).join('')
  const table = bodyOf(`<w:tbl><w:tr>${row}</w:tr></w:tbl>`).find(({ type }) => type === 'table')
  const texts = table!.content![0]!.content!.map(({ content }) => content![0]!)
  // The 3 is the length of "One". The starts of both cells are joined, so a 0 from the second
  // would show up here.
  expect(texts.flatMap(({ attrs }) => attrs?.pageStarts ?? [])).toEqual([3])
})

it('makes a single line as high as its largest letters, also where the others are small', () => {
  const run = (text: string, size: number) =>
    `<w:r><w:rPr><w:sz w:val="${size}"/></w:rPr><w:t>${text}</w:t></w:r>`
  const heightOf = (runs: string) => lineHeightOf(bodyOf(`<w:p>${runs}</w:p>${p('')}`)[0])
  // The small letters lead by 9 to 1, yet the asterisk's font sets the height.
  expect(heightOf(run('*', 22) + run('See below', 16))).toBe(heightOf(run('*', 22)))
})

it('has a line of raised letters alone as high as others', () => {
  const boxOf = (rest: string) =>
    readLineBox(bodyOf(p('(signature)', '', `<w:sz w:val="24"/>${rest}`))[0]!.attrs!.lineBox)!
  const raised = boxOf('<w:vertAlign w:val="superscript"/>')
  // Raised letters of 12 pt are handed on as such of 10 pt.
  expect(lineHeightFor(raised, pxFromPt(10))).toBe(lineHeightFor(boxOf(''), pxFromPt(12)))
})

it('has no line higher for larger letters of another script that it has room for', () => {
  const run = (text: string, rest: string) =>
    `<w:r><w:rPr><w:rFonts w:ascii="Calibri" w:cs="Mangal"/><w:sz w:val="22"/><w:szCs w:val="20"/>${rest}</w:rPr><w:t>${text}</w:t></w:r>`
  // `w:cs` puts this run in Mangal at 10 pt, while the year stays in Calibri at 11 pt.
  const hindi = run('सभी अभिभावकों को सूचित किया जाता है ', '<w:cs/>')
  const [paragraph] = bodyOf(`<w:p>${hindi}${run('2026', '')}</w:p>${p('')}`)
  const box = readLineBox(paragraph!.attrs!.lineBox)!
  expect(lineHeightFor(box, pxFromPt(11))).toBe(box.height)
  expect(lineHeightFor(box, pxFromPt(10))).toBe(box.height)
})

it.each([
  ['15', 'both', true],
  ['15', 'left', undefined],
  ['14', 'both', undefined],
])(
  'in mode %s, spaces of text aligned to "%s" become narrower for a word: %s',
  (mode, align, expected) => {
    const settings = `<w:compat><w:compatSetting w:name="compatibilityMode" w:val="${mode}"/></w:compat>`
    const [paragraph] = bodyOf(p('a b', `<w:jc w:val="${align}"/>`), { settings })
    // Each of the last two rows fails one of the two conditions in `lookAttrs`; the attribute is
    // then left out, not false.
    expect(paragraph!.attrs?.narrowsSpaces).toBe(expected)
  },
)

itInTestFonts(
  'has rows of spaces half as wide as East Asian signs, where the text asks for it',
  () => {
    const settings = '<w:compat><w:balanceSingleByteDoubleByteWidth/></w:compat>'
    const [paragraph] = bodyOf(p('a b    c', ''), { settings })
    // The single space stays with its letters. Those in a row grow from 2.5 pt to 5 pt, half of
    // the letter size.
    const [before, spaces, after] = paragraph!.content!
    expect([before!.text, spaces!.text, after!.text]).toEqual(['a b', '    ', 'c'])
    // In Times New Roman of 10 pt, where a space is 2.5 pt wide.
    expect(spaces!.marks).toContainEqual({ _: 'letter_spacing', value: 2.5 })
    const run = (text: string, more = '') =>
      `<w:r><w:rPr>${more}</w:rPr><w:t xml:space="preserve">${text}</w:t></w:r>`
    // A row of spaces counts as one across runs, though no run here holds more than one space.
    const [parted] = bodyOf(`<w:p>${run('a ')}${run(' ', '<w:i/>')}${run(' c')}</w:p>`, {
      settings,
    })
    // Reads the last mark only, so the spacing has to come after others such as italics.
    const texts = parted!.content!.map(({ text, marks = [] }) => [text, marks.at(-1)?.value])
    expect(texts).toEqual([
      ['a', undefined],
      [' ', 2.5],
      [' ', 2.5],
      [' ', 2.5],
      ['c', undefined],
    ])
  },
)

it('has letters of South Asia in the font for complex scripts, whoever wrote them', () => {
  const [paragraph] = bodyOf(
    p('No. ៥ខែ', '', '<w:rFonts w:ascii="Times New Roman" w:cs="Courier New"/>'),
  )
  const fonts = paragraph!.content!.map(({ text, marks }) => [
    text,
    marks?.find(({ _ }) => _ === 'font_family')?.value,
  ])
  // The Khmer digit goes with the letters after it.
  expect(fonts).toEqual([
    ['No. ', 'Times New Roman'],
    ['៥ខែ', 'Courier New'],
  ])
})

itInTestFonts.each([
  ['1.', 'Arial'],
  ['שלום', 'Calibri'],
])('draws a tab in Calibri after "%s" in %s', (before, expected) => {
  const run = (font: string, text: string) =>
    `<w:r><w:rPr><w:rFonts w:ascii="${font}"/><w:sz w:val="20"/></w:rPr>${text}</w:r>`
  const [paragraph] = bodyOf(
    `<w:p>${run('Arial', `<w:t>${before}</w:t>`)}${run('Georgia', '<w:t>\u202c</w:t>')}${run('Calibri', '<w:tab/>')}</w:p>`,
  )
  const tab = paragraph!.content!.find(({ type }) => type === 'tab')
  // The invisible U+202C in Georgia is passed over: the tab takes Arial from "1.", but keeps its
  // own Calibri after Hebrew.
  expect(tab!.marks!.find(({ _ }) => _ === 'font_family')!.value).toBe(expected)
})

it('has no point stand behind a line’s end where its author forbids it', () => {
  const insideOf = (text: string, value: string) =>
    bodyOf(p(text, `<w:overflowPunct w:val="${value}"/>`))[0]!.attrs?.keepsPointsInside
  // It takes both a value of 0 and an East Asian point; the full stop of "OK." is none.
  expect([insideOf('好。', '0'), insideOf('好。', '1'), insideOf('OK.', '0')]).toEqual([
    true,
    undefined,
    undefined,
  ])
})
