/*
 * Runs small HTML tables through the parser and compares the grids of formats and merged cells
 * that come back. Fonts and colours are also tested directly, without a table, through the
 * functions that the parser relies on. Font names are looked up in a small map, so results don't
 * depend on installed fonts.
 */
import { expect, it } from 'vitest'
import { cssColorToHex } from './css-color.ts'
import { parseHtmlFont } from './html-cell-format.ts'
import { HtmlTableParser } from './html-table-parser.ts'

/**
 * Keys are in lower case because a family is lowered and stripped of quotes before the lookup.
 */
const knownFonts = new Map([['times', 'Times New Roman']])

function parse(rows: string) {
  // A parsed document runs no script and loads no picture.
  const page = new DOMParser().parseFromString(`<table>${rows}</table>`, 'text/html')
  const parser = new HtmlTableParser(page.querySelector('table'), name => knownFonts.get(name))
  return parser.run()
}

it('puts cells beside those that span several rows and columns', () => {
  const { font, mergeCells } = parse(`
    <tr><td rowspan="2" colspan="2">a</td><td style="display: none">b</td><td>c</td></tr>
    <tr><td>d</td></tr>`)
  // Object.keys skips holes, so this shows where cells begin: "a" covers columns 0 and 1 of both
  // rows, which pushes "d" to column 2.
  expect(font.map(row => Object.keys(row))).toEqual([['0', '2'], ['2']])
  expect(mergeCells).toEqual([[[2, 2, null], undefined, undefined], Array(3)])
})

it('ends a spanning cell with its table', () => {
  const { mergeCells } = parse('<tr><td rowspan="60000">a</td><td colspan="2">b</td></tr>')
  // With one row in the table, 60000 is cut to 1, so "a" spans nothing and gets no entry.
  expect(mergeCells).toEqual([[undefined, [1, 2, null], undefined]])
})

// A tag's font counts only if no other text comes before it, and the tag's own style overrules it:
// weight 400 beats the b tag.
it.each([
  { cell: '<td><b><i>a</i></b></td>', font: { bold: true, italic: true } },
  { cell: '<td>a <b>b</b></td>', font: null },
  {
    cell: '<td style="color: red"><b style="font-weight: 400">a</b></td>',
    font: { bold: false, color: 'FF0000' },
  },
  {
    cell: '<td valign="bottom" style="vertical-align: top">a</td>',
    alignment: { valign: 'bottom' },
  },
  { cell: '<td>a</td>', alignment: { valign: 'middle' } },
  {
    cell: '<td align="CENTER" valign="Top">a</td>',
    alignment: { halign: 'center', valign: 'top' },
  },
  {
    cell: '<td style="white-space: clip; text-align: end">a</td>',
    alignment: { valign: 'middle', halign: 'right', wrap: 'clip' },
  },
  { cell: '<td style="white-space: clip">a</td>', alignment: { wrap: 'clip' } },
  { cell: '<td style="border: 1px solid #ccc">a</td>', border: null },
  {
    cell: '<td style="border-bottom: 1px solid #000">a</td>',
    border: { b: [null, null, '#000000', null] },
  },
  {
    cell: '<td data-orli-quote="true" data-orli-numberformat="0%">1</td>',
    numberFormat: { fc: '0%' },
    quotePrefix: true,
  },
])('reads the look of $cell', ({ cell, ...expected }) => {
  const format = parse(`<tr>${cell}</tr>`)
  // Keeps just the top left cell of each grid.
  const first = Object.fromEntries(
    Object.entries(format).map(([part, rows]) => [part, rows[0]![0]]),
  )
  expect(first).toMatchObject(expected)
})

// 14px is 10.5pt, rounded to 11; em is not a known unit, so no size is set.
it.each([
  ['font-size: 14px', { size: 11 }],
  ['font-size: 150%', { size: 15 }],
  ['font-size: 1.2em', {}],
  [`font-family: Arial, 'Times'`, { name: 'Times New Roman' }],
  ['text-decoration: underline line-through', { strike: true, underline: true }],
])('reads the font of "%s"', (style, font) => {
  const element = document.createElement('span')
  element.setAttribute('style', style)
  expect(parseHtmlFont(element, name => knownFonts.get(name))).toEqual(font)
})

it.each([
  ['red', 'FF0000'],
  ['rgb(255, 0, 0)', 'FF0000'],
  ['hwb(0 0% 0%)', 'FF0000'],
  ['windowtext', '000000'],
  ['rgba(0, 0, 0, 0)', null],
  ['transparent', null],
  ['initial', null],
  ['', null],
])('takes the colour "%s" for %s', (text, hex) => {
  expect(cssColorToHex(text)).toBe(hex)
})
