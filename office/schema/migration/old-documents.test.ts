/*
 * Runs small documents of versions 1 to 12 through the real `documentMigrator` and checks what
 * becomes of their lists, headings, marks, tables, comments and drawings. Most tests build blocks,
 * wrap them with `oldDocument` in the version under test, and look at the body that comes out in
 * the current schema. Two go further: one compares text positions before and after by the
 * collected remapping, and the last creates nodes straight in the schema of version 7 without
 * migrating anything.
 */
import { describe, expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { getListText } from '../lists/list-paragraph.ts'
import { documentMigrator } from './document-migrator.ts'
import type { MigrationOptions } from './json/json-doc-migrator.ts'
import { oldDocument, paragraph } from './testing/old-document.ts'

const list = (type: string, ...items: readonly (readonly NodeJson[])[]): NodeJson => ({
  type,
  content: items.map(content => ({ type: 'list_item', content })),
})
const cell = (...content: readonly NodeJson[]): NodeJson => ({ type: 'table_cell', content })
const table = (...rows: readonly (readonly NodeJson[])[]): NodeJson => ({
  type: 'table',
  content: rows.map(content => ({ type: 'table_row', content })),
})
/**
 * The kind also serves as the id, so a test can tell by the id which drawing it has before it.
 */
const graph = (type: string): NodeJson => ({
  type: 'graph',
  attrs: { orligraph: type, config: { type } },
})

const open = (json: NodeJson, options?: MigrationOptions) =>
  documentMigrator.migrate(json, [], options).getDoc()
const body = (root: RootNode) => root.queryChildNode('edit_area', true)!
/** The blocks that a document of the version has for these. */
const raise = (schema: number, ...blocks: readonly NodeJson[]) =>
  body(open(oldDocument(schema, blocks))).childs

// Without attributes the document counts as version 1. The code block comes out as a paragraph,
// and the settings, styles and page decoration that it lacked are filled in.
it('opens a document of version 1', () => {
  const root = open({
    type: 'doc',
    content: [
      { type: 'invisible', content: [graph('rect')] },
      { type: 'code_block', content: [{ type: 'text', text: 'a' }] },
      table([cell(paragraph('b'))]),
    ],
  } as NodeJson)
  expect(root.attrs).toMatchObject({ schema: 13, type: 'document' })
  expect(root.childs.map(({ name, childCount }) => [name, childCount])).toEqual([
    ['settings', 0],
    ['style_editor', 7],
    ['invisible', 1],
    ['edit_area', 2],
    ['page_decorate', 7],
  ])
  expect(body(root).childs.map(({ name }) => name)).toEqual(['paragraph', 'table'])
})

describe('a document of version 7', () => {
  it('takes the steps of each version in turn', () => {
    const result = documentMigrator.migrate(oldDocument(7, [paragraph('a')]))
    const versions = result.getJsonMigrationSteps().map(({ version }) => version)
    const counts = [7, 8, 9, 10, 11, 12].map(
      version => versions.filter(other => other === version).length,
    )
    // Counts alone wouldn't notice steps of different versions that ran mixed up, so the order is
    // compared as well: sorting by version must change nothing.
    expect(counts).toEqual([11, 2, 3, 2, 1, 1])
    expect(versions).toEqual([...versions].sort((a, b) => Number(a) - Number(b)))
  })

  it('keeps its lists, in which paragraphs now stand by themselves', () => {
    const inner = list('ordered_list', [paragraph('c'), paragraph('d')])
    const bullets = list('bullet_list', [list('bullet_list', [paragraph('f')])])
    const blocks = raise(7, list('ordered_list', [paragraph('b'), inner]), bullets)
    // The blocks are b, c, d and f. The inner list becomes a deeper level of the outer one, with
    // the same id, and counts from 1 again. A second paragraph in an item, here d, gets no number,
    // only the indent of its level: 2 × 30 = 60. The outer bullet item has no paragraph of its own
    // and leaves no block, yet f still shows the bullet of the second level.
    expect(blocks.map(getListText)).toEqual(['1.', '1.', '', '○'])
    expect(blocks[1]!.attrs.listId).toBe(blocks[0]!.attrs.listId)
    expect(blocks[2]!.attrs).toMatchObject({ indentLeft: 60, indentFirst: 60 })
  })

  it('goes on with a list after a line in one of its items', () => {
    const inner = list('ordered_list', [paragraph('c')])
    const item = [paragraph('a'), { type: 'horizontal_rule' }, paragraph('b'), inner]
    // The skipped block is the horizontal rule. It doesn't end the list: b stays indented by one
    // level, 30, and c is still level 1, counted from 0, of the list that a began.
    const [first, , second, third] = raise(7, list('ordered_list', item))
    expect(second!.attrs).toMatchObject({ indentLeft: 30, indentFirst: 30 })
    expect(third!.attrs).toMatchObject({ listId: first!.attrs.listId, listLevel: 1 })
  })

  it('has headings that are paragraphs', () => {
    const [heading] = raise(7, {
      ...paragraph('a'),
      type: 'heading',
      attrs: { orlihead: 'h', level: 3 },
    })
    // Levels count from 0 now, so 3 becomes 2.
    expect(heading).toMatchObject({ name: 'paragraph', attrs: { headingId: 'h', headingLevel: 2 } })
  })

  it("says by today's names how far lines are indented, and how large text is", () => {
    const attrs = {
      paddingLeft: '20px',
      textIndent: true,
      textMark: [{ _: 'font_size', value: '14pt' }, { _: 'gone' }],
    }
    const given = paragraph('a', attrs)
    const small = { type: 'text', text: 'b', marks: [{ _: 'font_size', value: 9 }] }
    const [block] = raise(7, { ...given, content: [...given.content!, small] })
    // A first-line indent adds 30 to the left one, 20 + 30 = 50. The mark `gone`, which the schema
    // doesn't know, is dropped. `toEqual` also makes sure that no attribute stays behind under its
    // old name.
    expect(block!.attrs).toEqual({
      indentLeft: 20,
      indentFirst: 50,
      textMarks: [{ _: 'font_size', value: 14 }],
    })
    // The first text was given no size here and ends up with the 14 of its paragraph; the second
    // keeps its own 9.
    expect(block!.childs.map(({ marksRaw }) => marksRaw[0]!.getValue())).toEqual([14, 9])
  })

  it('has links that are coloured and underlined like other text', () => {
    const link = { _: 'link', href: 'https://a.b' }
    const blocks = raise(
      7,
      paragraph('a', {}, link, { _: 'code' }),
      paragraph('b', {}, link, { _: 'color', value: '#ff0000' }),
    )
    const marks = blocks.map(block => block.child(0).marksRaw.map(mark => mark.toJSON()))
    // Links used to bring their look with them; now it is spelled out as marks. The link's blue
    // only fills in where the text has no colour, so red stays. The code mark doesn't survive.
    expect(marks).toEqual([
      [link, { _: 'color', value: '#0F7BE9' }, { _: 'underline' }],
      [link, { _: 'color', value: '#ff0000' }, { _: 'underline' }],
    ])
  })

  it('gets a cell for every column of a table that has empty rows', () => {
    const three = ['a', 'b', 'c'].map(text => cell(paragraph(text)))
    const [, grid] = raise(7, table(three, [], three.slice(1)))
    // The rows start with 3, 0 and 2 cells, and the widest sets the number of columns. The table
    // gave no column widths, so each column gets 24.
    expect(grid!.childs.map(({ childCount }) => childCount)).toEqual([3, 3, 3])
    expect(grid!.attrs.colgroup).toEqual([{ width: 24 }, { width: 24 }, { width: 24 }])
  })

  it('takes in the styles that were stored apart from it', () => {
    const style = {
      h0: {
        attrs: { lineHeight: '2', paddingTop: '12pt' },
        marks: { bold: true, italic: false, fontsize: '20pt', other: 1 },
      },
    }
    const root = open(oldDocument(7, [paragraph('a')]), { style })
    // The first style is untouched and shows the former line height of 1.5. `h0` lands in the
    // second one: 12pt of padding are 16 px, while the font size stays in points. Marks that are
    // false or unknown are left out.
    expect(
      root
        .child(1)
        .childs.slice(0, 2)
        .map(({ attrs }) => attrs),
    ).toEqual([
      { lineHeight: 1.5 },
      {
        headingId: '_heading0',
        headingLevel: 0,
        lineHeight: 2,
        paddingTop: 16,
        textMarks: [{ _: 'strong' }, { _: 'font_size', value: 20 }],
      },
    ])
  })
})

// Steps report how they move positions apart from the change itself, so the two could drift apart.
// The blocks are chosen to make texts move: lists and quotes lose their wrappers, and the empty
// row gains a cell behind the first text, which shifts those after it.
it('knows where each text of an old document went', () => {
  const drawing = { type: 'paragraph', content: [graph('rect'), { type: 'text', text: 'after' }] }
  const json = oldDocument(
    7,
    [
      table([cell(list('bullet_list', [paragraph('in a cell')]))], []),
      { type: 'blockquote', content: [table([cell(paragraph('quoted'))]), paragraph('below')] },
      list('ordered_list', [paragraph('one'), list('ordered_list', [paragraph('two')])]),
      drawing,
    ],
    [{ type: 'invisible', content: [graph('line'), graph('image')] }],
  )
  const texts = (root: Node) => {
    const found: [number, string][] = []
    root.descendants((node, pos) => {
      if (node.isText) found.push([pos, node.textDescendants()])
    })
    return found
  }
  const result = documentMigrator.migrate(json)
  // These positions are those of the document as version 7 read it, before any step, which is
  // where the remapping starts.
  const before = texts(documentMigrator.fetch(7).nodeFromJSON(json))
  // Guards the comparison below, which two empty lists would pass as well.
  expect(before).toHaveLength(6)
  expect(before.map(([pos, text]) => [result.getRemapping().map(pos), text])).toEqual(
    texts(result.getDoc()),
  )
})

describe('a document of version 8', () => {
  it('has comments on blocks that reach from one to the next', () => {
    const commented = (text: string, ids: string) => paragraph(text, { orlicomment: ids })
    const [first, second, grid] = raise(8, commented('a', 'x'), commented('b', 'y'), {
      ...table([cell(paragraph('c', {}, { _: 'discussion', id: ['w'] }))]),
      attrs: { orlicomment: 'z' },
    })
    // A comment on a paragraph now covers the break after it, from the end of a to the start of b.
    // A table follows b, and it takes no start for y. The table's own comment has both ends on the
    // table and is also put on the text inside, ahead of the text's own w.
    expect(first!.attrs).toEqual({ trackingEnd: ['x'] })
    expect(second!.attrs).toEqual({ trackingStart: ['x'], trackingEnd: ['y'] })
    expect(grid!.attrs).toMatchObject({ trackingStart: ['z'], trackingEnd: ['z'] })
    const text = grid!.queryNode('text', true)!
    expect(text.marksRaw.map(mark => mark.toJSON())).toEqual([{ _: 'tracking', id: ['z', 'w'] }])
  })
})

describe('a document of version 9', () => {
  it('has a type for each kind of drawing', () => {
    const kinds = ['image', 'line', 'connect_line', 'ellipse']
    const [block] = raise(9, { type: 'paragraph', content: kinds.map(graph) })
    expect(block!.childs.map(({ name }) => name)).toEqual([
      'picture',
      'connector',
      'connector',
      'shape',
    ])
    // Pictures are told by their node type now, so their config holds the plain shape `rect`. The
    // paddings are filled in because the graph stored none.
    expect(block!.child(0).attrs).toEqual({
      id: 'image',
      config: { type: 'rect', paddingLeft: 2, paddingTop: 4, paddingRight: 2, paddingBottom: 2 },
    })
  })

  it('has its floating drawings in one place before the body', () => {
    const floating = (type: string) => ({ type: 'invisible', content: [graph(type)] })
    const styles = documentMigrator.fetch(9).getPresetJson().content![1]!
    // The styles are given after the two floating parts, yet come out before them; the two parts
    // are joined into one, with a still ahead of b.
    const root = open(oldDocument(9, [paragraph('a')], [floating('a'), floating('b'), styles]))
    expect(root.childs.map(({ name }) => name)).toEqual([
      'settings',
      'style_editor',
      'invisible',
      'edit_area',
      'page_decorate',
    ])
    expect(root.child(2).childs.map(({ attrs }) => attrs.id)).toEqual(['a', 'b'])
  })
})

// 16px are 12pt, and 1.5 is a share of the default 11, which makes 16.5. The paragraph keeps that
// fraction, while the mark on the text answers 17. What can't be read becomes 11.
it.each([
  ['12pt', 12, 12],
  ['16px', 12, 12],
  ['1.5', 16.5, 17],
  ['big', 11, 11],
])('reads the font size "%s" of version 12', (value, size, textSize) => {
  const mark = { _: 'font_size', value }
  const [block] = raise(12, paragraph('a', { textMarks: [mark] }, mark))
  expect(block!.attrs.textMarks).toEqual([{ _: 'font_size', value: size }])
  expect(block!.child(0).marksRaw[0]!.getValue()).toBe(textSize)
})

it.each([
  ['ordered_list', { order: '1' }, {}],
  ['ordered_list', { order: '3' }, { order: 3 }],
  ['ordered_list', { order: 'x' }, {}],
  ['paragraph', { orlicomment: ' a b' }, { orlicomment: ['a', 'b'] }],
  ['table_cell', { borderTopStyle: 'double' }, { borderTopStyle: 'solid' }],
  ['table_cell', { verticalAlign: 'baseline' }, { verticalAlign: 'top' }],
])('reads a %s of version 7 with %o', (name, attrs, expected) => {
  // Old values are already put right when the old schema creates the node, before any step sees
  // them. The comment ids are split at spaces, and the leading space yields no empty id.
  expect(documentMigrator.fetch(7).nodeType(name).create(attrs).attrs).toMatchObject(expected)
})
