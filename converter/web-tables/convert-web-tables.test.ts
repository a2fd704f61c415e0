/*
 * Checks the way from the text of a web page to a sheet, with small pages written inside the
 * cases. Most cases encode a page, let the table pages be found in it and convert these with a
 * fresh reading budget, then compare cells, joined ranges, links or style lists. The cuts for long
 * pages and the names from web archives are checked on the functions that make them. Many pages
 * leave out closing tags on purpose, so the results also rest on the parser closing cells and rows
 * by itself.
 */
import { expect, it } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import { convertWebTables, topOfPages } from './convert-web-tables.ts'
import { findTablePages } from './table-pages.ts'

/**
 * The page needs a td or th, or no table page is found in it. The cast names just the parts of the
 * workbook that the cases look into.
 */
function convert(page: string) {
  const pages = findTablePages(new TextEncoder().encode(page))
  return convertWebTables(pages, new ReadingBudget()) as unknown as {
    sh_1: SheetSnapshot
    style: { fonts: object[]; fills: object[]; alignments: object[]; numberFormats: object[] }
  }
}

/** The filled cells of each row by their columns. */
function textOf({ cells }: SheetSnapshot): string[] {
  // Number keys come in rising order, so rows and columns do, too. A row without an entry leaves
  // no gap in the list, and a cell that has a style but no value is left out.
  return Object.values(cells!).map(row =>
    Object.entries(row!)
      .flatMap(([col, cell]) => (cell!.v === undefined ? [] : `${col}:${cell!.v}`))
      .join(' '),
  )
}

// In the second case, "a" keeps columns 0 and 1 taken down to row 1, so "c" moves to column 2. "d"
// asks for nine rows, but its table ends after row 1, which cuts it to a single cell that is no
// longer listed as joined. In the third, the inner table is three columns wide, so "g" stands in
// column 3 although its neighbour spans two.
it.each([
  [
    'lines around a table, each in a row',
    '<title>no</title><h1>Sales <i>2026</i></h1><table><tr><th>Ann<td>7.50<tr><td>Bob<td>12%</table>by hand',
    ['0:Sales 2026', '0:Ann 1:7.5', '0:Bob 1:0.12', '0:by hand'],
    [],
  ],
  [
    'joined cells, which end with their table',
    '<table><tr><td rowspan=2 colspan=2>a<td>b<tr><td>c<td rowspan=9>d</table><table><tr><td>e<td>f</table>',
    ['0:a 2:b', '2:c 3:d', '0:e 1:f'],
    [[0, 0, 1, 1]],
  ],
  [
    'a table in a cell, with room of its own',
    '<table><tr><td colspan=2>a<table><tr><td>b<td>c<td>d<tr><td>e</table>f<td>g<tr><td>h</table>',
    ['0:a 3:g', '0:b 1:c 2:d', '0:e', '0:f', '0:h'],
    [],
  ],
  [
    'names of digits, and texts of several lines',
    '<style>td{mso-number-format:"\\@"} .n{mso-number-format:General}</style><table><tr><td>12<td class=n>12<td>a <br>\n b&nbsp;<td>&nbsp;</table>',
    ['0:12 1:12 2:a\nb'],
    [],
  ],
  [
    'elements with lines of their own in a cell',
    '<table><tr><td><center>a</center>b<figure>c</figure></table>',
    ['0:a\nb\nc'],
    [],
  ],
])('lays out %s', (_what, page, rows, merged) => {
  const { sh_1 } = convert(page)
  expect(textOf(sh_1)).toEqual(rows)
  expect(sh_1.mergeCells).toEqual(merged)
})

// A hidden cell is never begun in the layout, so "e" takes column 1, right beside "c".
it('leaves no room for hidden rows and cells', () => {
  const { sh_1 } = convert(
    '<table><tr><td>a<tr style="display: none"><td>b<tr><td>c<td style="display: none">d<td>e</table>',
  )
  expect(textOf(sh_1)).toEqual(['0:a', '0:c 1:e'])
})

// The first cell asks for 200 × 1000 = 200,000 cells, more than the 100,000 that may get borders
// in a sheet. It is passed over without using up that room, so the small one still gets its
// borders. The 199 further rows are needed: the end of the table would cut the joined cell down
// without them.
it('draws the borders of joined cells behind one that is too large for it', () => {
  const { sh_1 } = convert(
    `<table border=1><tr><td rowspan=200 colspan=1000>a${'<tr><td>'.repeat(199)}</table>
      <table border=1><tr><td colspan=2>b</table>`,
  )
  const [large, small] = sh_1.mergeCells!
  expect(sh_1.cells![large![0]]![1]).toBeUndefined()
  expect(sh_1.cells![small![0]]![1]).toBeDefined()
})

// The inner cell shows 1.3 but stores 1.25, which wins. Were the stored number not dropped when
// that cell ends, 7.5 would become 1.25 as well.
it('keeps the stored number of a cell from the text behind its table', () => {
  const { sh_1 } = convert(
    '<style>td{mso-number-format:"0.0"}</style><table><tr><td><table><tr><td x:num=1.25>1.3</table>7.5</table>',
  )
  expect(textOf(sh_1)).toEqual(['0:1.25', '0:7.5'])
})

it('gives cells the look that the page says', () => {
  const { sh_1, style } = convert(
    `<style>.t{color:red;background:#eee}</style><center><table border=0>
      <tr bgcolor=yellow><td align=right><b>a</b><td class=t>b<td></table>`,
  )
  expect(style.fonts).toEqual([{ b: true }, { c: 'ff0000' }, {}])
  expect(style.fills).toEqual([{ bg: 'ffff00' }, { bg: 'eeeeee' }])
  // The centering around the table doesn't reach its cells, since a table starts with an empty
  // alignment.
  expect(style.alignments).toEqual([{ h: 'right' }, {}])
  // An empty cell is kept because the yellow of its row can be seen, but it has a style only and
  // no value.
  expect(sh_1.cells![0]![2]).toEqual({ s: 3 })
})

// Only the number 0 turns the attribute off; without a number it asks for lines. A border style in
// the CSS goes before the attribute, while border-collapse says nothing of lines.
it.each([
  ['border', true],
  ['border=2', true],
  ['border=0', false],
  ['border=1 style="border-collapse:collapse"', true],
  ['border=1 style="border:none"', false],
])('draws lines in a table with %s: %s', (attribute, hasLines) => {
  const { style } = convert(`<table ${attribute}><tr><td>a</table>`)
  expect(JSON.stringify(style).includes('808080')).toBe(hasLines)
})

// 60,000 rows of 19 characters make over 1,140,000, beyond the million from which a page counts as
// long. The cut comes at the last closing row tag near character 200,000, looked for in small and
// in capital letters.
it('shows the first rows of a long page ahead, whatever case its tags have', () => {
  const text = `<TABLE>${'<TR><TD>1</TD></TR>'.repeat(60_000)}</TABLE>`
  const [page] = topOfPages([{ text, sheetName: undefined }])!
  expect(page!.text.length).toBeLessThan(text.length / 2)
})

// Taking away the underline of a link leaves its colour, and "inherit" doesn't count as taking
// away bold.
it('lets styles take away what elements have by their names', () => {
  const { style } = convert(
    `<table><tr><th style="font-weight: normal">a<td><a style="text-decoration: none">b</a>
      <td><b style="font-weight: inherit">c</b><td style="font-style: oblique">d</table>`,
  )
  expect(style.fonts).toEqual([{}, { c: '0563c1' }, { b: true }, { i: true }])
})

// The "x" behind the spaces keeps them from being trimmed away, and lets a match for a number fail
// only after the whole run.
it.each([
  ['tags', '', '<a ', ''],
  ['spaces in a number', '<td>1.1', ' ', 'x'],
  ['spaces in a formatted number', '<td style="mso-number-format:0">1', '\u00a0', 'x'],
  ['comments in a style sheet', '<style>', '/*a', '</style>'],
])('reads a page at once that never ends its %s', (_, start, repeated, end) => {
  const read = (count: number) => convert(`<table><tr><td>a${start}${repeated.repeat(count)}${end}`)
  expect(timeAtOnce(20_000, read)).toBeLessThan(5)
})

it('gives cells the look that the page has for those of their table', () => {
  const { sh_1, style } = convert(
    `<style>.list td{background:#eee} .list .late{background:red} .other td{background:blue}</style>
      <table class=list><tr><td>a<td class=late>b</table><table><tr><td>c<td class=late>d</table>`,
  )
  expect(style.fills).toEqual([{ bg: 'eeeeee' }, { bg: 'ff0000' }])
  const styleAt = (row: number, col: number) => sh_1.cells![row]![col]?.s
  expect([styleAt(0, 0), styleAt(0, 1)]).toEqual([1, 2])
  // Outside of the list, "late" has no rule that fits, so both cells share one look without a
  // fill.
  expect([styleAt(1, 0), styleAt(1, 1)]).toEqual([3, 3])
})

// "none" doesn't start with a digit and stays text in spite of its format. The short date is read
// without regard to the order in its code, as that stands for the order of the author's country.
it('writes numbers in the formats that office programs leave in a page', () => {
  const { sh_1, style } = convert(
    `<style>.m{mso-number-format:"\\0022€\\0022\\#\\,\\#\\#0\\.00\\;\\[Red\\]0"}</style>
      <table><tr><td class=m>1234.5<td class=m>none<td style="mso-number-format:'Short Date'">2026-03-05</table>`,
  )
  expect(style.numberFormats).toEqual([{ fc: '"€"#,##0.00;[Red]0' }, { fc: 'm/d/yyyy' }])
  expect(textOf(sh_1)).toEqual(['0:1234.5 1:none 2:46086'])
})

it('follows links to pages, and no others', () => {
  const { sh_1 } = convert(
    '<table><tr><td><a href="https://a.example/">a</a><td><a href="javascript:alert(1)">b</a></table>',
  )
  // The lengths of the lists have to agree, so this also proves that the second link was dropped.
  expect(sh_1.hyperlinks).toMatchObject([{ row: 0, col: 0, location: 'https://a.example/' }])
})

// "1.234" alone could be either number. The grouping in its format makes it 1234, but a neighbour
// with 0.5 shows that the page writes decimals with a point, which makes it 1.234.
it.each([
  ['the order of days and months', "dd/mm/yyyy'>05/03/2024", 45356],
  ['a date from elsewhere', "mm/dd/yyyy'>03/05/2024", 45356],
  ['thousands before a point', "#,##0.00'>1.234", 1234],
  ['thousands and decimals', "#,##0.00'>1.234,5", 1234.5],
  ['a decimal comma', "0.0'>1,5", 1.5],
  ['per cents', "0.0%'>12,5 %", 0.125],
  ['the number beside a text', "0.00' x:num='1234.567'>1.234,57 EUR", 1234.567],
  ['decimals like those of other cells', "#,##0.00'>1.234<td>0.5", 1.234],
])('reads %s as the format of the cell says', (_, cell, value) => {
  // Each case closes the style attribute with its own quote, which leaves room for further
  // attributes and cells.
  const { sh_1 } = convert(`<table><tr><td style='mso-number-format:${cell}</table>`)
  expect(sh_1.cells![0]![0]!.v).toBe(value)
})

it('calls the sheets of a web archive what their page of contents does', () => {
  // The blank line ends the headers; a part without one is skipped.
  const part = (file: string, text: string) =>
    `--b\nContent-Location: file:///C:/${file}\nContent-Type: text/html\n\n${text}\n`
  const nameOf = (name: string, file: string) =>
    `<x:ExcelWorksheet><x:Name>${name}</x:Name><x:WorksheetSource HRef="a/${file}"/></x:ExcelWorksheet>`
  // The page of contents has no cells and becomes no sheet, but its names are still used. The
  // sheets follow in the opposite order, so names can only fit by file, not by position.
  const text = [
    'MIME-Version: 1.0\nContent-Type: multipart/related; boundary="b"\n\n',
    part('a.htm', nameOf('Jan &amp; Feb', '1.htm') + nameOf('March', '2.htm')),
    ...['2.htm', '1.htm'].map(file => part(`a/${file}`, '<table><tr><td>x</table>')),
  ]
  const pages = findTablePages(new TextEncoder().encode(text.join('')))
  expect(pages.map(({ sheetName }) => sheetName)).toEqual(['March', 'Jan & Feb'])
})
