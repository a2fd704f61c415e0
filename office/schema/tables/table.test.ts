/*
 * Checks how tables are read from HTML, filled up to full rows and columns, and rendered for the
 * editor and for the clipboard. Tables come either from markup through `parse` or straight from
 * `tableOf`, and are reduced to plain lists of widths and texts for comparison. The first import
 * binds no name and is there for its side effects.
 */
import '#office/editing/parsing/schema-parser.ts'
import { expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import { paragraphSchema } from '../testing/paragraph-schema.ts'
import { tableOf } from './testing/table-of.ts'

/**
 * Gives the first table met in the parsed slice; `??=` keeps later ones from replacing it.
 * `editorWidth` reaches `createFromDOM` as the limit for the columns.
 */
function parse(html: string, editorWidth?: number): Node {
  const element = document.createElement('div')
  element.innerHTML = html
  const { slice } = paragraphSchema
    .getDomParser()
    .parseContext(element, paragraphSchema.nodeType('area'), { editor_width: editorWidth })
  let table: Node | undefined
  slice.descendants(node => {
    if (node.is('Table')) table ??= node
  })
  return table!
}

const widthsOf = (table: Node) =>
  table.getAttrValue<{ width: number }[]>('colgroup')!.map(({ width }) => width)

/**
 * A dash marks a cell without text, so cells covered by a merged one and cells added to short rows
 * show up, too.
 */
const textsOf = (table: Node) =>
  table.getContent().map(row =>
    row
      .getContent()
      .map(cell => cell.textDescendants() || '-')
      .join(' '),
  )

// A `span` of 2 gives two columns of 30, and a width of 0 becomes 1. A width of 41 over two
// columns gives 20 each, and an editor 301 wide gives 150 each: fractions are dropped. With
// neither, a column gets 24.
it.each<[string, string, number | undefined, number[], string[]]>([
  [
    'columns and merged cells',
    '<table><colgroup><col style="width:30px" span="2"><col width="0"></colgroup><tr><td colspan="2">a</td><td rowspan="3">b</td></tr><tr><td>c</td></tr><tr></tr></table>',
    undefined,
    [30, 30, 1],
    ['a - b', 'c - -', '- - -'],
  ],
  [
    'columns by the first row',
    '<table><tr><td width="41" colspan="2">a</td></tr><tr><td>b</td><td>c</td></tr></table>',
    undefined,
    [20, 20],
    ['a -', 'b c'],
  ],
  ['no widths at all', '<table><tr><td>a</td><td>b</td></tr></table>', 301, [150, 150], ['a b']],
  [
    'headings below a merged one',
    '<table><tr><th rowspan="2">a</th><th>b</th></tr><tr><th>c</th></tr></table>',
    undefined,
    [24, 24],
    ['a b', '- c'],
  ],
])('reads a table with %s', (_case, html, editorWidth, widths, texts) => {
  const table = parse(html, editorWidth)
  expect(widthsOf(table)).toEqual(widths)
  expect(textsOf(table)).toEqual(texts)
})

it('reads how rows and cells look', () => {
  const table = parse(
    '<table height="90"><tr height="20"><td style="vertical-align: baseline; border-left: 0.2px double red; border-top: none">a</td></tr><tr height="10"><td>b</td></tr></table>',
  )
  // The rows' 20 and 10 add up to 30, so the table's height of 90 stretches each threefold, to 60
  // and 30.
  expect(table.getContent().map(({ attrs }) => attrs)).toEqual([{ height: 60 }, { height: 30 }])
  expect(table.child(0).child(0).attrs).toMatchObject({
    verticalAlign: 'top',
    borderLeftWidth: 1,
    borderLeftStyle: 'solid',
    borderLeftColor: '#ff0000',
    borderTopStyle: 'none',
  })
})

it.each([
  '<table><tr><th style="vertical-align: top">a</th></tr></table>',
  '<table><tr style="vertical-align: bottom"><td>a</td></tr></table>',
])('raises and lowers no text by where cells place it: %s', html => {
  // From the table down: row, cell, paragraph, then its text, which must carry no mark.
  const paragraph = parse(html).child(0).child(0).child(0)
  expect(paragraph.child(0).marksRaw).toEqual([])
})

it('is made with a cell for every column', () => {
  const table = paragraphSchema.nodeType('table').createFilled()
  expect([widthsOf(table), textsOf(table)]).toEqual([[24], ['-']])
})

// No `colgroup` is passed, so the widths can only come from the rows. The merged cell spans 50 px,
// yet its two columns must come out as 30 and 20 again.
it('has columns as wide as those of the copied rows that it is made around', () => {
  const rows = tableOf([30, 20, 10], [{ colspan: 2 }, '', 'c']).getContent()
  expect(widthsOf(paragraphSchema.nodeType('table').create(null, rows))).toEqual([30, 20, 10])
})

it('draws merged cells, and gives other programs only those', () => {
  const table = tableOf([30, 20], [{ colspan: 2, borderLeftWidth: 3 }, {}], ['a', 'b'])
  const shown = table.render().querySelector('table')!
  const [merged, hidden] = shown.querySelectorAll('td')
  expect(shown.style.width).toBe('50px')
  expect([merged!.colSpan, merged!.style.borderLeft]).toEqual([2, '3px solid rgb(123, 129, 135)'])
  expect(hidden!.style.display).toBe('none')
  const copy = table.render({ target: 'clipboard' })
  // Of the four cells the covered one is left out. Reading the copy back adds it again, hence two
  // dashes in the first row.
  expect(copy.querySelectorAll('td')).toHaveLength(3)
  expect(textsOf(parse(copy.firstElementChild!.outerHTML))).toEqual(['- -', 'a b'])
})

it('paints filled cells over the seams between them, where no line stands', () => {
  const red = { backgroundColor: '#ff0000' }
  const lineless = { ...red, borderLeftWidth: 0, borderRightWidth: 0 }
  const table = tableOf([30, 20, 10], [lineless, lineless, red])
  const shadowsIn = (dom: ParentNode) =>
    Array.from(dom.querySelectorAll('td'), ({ style }) => style.boxShadow !== '')
  // Only the second cell meets a filled neighbour on its left without a line between them. The
  // third has a left border of its own, which is drawn on the edge it shares with the second.
  expect(shadowsIn(table.render())).toEqual([false, true, false])
  expect(shadowsIn(table.render({ target: 'clipboard' }))).toEqual([false, false, false])
})
