/*
 * Checks how `SpaceFiller` parts paragraphs, tables and cells for a given height, and how it joins
 * them again. Each test draws real pages from node JSON, hands the block's element to `fillPage`
 * with a space in px, and reads the result off the chain of segments. Most of the state sits in
 * the elements themselves: a later fill of the same element starts from the cut that the one
 * before left, so the order of calls within a test matters. The listener for new segments does
 * nothing here.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { allSegments } from '#office/view/core/pm-element/segments.ts'
import { openPages, paragraph, table } from '../testing/paginated-view.ts'
import { FillResult } from './fit.ts'
import { SpaceFiller } from './space-filler.ts'

const { ALL, PARTIAL, NONE } = FillResult

/**
 * Gives the element of the first block in the edit area. It has to be flushed first, as the filler
 * works with sizes that are stored when the block is drawn.
 */
function draw(block: NodeJson): Element {
  const view = openPages(block)
  view.flush()
  return view.doc.query('/edit_area', true)!.node.firstChild!.dom!
}

/**
 * One number for each segment, from first to last: `[2, 3]` is a paragraph cut below its second
 * line, `[5]` one that is whole.
 */
const linesOf = (block: Element) =>
  allSegments(block).map(segment => segment.querySelectorAll('.orli-o-doc-pm-line').length)

/** Five lines of 20 px, with 10 px above and below. */
const fiveLines = paragraph('1\n2\n3\n4\n5', { paddingTop: 10, paddingBottom: 10 })

// The spacing on both sides counts: n lines need 10 + 20n + 10 px. So 120 takes all five, 75 takes
// two (60) but not three (80), and 39 is one px short of a single line.
it.each([
  ['all in a space that is just high enough', 120, false, ALL, [5]],
  ['what fits between its spacing', 75, false, PARTIAL, [2, 3]],
  ['nothing when its first line is too high', 39, false, NONE, [5]],
  ['one line on an empty page, however low that is', 5, true, PARTIAL, [1, 4]],
])('leaves of a paragraph %s', (_case, space, page_empty, type, lines) => {
  const block = draw(fiveLines)
  expect(new SpaceFiller(() => {}).fillPage(block, space, { page_empty }).type).toBe(type)
  expect(linesOf(block)).toEqual(lines)
})

// One filler has to serve all of these calls, since each keeps its own record of the spaces it cut
// for.
it('takes back what fits again', () => {
  const block = draw(fiveLines)
  const filler = new SpaceFiller(() => {})
  const fill = (space: number) => {
    const { type, dirty } = filler.fillPage(block, space)
    return [type, dirty, linesOf(block)]
  }
  expect(fill(60)).toEqual([PARTIAL, true, [2, 3]])
  expect(fill(60)).toEqual([PARTIAL, false, [2, 3]])
  expect(fill(80)).toEqual([PARTIAL, true, [3, 2]])
  // Not even one line fits, and `fillPage` returns before it joins anything: the cut made for 80
  // px stays, and nothing is dirty.
  expect(fill(30)).toEqual([NONE, false, [3, 2]])
  expect(fill(500)).toEqual([ALL, true, [5]])
})

// Both calls have 45 px, room for one line (40). The first ignores `linesTogether`. The second
// must not take the cut as known, because `endsAnywhere` differs, and one line above is fewer than
// the two demanded.
it('cuts a paragraph anew for the same space when its lines are to stand together again', () => {
  const block = draw(fiveLines)
  const filler = new SpaceFiller(() => {})
  filler.linesTogether = 2
  expect(filler.fillPage(block, 45, { endsAnywhere: true }).type).toBe(PARTIAL)
  expect(linesOf(block)).toEqual([1, 4])
  expect(filler.fillPage(block, 45).type).toBe(NONE)
})

/** The texts of the visible cells in each row of each segment, with the rows that they cover. */
const cellsOf = (block: Element) =>
  allSegments(block).map(segment =>
    [...segment.querySelectorAll('tr')].map(row =>
      [...row.cells]
        .filter(cell => cell.style.display !== 'none')
        .map(cell => `${cell.textContent}${cell.rowSpan > 1 ? `/${cell.rowSpan}` : ''}`)
        .join(' '),
    ),
  )

// Borders take a pixel between rows.
it.each([
  [
    'between rows',
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
    30,
    50,
    [['a b'], ['c d']],
  ],
  ['not at all when one cell has no room', [['1\n2\n3', 'b']], 0, 10, [['123 b']]],
  ['through a row, each cell on its own', [['1\n2\n3', 'b']], 0, 45, [['12 b'], ['3 ']]],
  ['not through a row that is to be higher', [['a'], ['1\n2\n3']], 60, 110, [['a'], ['123']]],
  [
    'through a cell over three rows',
    [
      ['1\n2\n3/3', 'a'],
      ['', 'b'],
      ['', 'c'],
    ],
    30,
    42,
    [['12/3 a'], ['3/2 b', 'c']],
  ],
  [
    'with a row whose cell from above has more text than the rows have room',
    [
      ['1\n2\n3\n4\n5/2', 'a'],
      ['', 'b'],
    ],
    30,
    82,
    [['1234/2 a', 'b'], ['5 ']],
  ],
])('cuts a table %s', (_case, rows, height, space, cells) => {
  // A cell that goes on below the cut covers what is left of its rows: one over three rows, cut
  // after the first, has a `rowSpan` of 0 + 3 - 1 = 2 in the rest.
  const block = draw(table(rows, height))
  new SpaceFiller(() => {}).fillPage(block, space)
  expect(cellsOf(block)).toEqual(cells)
  // A new filler knows of no earlier cuts, but finds the segments by their links, so it can still
  // join them. Texts and row spans must then equal those of a table that was never cut.
  new SpaceFiller(() => {}).fillPage(block, 1000)
  expect(cellsOf(block)).toEqual(cellsOf(draw(table(rows, height))))
})

it('cuts through no row that is to stay together, if there are rows above it', () => {
  const { content = [], ...rest } = table([['1\n2\n3'], ['4\n5\n6']], 0)
  const together = (row: NodeJson) => ({ ...row, attrs: { height: 0, keep_together: true } })
  const block = draw({ ...rest, content: content.map(together) })
  const filler = new SpaceFiller(() => {})
  filler.fillPage(block, 110)
  expect(cellsOf(block)).toEqual([['123'], ['456']])
  // Now the first row itself is too high and has none above it to end the page with, so it is cut
  // after two lines (40 px) although it is to stay together.
  filler.fillPage(block, 45)
  expect(cellsOf(block)).toEqual([['12'], ['3', '456']])
})

it('cuts through no such row either where all rows are kept with the next one, and no page has room for them', () => {
  const { content = [], ...rest } = table([['1\n2\n3'], ['4\n5\n6']], 0)
  // The mark has to reach the paragraphs, as a row is judged by its first text. The rows get their
  // own attributes afterwards, which would otherwise be left without the mark.
  const kept = JSON.stringify(content).replaceAll('"attrs":{}', '"attrs":{"keepWithNext":true}')
  const together = (row: NodeJson) => ({ ...row, attrs: { height: 0, keep_together: true } })
  const block = draw({ ...rest, content: (JSON.parse(kept) as NodeJson[]).map(together) })
  const filler = new SpaceFiller(() => {})
  // Six lines need 120 px and a page has 110, so the rows can't all stand together. The page still
  // has to end between them.
  filler.fillPage(block, 110, { page_empty: true, textHeight: 110 })
  expect(cellsOf(block)).toEqual([['123'], ['456']])
})

it('cuts tables within tables once for each page, and joins them again', () => {
  const inner = table([['1\n2\n3\n4\n5', 'a\nb\nc']], 0)
  const cell = (...content: NodeJson[]) => ({ type: 'table_cell', attrs: { rowspan: 1 }, content })
  const cells = [cell(paragraph('start'), inner, paragraph('end')), cell(paragraph('x'))]
  const outer = table([['', '']], 0)
  const block = draw({ ...outer, content: [{ ...outer.content![0]!, content: cells }] })
  const filler = new SpaceFiller(() => {})
  const textsOf = () => allSegments(block).map(segment => segment.textContent)
  filler.fillPage(block, 65)
  // Fills the rest as the next page would. As a later segment it stays in place and the new part
  // goes in before it, which makes three segments.
  filler.fillPage(allSegments(block)[1]!, 45)
  expect(textsOf()).toEqual(['start12abx', '34c', '5end'])
  filler.fillPage(block, 1000)
  expect(textsOf()).toEqual(['start12345abcendx'])
})

// Each paragraph takes 20 + 10 px below the cell's margin of 15, so two end at exactly 75 and one
// px less leaves one. Both edges of the cut must show the cell's full margins, 25 below and 15
// above.
it.each([
  ['up to the space below the last paragraph', 75, ['12', 25, 15, '345']],
  ['no further than its margin', 74, ['1', 25, 15, '2345']],
])('keeps the text of a cell from the edges that a cut makes, %s', (_case, space, parts) => {
  const block = table([['']], 0)
  const line = (text: string) => paragraph(text, { paddingTop: 0, paddingBottom: 10 })
  Object.assign(block.content![0]!.content![0]!, {
    attrs: { marginTop: 15, marginBottom: 25, borderTopWidth: 0, borderBottomWidth: 0 },
    content: ['1', '2', '3', '4', '5'].map(line),
  })
  const dom = draw(block)
  const { height } = dom.getBoundingClientRect()
  const filler = new SpaceFiller(() => {})
  filler.fillPage(dom, space)
  const [front, rest] = allSegments(dom).map(segment => {
    const cell = segment.querySelector('td')!.getBoundingClientRect()
    const lines = [...segment.querySelectorAll('.orli-o-doc-pm-line')]
    const above = lines[0]!.getBoundingClientRect().top - cell.top
    const below = cell.bottom - lines.at(-1)!.getBoundingClientRect().bottom
    return { text: segment.textContent, above: Math.round(above), below: Math.round(below) }
  })
  expect([front!.text, front!.below, rest!.above, rest!.text]).toEqual(parts)
  filler.fillPage(dom, 500)
  expect(dom.getBoundingClientRect().height).toBe(height)
})

// With `spaceEndsWithPage` the 10 px below the last line needn't fit: 10 + 3 × 20 = 70 holds three
// lines, and 110 all five.
it('cuts a paragraph in a cell where its lines end, whatever space is below the last one', () => {
  const block = table([['']], 0)
  Object.assign(block.content![0]!.content![0]!, {
    attrs: { borderTopWidth: 0, borderBottomWidth: 0 },
    content: [fiveLines, paragraph('end')],
  })
  const filler = new SpaceFiller(() => {})
  filler.spaceEndsWithPage = true
  const textsFor = (space: number) => {
    const dom = draw(block)
    filler.fillPage(dom, space)
    return allSegments(dom).map(segment => segment.textContent)
  }
  expect(textsFor(70)).toEqual(['123', '45end'])
  expect(textsFor(110)).toEqual(['12345', 'end'])
})

it('keeps the frame of a cell out of the footer, whatever space is below the last paragraph on the page', () => {
  const block = table([['']], 0)
  const line = (text: string) => paragraph(text, { paddingTop: 0, paddingBottom: 60 })
  Object.assign(block.content![0]!.content![0]!, {
    attrs: { borderTopWidth: 0, borderBottomWidth: 0 },
    content: ['1', '2', '3'].map(line),
  })
  const dom = draw(block)
  const { height } = dom.getBoundingClientRect()
  // What the frame adds to the stored height, taken while the table is whole, so that the drawn
  // height can be compared with the stored one after the cut.
  const borders = height - heightOf(dom)
  const filler = new SpaceFiller(() => {})
  filler.spaceEndsWithPage = true
  filler.fillPage(dom, 105)
  expect(allSegments(dom).map(segment => segment.textContent)).toEqual(['12', '3'])
  // Two paragraphs with all their spacing would take 160 px; the space below the second is
  // shortened.
  expect(heightOf(dom)).toBe(125)
  expect(dom.getBoundingClientRect().height).toBe(125 + borders)
  filler.fillPage(dom, 500)
  // Joining must also undo the shortened space, or the table would stay too low.
  expect(dom.getBoundingClientRect().height).toBe(height)
})
