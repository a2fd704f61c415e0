/*
 * Runs tables and single cases on what typed text turns into: a formula under F4 or within a call,
 * a link, or runs of styled letters. The formula tables write the selection into the string;
 * readSelected takes it out, and tokenizeFormula feeds the tested function. The rich text cases
 * start from a TextRunList and compare its final value, its runs or the span drawn from it.
 */
import { expect, it } from 'vitest'
import { FontRecord, type FontValues } from '../../model/style/part-records.ts'
import { RichTextValue } from '../../model/style/rich-text-value.ts'
import { tokenizeFormula } from '../../syntax/token-list.ts'
import { detectUrl } from './detect-url.ts'
import { cycleReferences } from './formula/cycle-references.ts'
import { findOpenFunction } from './formula/open-function.ts'
import { renderRuns } from './text/render-runs.ts'
import { TextRunList } from './text/text-run-list.ts'

const font = (values: Partial<FontValues>) => new FontRecord().assign(values)
const cellFont = font({ name: 'Calibri', size: 11, color: '000000' })

/** "|" stands at the ends of the selection. */
function readSelected(marked: string) {
  // Removing the first bar shifts the second by one: "=|A1+B2|" has bars at 1 and 7, so the range
  // is 1 to 6. The lone bar of "=A1|" gives 3 and 2, which Math.max turns into a caret at 3.
  const [start, end = start] = [marked.indexOf('|'), marked.lastIndexOf('|') - 1]
  return { text: marked.replaceAll('|', ''), range: { start, end: Math.max(start, end) } }
}

// The first four rows close the circle from A1 back to A1. A caret behind a reference stays a
// caret, while one inside it ends as a selection of the whole reference.
it.each([
  ['=A1|', '=$A$1|'],
  ['=$A$1|', '=A$1|'],
  ['=A$1|', '=$A1|'],
  ['=$A1|', '=A1|'],
  ['=A1+B|2', '=A1+|$B$2|'],
  ['=|A1+B2|', '=|$A$1+$B$2|'],
  ['=A1:B|2+1', '=A1:|$B$2|+1'],
  ['=Sheet2!A|1+1', '=|Sheet2!$A$1|+1'],
  ['=SUM(1,|2)', null],
])('turns %s into %s by F4', (before, after) => {
  const { text, range } = readSelected(before)
  expect(cycleReferences(tokenizeFormula(text), range)).toEqual(after && readSelected(after))
})

// Arguments count from 0. In the fourth row only two of the three commas belong to IF, since SUM
// is closed, and the bare bracket opens no function.
it.each([
  ['=IF(|', 'IF', 0],
  ['=IF(A1>0,|', 'IF', 1],
  ['=IF(A1,SUM(1,2,|3),4)', 'SUM', 2],
  ['=IF(A1,SUM(1,2),(|3))', 'IF', 2],
  ['=SUM(1)|', undefined, undefined],
])('finds the argument that is typed in %s', (marked, name, argument) => {
  const { text, range } = readSelected(marked)
  const found = findOpenFunction(tokenizeFormula(text), range.start)
  expect([found?.name, found?.argument]).toEqual([name, argument])
})

it.each([
  ['https://a.com/b?c=1', 'https://a.com/b?c=1'],
  ['example.com', 'http://example.com'],
  ['example.com for more', 'http://example.com'],
  ['anna@example.com', 'mailto:anna@example.com'],
  ['see example.com', null],
  ['Website:example.com', null],
  ['mailto:a@b.com', 'mailto:a@b.com'],
  ['Https://example.com', 'Https://example.com'],
  ['Mailto:a@b.com', 'Mailto:a@b.com'],
  ['50%.com', null],
  ['report.docx', null],
  ['a.com b.com', null],
  ['=HYPERLINK("a.com")', null],
  ['javascript://a.com/%0aalert(1)', null],
])('reads the link of %s as %s', (text, location) => {
  expect(detectUrl(text)).toEqual(location && { display: text, location })
})

it('stores rich text only where letters look different from their cell', () => {
  const list = TextRunList.fromValue('one two', cellFont)
  const bold = list.setStyle({ start: 4, end: 7 }, { bold: true })
  expect(bold.getFinalValue()).toEqual(
    new RichTextValue([
      { tx: 'one ', s: cellFont },
      { tx: 'two', s: font({ ...cellFont.toJSON(), bold: true }) },
    ]),
  )
  // With no run left that differs from cellFont, the value falls back to a plain string.
  expect(bold.setStyle({ start: 0, end: 7 }, { bold: false }).getFinalValue()).toBe('one two')
  expect(bold.replace({ start: 4, end: 7 }, '').getFinalValue()).toBe('one ')
  expect(TextRunList.fromValue('a\u00a0b\u0007\n').getFinalValue()).toBe('a b\n')
})

it('gives typed letters the look of those before them', () => {
  const list = TextRunList.fromValue('ab', cellFont).setStyle(
    { start: 1, end: 2 },
    { italic: true },
  )
  // The three inserts share one list, so insert must leave it unchanged. At 0 no letter comes
  // before, and the x joins the run that follows.
  const texts = (at: number) => list.insert('x', at).texts.map(run => run.text)
  expect([texts(0), texts(1), texts(2)]).toEqual([
    ['xa', 'b'],
    ['ax', 'b'],
    ['a', 'bx'],
  ])
  expect(list.isStyleActive('italic', { start: 1, end: 2 })).toBe(true)
  expect(list.isStyleActive('italic', { start: 0, end: 2 })).toBe(false)
})

it('takes nothing but a font from what a file calls one', () => {
  // Put unescaped into a style text, the quote and the semicolons would start declarations of
  // their own.
  const hostile = font({ name: 'A"; background: url(//b.com)', color: '0;top:0', size: 12 })
  const span = renderRuns(TextRunList.fromValue('text', hostile), null).querySelector('span')!
  expect(span.style.fontFamily).toBe(String.raw`"A\"; background: url(//b.com)"`)
  expect([span.style.backgroundImage, span.style.top, span.style.color]).toEqual(['', '', ''])
  expect(span.style.fontSize).toBe('12pt')
})
