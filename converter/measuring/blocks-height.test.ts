/*
 * Checks `blocksHeight` against the page itself: the same table is measured as plain JSON and
 * drawn in a view, and the height styled on the drawn `tbody` has to agree. Small builders make
 * paragraphs, cells and rows, so that each case differs only in borders, row heights or merged
 * cells.
 */
import { expect, it } from 'vitest'
import { pagePlugins } from '#office/layout/pagination/testing/paginated-view.ts'
import { documentOf } from '#office/schema/testing/document-of.ts'
import { openView } from '#office/view/testing/test-view.ts'
import type { NodeJson } from '../document-json.ts'
import { blocksHeight } from './blocks-height.ts'
import { engineLook } from './usual-look.ts'

const paragraph = (text: string, attrs = {}): NodeJson => ({
  type: 'paragraph',
  attrs: { paddingTop: 0, paddingBottom: 0, lineHeight: 1, ...attrs },
  content: [{ type: 'text', text }],
})
const cell = (text: string, attrs = {}): NodeJson => ({
  type: 'table_cell',
  attrs,
  content: [paragraph(text, { paddingTop: 3 })],
})
/**
 * A height of 1 is less than any line of text needs, so the cells decide how high the row gets.
 */
const row = (height: number, ...content: NodeJson[]): NodeJson => ({
  type: 'table_row',
  attrs: { height },
  content,
})

/**
 * Half of each line counts for the cell: 1.5 + 1.5 = 3 px more height, and 0.5 + 2.5 = 3 px less
 * room for its text.
 */
const lines = { borderTopWidth: 3, borderBottomWidth: 3, borderLeftWidth: 1, borderRightWidth: 5 }
const none = { borderTopWidth: 0, borderBottomWidth: 0, borderLeftWidth: 0, borderRightWidth: 0 }
const long = 'The people of the town had not seen it'
/**
 * Lies under a merged cell. Its text is long on purpose: if it were counted, its row would come
 * out too high.
 */
const covered = cell(long)

it.each<[what: string, rows: NodeJson[]]>([
  ['usual lines', [row(1, cell('a'), cell(long)), row(1, cell(long), cell('b'))]],
  [
    'thick lines',
    [row(1, cell('a', lines), cell(long, lines)), row(1, cell('a', lines), cell('b', lines))],
  ],
  [
    'no lines',
    [row(1, cell('a', none), cell(long, none)), row(1, cell('a', none), cell('b', none))],
  ],
  ['high rows', [row(60, cell('a'), cell(long)), row(31.5, cell('a'), cell('b'))]],
  ['cells over rows', [row(1, cell('a', { rowspan: 2 }), cell(long)), row(1, covered, cell(long))]],
  [
    'cells over columns',
    [row(1, cell(long, { colspan: 2 }), covered), row(1, cell(long), cell(long))],
  ],
])('measures tables with %s as they are drawn', (_, rows) => {
  const table: NodeJson = {
    type: 'table',
    attrs: { colgroup: [{ width: 80 }, { width: 120 }] },
    content: rows,
  }
  const view = openView({ doc: documentOf(table), plugins: pagePlugins })
  view.flush()
  const { height } = view.content.querySelector<HTMLElement>('tbody')!.style
  // The columns add up to 200 px by their own widths, so the 600 has no effect here. With 0
  // digits, the heights may differ by less than half a pixel.
  expect(blocksHeight([table], 600, engineLook)).toBeCloseTo(Number.parseFloat(height), 0)
})
