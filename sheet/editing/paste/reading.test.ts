/*
 * Checks how clipboard content becomes cells: plain text through `readTextCells`, markup through
 * `parseClipboardHtml` and then `readHtmlCells` or `readImage`. Most cases are tables of input and
 * expected rows, compared by value alone. The later tests look at format, links, notes and picture
 * size, and make sure that parsing neither loads nor runs what the markup refers to.
 */
import { expect, it } from 'vitest'
import { RichTextValue } from '../../model/style/rich-text-value.ts'
import type { CellMode } from './html-table-data-reader.ts'
import { parseClipboardHtml } from './parse-clipboard-html.ts'
import type { PastedCells } from './pasted-cells.ts'
import { readHtmlCells } from './read-html-cells.ts'
import { readImage } from './read-image.ts'
import { readTextCells } from './read-text-cells.ts'

/**
 * `Array.from` also visits the holes of a sparse row, which `map` alone would skip, so a missing
 * cell compares as null.
 */
const valuesOf = (cells: PastedCells | null) =>
  cells?.data.map(row => Array.from(row, cell => cell?.value ?? null))

// A break at the very end starts no row, so `\n` is one empty cell and `a\n\n` is two rows. In the
// case with `hi`, doubled quotes become single ones, the `!` after the closing quote is appended,
// and `5"` keeps its quote because it doesn't begin with one.
it.each([
  ['a\tb\nc', [['a', 'b'], ['c']]],
  ['a\r\nb\r\n', [['a'], ['b']]],
  ['a\n\n', [['a'], ['']]],
  ['\n', [['']]],
  ['a\t"x\ny"\tb', [['a', 'x\ny', 'b']]],
  ['"x\r\ny"\r\nb', [['x\ny'], ['b']]],
  ['"say ""hi"""!\t5"', [['say "hi"!', '5"']]],
  ['"open\tb\nc', [['"open', 'b'], ['c']]],
])('reads the text %j', (text, rows) => {
  expect(valuesOf(readTextCells(text))).toEqual(rows)
})

function readHtml(html: string, mode: CellMode = 'text') {
  return readHtmlCells(parseClipboardHtml(html), mode, name => name)
}

/**
 * One cell for each way to carry content: a formula, a number shown as a percentage, rich text as
 * JSON, and an object that is no cell value. The modes differ in which of these they take: the
 * last cell gives an empty string as `orli-formula`, but its text `b` as `orli-value`.
 */
const own = `<td data-sheets-formula="=R[-1]C" data-orli-repr="3">3</td>
  <td data-orli-value="0.5" data-orli-repr="50%">50%</td>
  <td data-orli-value="{&quot;t&quot;:&quot;r&quot;,&quot;v&quot;:[{&quot;tx&quot;:&quot;a&quot;}]}">a</td>
  <td data-orli-value="{}">b</td>`
const rich = new RichTextValue([{ tx: 'a', s: null }])

// In the last case only the second cell's text departs from its `data-orli-repr`, so it reads as
// `60%`, while the first still matches and keeps its formula.
it.each<[string, string, unknown[][], CellMode?]>([
  ['rows without a table', '<meta charset="utf-8"><tr><td>a</td><td>b</td></tr>', [['a', 'b']]],
  ['cells without a row', '<body><!--StartFragment--><td>a<td>b</body>', [['a', 'b']]],
  [
    'a table between paragraphs',
    '<p>a</p><table><tr><td>b<td>c<tr><td>d</table><p>e</p>',
    [['a'], ['b', 'c'], ['d'], ['e']],
  ],
  [
    'runs of one line',
    '<div><b>Hello </b><i>wide\n   world</i><br>next</div>',
    [['Hello wide world'], ['next']],
  ],
  ['lines of code', '<pre>a\n  b</pre>', [['a'], ['b']]],
  ['the lines of a cell', '<table><td><p>a<br>\n b</p><p>c</p></table>', [['a\nb\nc']]],
  ['text between columns as nothing', '<table><col width=9>x<tr><td>a</table>', [['a']]],
  [
    'what is for older programs as nothing',
    '<!--[if !a]--><p>old</p><!--[endif]--><style>p{}</style><script>x</script><p>new</p>',
    [['new']],
  ],
  [
    'a spreadsheet of an office program',
    `<html xmlns:x="urn:x"><head><style><!--td {mso-a:b;}--></style></head><body><table>
      <!--StartFragment--><col width=64 style='width:48pt'><tr><td class=xl65>a</td></tr>
      <![if !x]><tr height=0><td></td></tr><![endif]><!--EndFragment--></table></body></html>`,
    [['a']],
  ],
  [
    'a formula of another program',
    `<google-sheets-html-origin><table><tr><td data-sheets-value="{}"
      data-sheets-formula="=R[0]C[1]">7</td></tr></table></google-sheets-html-origin>`,
    [['=R[0]C[1]']],
  ],
  ['its own formulas and values', own, [['=R[-1]C', 0.5, rich, '']], 'orli-formula'],
  ['its own values alone', own, [['3', 0.5, 'a', 'b']], 'orli-value'],
  [
    'its own formulas where nobody has changed the text',
    own.replace('>50%<', '>60%<'),
    [['=R[-1]C', '60%', 'a', 'b']],
  ],
])('reads %s', (_, html, rows, mode) => {
  expect(valuesOf(readHtml(html, mode))).toEqual(rows)
})

it('reads the look of a cell from style sheets, tags and the elements around it', () => {
  const format = readHtml(`
    <style><!-- td.x {color: #00ff00} td {color: red; background: yellow; border: 1px solid red} --></style>
    <table><tr><td class="x">a<td class="x" style="color: blue">b</table>
    <div style="color: red"><b>c</b>d</div>`)!.readFormat!()
  // `td.x` wins over `td` although it stands first, as it is more specific, and the inline blue
  // wins over both. `c` and `d` share a line and so make one cell, which is bold although only `c`
  // is.
  expect(format.font.map(row => [...row])).toEqual([
    [{ color: '00FF00' }, { color: '0000FF' }],
    [{ color: 'FF0000', bold: true }],
  ])
  expect(format.fill[0]![0]).toEqual({ bg: 'FFFF00' })
  expect(format.border[0]![0]).toBeNull()
})

it('keeps links that lead to the web, and notes', () => {
  const cells = readHtml(`<table><tr>
    <td data-sheets-note="n"><a href="https://a.org/">a</a>
    <td><a href="javascript:x.org">b</a></table>
    <a href="https://b.org/"><img src="x"></a>`)!
  // The `javascript:` link is dropped but its cell stays, as null. The link around the picture
  // forms a row of its own below the table.
  expect(cells.links).toEqual([['https://a.org/', null], ['https://b.org/']])
  expect(cells.notes).toEqual([['n', null], [null]])
})

it('lets nothing of the markup load or run', async () => {
  const before = performance.getEntriesByType('resource').length
  const html = `<img src="/paste-probe.png" onerror="window.pasted = 1">
    <style>@import "/paste-probe.css"; p {background: url(/paste-probe.gif)}</style><p>a</p>`
  // `readFormat` is called as well, since the style sheet with the import and the background
  // matters only there.
  readHtml(html)?.readFormat?.()
  // Loading is asynchronous, so a request needs a moment to show up among the resource entries.
  await new Promise(resolve => setTimeout(resolve, 50))
  const loaded = performance
    .getEntriesByType('resource')
    .slice(before)
    .map(({ name }) => name)
  expect(loaded.filter(name => name.includes('paste-probe'))).toEqual([])
  expect(window).not.toHaveProperty('pasted')
})

it('takes a table without cells for nothing', () => {
  expect(readHtml('<table><tr></tr></table>')).toBeNull()
})

it('reads the size of a picture in any unit', () => {
  const html = '<img src="https://a.org/b.png" style="width: 3in; height: 50%">'
  // 3in is 3 × 96 = 288px. The percentage has no size in pixels and gives undefined.
  expect(readImage(parseClipboardHtml(html))).toMatchObject({ width: 288, height: undefined })
})
