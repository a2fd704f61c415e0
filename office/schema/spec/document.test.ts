/*
 * Checks the document schema from end to end: the state derived on loading, the preset, what may
 * stand where, and a round trip through the clipboard. The first two imports bring in no names and
 * are there for what the modules do when loaded. The loaded example is shared by the tests of its
 * group, which only read it.
 */
import '#office/editing/parsing/schema-parser.ts'
import '#office/model/selection/selection-kinds.ts'
import { describe, expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { getListText } from '../lists/list-paragraph.ts'
import {
  drawingState,
  inlineState,
  pageState,
  paragraphState,
  tableCellState,
  tableState,
} from '../node-state.ts'
import { documentOf, loadDocument } from '../testing/document-of.ts'
import { exampleDocument } from '../testing/example-document.ts'
import { documentSchema } from './document.ts'

const empty: NodeJson = { type: 'paragraph' }

describe('the derived state of a loaded document', () => {
  const root = loadDocument(exampleDocument)
  // The root's children have a fixed order: settings, styles, `invisible`, then the body at index
  // 3.
  const area = root.child(3)
  const [heading, item, table] = area.childs as [Node, Node, Node]

  it('has the sizes of its pages, the same records in the root and the body', () => {
    const page = pageState(area)
    // The content size is the page less its padding: 793.7 - 96 - 96 = 601.7 wide and 1122.52 - 96
    // - 96 = 930.52 high. The height for decoration is half of that, 465.26.
    expect(page).toMatchObject({
      page_size: { width: 793.7, height: 1122.52 },
      page_padding: { top: 96, bottom: 96, left: 96, right: 96 },
      page_content_size: { width: 601.7, height: 930.52 },
      page_decorate_height: 465.26,
      text_rect_info: { left: 0, width: 601.7 },
    })
    // `toBe` asks for the very same object, so an equal copy in the body would fail.
    expect(page.page_size).toBe(pageState(root).page_size)
    expect(page.page_content_size).toBe(pageState(root).page_content_size)
  })

  it('gives headings and text the styles of the document', () => {
    const spacing = (block: Node) => {
      const { paddingTop, paddingBottom, lineHeight } = paragraphState(block).css_attrs!
      return [paddingTop, paddingBottom, lineHeight]
    }
    expect(spacing(heading)).toEqual([16, 0, 1.15])
    expect(spacing(item)).toEqual([0, 8, 1.15])
    const marksOf = (node: Node) => inlineState(node).marks!.map(({ type }) => type.name)
    expect(heading.child(0).marks[0]!.getValue()).toBe(16)
    expect(marksOf(item.child(3))).toEqual(['font_size', 'font_family', 'strong'])
  })

  it('numbers lists', () => {
    // The heading is in no list, so its list text is empty and not undefined.
    expect([getListText(heading), getListText(item)]).toEqual(['', '1.'])
  })

  it('has the grid of tables', () => {
    expect(tableState(table)).toMatchObject({ width: 300, col_left_arr: [0, 200] })
    // The columns start at 0 and 200 in a table 300 wide. The first cell spans both and so is 300
    // wide. The second is covered by the cell at row 0, column 0, and isn't displayed, but keeps
    // its own place: left 200, width 300 - 200 = 100.
    expect(table.child(0).childs.map(tableCellState)).toMatchObject([
      { display: true, view_colspan: 2, left: 0, width: 300 },
      { display: false, covered_idx: { row_index: 0, col_index: 0 }, left: 200, width: 100 },
    ])
  })

  it('has the geometry of pictures', () => {
    // The path leads to the second row, its second cell, the first paragraph there and the picture
    // in it.
    const info = drawingState(table.child(1).child(1).child(0).child(0)).geometryInfo!
    expect([info.getRectWidth(), info.getRectHeight()]).toEqual([64, 48])
    expect(info.getImageFileId()).toBe('image1.png')
  })
})

describe('a new document', () => {
  const root = (documentSchema.getPreset() as RootNode).updateState()

  it('has all that a document needs', () => {
    expect(root.attrs).toMatchObject({ schema: 13, type: 'document' })
    expect(root.childs.map(({ type, childCount }) => [type.name, childCount])).toEqual([
      ['settings', 0],
      ['style_editor', 7],
      ['invisible', 0],
      ['edit_area', 1],
      ['page_decorate', 7],
    ])
    // Child 0 is the style of plain text, so child 6 is the sixth heading style, and its level is
    // 5 because levels count from 0.
    expect(root.child(1).child(6).attrs).toEqual({
      lineHeight: 1.15,
      headingId: '_heading5',
      headingLevel: 5,
    })
    // Writing the preset as JSON and loading it must give an equal document, so nothing that `eq`
    // compares may get lost or be filled in differently.
    expect(loadDocument(root.toJSON()).eq(root)).toBe(true)
  })

  it('has its cursor in the body', () => {
    // The settings take 1 position, the seven empty styles with their parent 7 * 2 + 2 = 16, and
    // the empty `invisible` 2. The body therefore opens at 19, its paragraph at 20, and the first
    // place for text is 21.
    expect(documentSchema.getInitialSelection(root).$from().pos).toBe(21)
  })
})

it.each([
  ['page_break', 'edit_area', true],
  ['page_break', 'table_cell', false],
  ['page_break', 'header', false],
  ['horizontal_rule', 'header', true],
  ['picture', 'invisible', true],
  ['chart', 'invisible', false],
  ['chart', 'paragraph', true],
])('tells whether a %s may stand in a %s: %s', (child, name, isValid) => {
  // The body has to start with a basic block, so a page break alone would be refused there
  // whatever the rule for page breaks. `invisible` and `paragraph` take no blocks, so for them the
  // child stands alone.
  const takesBlocks = name !== 'invisible' && name !== 'paragraph'
  const children = [...(takesBlocks ? [empty] : []), { type: child }]
  const content = documentSchema.nodesFromJSON(children)
  // Content that doesn't fit gives undefined instead of an error, which is what the next line
  // tests.
  const parent = documentSchema.nodeType(name).maybeCreateChecked(null, content)
  expect(parent !== undefined).toBe(isValid)
})

it('reads what it gave other programs', () => {
  const shape: NodeJson = {
    type: 'shape',
    attrs: { config: { type: 'ellipse', width: 90, height: 60 } },
    content: [{ type: 'text_box', content: [empty] }],
  }
  const root = documentOf(
    { type: 'paragraph', attrs: { headingId: 'a', headingLevel: 2 }, content: [shape] },
    { type: 'horizontal_rule' },
    { type: 'page_break' },
    empty,
  )
  const copy = document.createElement('div')
  // The clipboard form of the body is put into a plain `div`, and the parser is told to read that
  // as an `edit_area`.
  copy.append(root.child(3).render({ target: 'clipboard' }))
  const parsed = documentSchema
    .getDomParser()
    .parse(copy, documentSchema.nodeType('edit_area')).node
  const heading = parsed.child(0)
  // Four blocks go out and five come back: an extra paragraph stands between the rule and the page
  // break.
  expect(parsed.childs.map(({ type }) => type.name)).toEqual([
    'paragraph',
    'horizontal_rule',
    'paragraph',
    'page_break',
    'paragraph',
  ])
  expect(heading.attrs).toMatchObject({ headingId: 'a', headingLevel: 2 })
  expect(heading.child(0).attrs.config).toMatchObject({ type: 'ellipse', width: 90 })
  expect(heading.child(0).child(0).type.name).toBe('text_box')
})
