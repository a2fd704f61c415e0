/*
 * Checks how a document's styles reach its headings and what happens to marks when text is edited,
 * joined or pasted, and then how backgrounds and indents are written as CSS. In the documents
 * built here, child 1 of the root holds the styles and child 3 the text, so positions are counted
 * from offsetAt(3): one more enters the area, and two more enter its first paragraph.
 */
import '#office/editing/parsing/schema-parser.ts'
import { expect, it } from 'vitest'
import type { MarkJson } from '#office/model/marks/mark-json.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { StyleEditorNode } from '../containers/style-editor.ts'
import { paragraphState } from '../node-state.ts'
import { documentSchema } from '../spec/document.ts'
import { documentOf } from '../testing/document-of.ts'

const fontSize = (value: number): MarkJson => ({ _: 'font_size', value })
const heading = (level: number, marks: readonly MarkJson[] = []): NodeJson => ({
  type: 'paragraph',
  attrs: { headingId: `id${level}`, headingLevel: level },
  content: [{ type: 'text', text: 'a', marks }],
})
/** As it is written: without marks where there are none. */
const plain = ({ marks, ...node }: NodeJson) => (marks?.length ? { ...node, marks } : node)
/**
 * Reads the size from the marks of the block's first text, where a style's size shows up as well
 * as one of the text's own.
 */
const sizeOf = (block: Node) => block.child(0).marks.find(({ type }) => type.name === 'font_size')

// The second paragraph is a plain one and shows that the space above belongs to the heading, while
// both share the line height.
it('gives headings a look of their own where the document has none for them', () => {
  const [first, text] = documentOf(heading(0), { type: 'paragraph' }).child(3).childs
  expect(paragraphState(first!).css_attrs).toMatchObject({
    paddingTop: 26.666666666666664,
    paddingBottom: 8,
    lineHeight: 1.15,
  })
  expect(sizeOf(first!)!.getValue()).toBe(24)
  expect(paragraphState(text!).css_attrs).toMatchObject({ paddingTop: 0, lineHeight: 1.15 })
})

it('changes all headings that follow a style when the style changes', () => {
  const root = documentOf(heading(0), heading(0, [fontSize(9)]), heading(1))
  const styles = root.child(1) as StyleEditorNode
  const { node, offset } = styles.getStyleParagraphData(0)!
  const style = node.copyWithAttrs({ textMarks: [fontSize(30)] })
  // The 1 steps past the opening of the style editor, and offset is the style's place inside it.
  const from = root.offsetAt(1) + 1 + offset
  const changed: RootNode = root.replace(from, from + node.nodeSize, Slice.from(style))
  // The first heading follows its style to 30. The second has a size of its own and keeps 9, and
  // the third has another level, whose style still says 20.
  expect(changed.child(3).childs.map(block => sizeOf(block)!.getValue())).toEqual([30, 9, 20])
})

it('gives words of a heading the look of the paragraph that they join, however many do', () => {
  const text = (words: string, marks: readonly MarkJson[] = []): NodeJson => {
    return { type: 'text', text: words, marks }
  }
  const own = [fontSize(9)]
  const title = { ...heading(0), content: [text('cd'), text('ef', own)] }
  const doc = documentOf({ type: 'paragraph', content: [text('ab')] }, title)
  // From here 0 is before the a and 2 after the b. Leaving the first paragraph and entering the
  // heading takes one position each, so 4 is before the c.
  const start = doc.offsetAt(3) + 2
  const join = (from: number, to: number) => {
    const joined = doc.replace(start + from, start + to)
    const { content } = joined.child(3).child(0).toJSON()
    // Both joins start from the same document, so its state is computed afresh before the next
    // one.
    doc.updateState({ force: true })
    return content
  }
  // Removing only the border gives abcd without a size: cd had its size from the heading's style
  // and loses it. ef keeps the 9 that it was given.
  expect(join(2, 4)).toEqual([text('abcd'), text('ef', own)].map(plain))
  // Here the b and the c go too, which leaves ad. The result must be the same when the cut runs
  // through both texts.
  expect(join(1, 5)).toEqual([text('ad'), text('ef', own)].map(plain))
})

it('keeps the size of words that become a heading of that size, and may be none again', () => {
  // 24 is also the size that a heading of level 0 gets from its style, so the text's own mark
  // could be taken for an inherited one and dropped.
  const content = [{ type: 'text', marks: [fontSize(24)], text: 'a' }]
  const doc = documentOf({ type: 'paragraph', content })
  const block = doc.child(3).child(0)
  const title = block.copyWithAttrs({ headingId: 'a', headingLevel: 0 })
  const start = doc.offsetAt(3) + 1
  const changed = doc.replace(start, start + block.nodeSize, Slice.from(title))
  expect(changed.child(3).child(0).toJSON().content).toEqual(content)
})

it('keeps the size of a part of a text that joins a heading of that size', () => {
  const text = { type: 'text', marks: [fontSize(24)], text: 'bc' }
  const doc = documentOf(heading(0), { type: 'paragraph', content: [text] })
  // This is the end of the heading, after its a. The next three positions are the end of the
  // heading, the start of the paragraph and the b, so only the c is left to join.
  const end = doc.offsetAt(3) + 3
  const { content } = doc
    .replace(end, end + 3)
    .child(3)
    .child(0)
    .toJSON()
  expect(content).toEqual([
    { type: 'text', text: 'a' },
    { ...text, text: 'c' },
  ])
})

it('leaves out of pasted text what says only that it is like any other', () => {
  const doc = documentOf({ type: 'paragraph' })
  const body = document.createElement('div')
  // A normal weight and a transparent background are what text has anyway, so they must not become
  // marks.
  body.innerHTML = '<span style="font-weight: 400; background-color: transparent">x</span>'
  const pos = doc.offsetAt(3) + 2
  const { slice } = documentSchema.getDomParser().parseContext(body, doc.resolve(pos))
  const pasted = doc.replace(pos, pos, slice).child(3).child(0)
  expect(pasted.toJSON().content).toEqual([{ type: 'text', text: 'x' }])
})

it('finds the styles by their levels', () => {
  const styles = documentOf(heading(0)).child(1)
  if (!(styles instanceof StyleEditorNode)) throw new Error('no style editor')
  // The index is the level plus one, with level -1 for the style that comes first. Level 6 has no
  // style: its index is NaN and its node null.
  expect([-1, 0, 5, 6].map(level => styles.getStyleParagraphIdx(level))).toEqual([
    0,
    1,
    6,
    Number.NaN,
  ])
  expect(styles.getStyleParagraphNode(6)).toBeNull()
})

it('draws the number of a heading as large as the heading', () => {
  const item = { ...heading(1), attrs: { headingId: 'a', headingLevel: 1, listId: 'n' } }
  const area = { type: 'edit_area', attrs: { listMap: { n: { type: 'ol' } } }, content: [item] }
  const json = documentSchema.getPresetJson()
  // The area of the preset is replaced as a whole, because the heading needs a listMap that has
  // its list.
  const root = documentSchema.nodeFromJSON({
    ...json,
    content: json.content!.toSpliced(3, 1, area),
  })
  const block = (root as RootNode).updateState().child(3).child(0)
  // The size is that of the style for level 1. The item itself sets no marks, neither on its text
  // nor for its marker.
  expect(paragraphState(block).list_marks_json).toEqual([fontSize(20)])
})

it('gives pasted headings ids that the document does not have', () => {
  const box = {
    type: 'shape',
    attrs: { id: 's', config: { type: 'rect', width: 50, height: 50 } },
    content: [{ type: 'text_box', content: [heading(1)] }],
  }
  const root = documentOf(heading(0), { type: 'paragraph', content: [box] })
  const body = document.createElement('div')
  // id0 is taken by a heading of the text and id1 by one inside a shape. The two b are new to the
  // document but clash with each other.
  const ids = ['id0', 'b', 'b', 'id1']
  body.innerHTML = `<p>x</p>${ids.map(id => `<h3 orlihead="${id}">a</h3>`).join('')}`
  const { slice } = documentSchema.getDomParser().parseContext(body, root.resolve(21))
  // The first child is the plain paragraph, which is skipped. An h3 gives level 2, as levels count
  // from 0.
  const headings = slice.content.childs.slice(1).map(({ attrs }) => attrs)
  expect(headings.map(({ headingLevel }) => headingLevel)).toEqual([2, 2, 2, 2])
  const given = headings.map(({ headingId }) => headingId)
  expect(given[1]).toBe('b')
  // Six different values mean that the four pasted ids differ from each other and from both that
  // the document has. The first b may stay, and the second has to change.
  expect(new Set([...given, 'id0', 'id1']).size).toBe(6)
})

it('begins the ground of a paragraph where its lines do', () => {
  const styleOf = (attrs: NodeJson['attrs'], options = {}, text = 'a') => {
    const block = documentOf({
      type: 'paragraph',
      content: [{ type: 'text', text }],
      attrs: { backgroundColor: '#ff0000', ...attrs },
    })
      .child(3)
      .child(0)
    return block.type.renderAttrs(null, block, options).inline_style as Record<string, string>
  }
  // left and right are how far the colour begins inside the box. outside is how far it reaches
  // beyond it, in the CSS order of top, right, bottom and left.
  const ground = (left: number, right: number, outside: string) => ({
    'border-image': `linear-gradient(to right, transparent ${left}px, #ff0000 ${left}px calc(100% - ${right}px), transparent 0) 0 fill / 0 / ${outside}`,
  })
  const below = 'var(--orli-o-below-ground, 0)'
  expect(styleOf({})).toMatchObject(ground(0, 0, `0 0px ${below} 0px`))
  const indents = { indentLeft: 40, indentFirst: 25, indentRight: 10 }
  // The first line hangs out, so the ground begins at the smaller indent, 25 and not 40.
  expect(styleOf(indents)).toMatchObject(ground(25, 10, `0 0px ${below} 0px`))
  // What hangs out from right to left does so at the right.
  expect(styleOf(indents, {}, '\u200fא')).toMatchObject(ground(40, 0, `0 5px ${below} 0px`))
  // Negative indents cannot be insets, so they become 3px beyond the box at the left and 2px at
  // the right.
  const wide = { indentLeft: -3, indentFirst: -3, indentRight: -2 }
  expect(styleOf(wide)).toMatchObject(ground(0, 0, `0 2px ${below} 3px`))
  // The colour is written into the gradient's text, so a value that would end it and add CSS gives
  // no border-image at all.
  const address = { ...indents, backgroundColor: 'red), url(https://a.example/' }
  expect(styleOf(address)).not.toHaveProperty('border-image')
  // Other programs have margins there.
  expect(styleOf(indents, { target: 'clipboard' })).toMatchObject({ 'background-color': '#ff0000' })
})

it('copies no indent that only keeps a paragraph in its column', () => {
  const styleOf = (attrs: NodeJson['attrs']) => {
    const block = documentOf({ type: 'paragraph', attrs }).child(3).child(0)
    const { inline_style } = block.type.renderAttrs(null, block, { target: 'clipboard' })
    return inline_style as Record<string, string>
  }
  const { width } = paragraphState(documentOf({ type: 'paragraph' }).child(3).child(0))
    .text_rect_info!
  // Of this indent, width - 200 keeps the paragraph in its column and 15 is its real indent. With
  // a width of 600 it would be 415, and 415 - 400 = 15 is copied.
  const inColumn = { indentRight: width - 200 + 15, columnWidth: 200 }
  expect(Number.parseFloat(styleOf(inColumn)['margin-right']!)).toBeCloseTo(15)
  // Without a columnWidth the whole indent is the paragraph's own and is copied as it is.
  expect(styleOf({ indentRight: 15 })).toMatchObject({ 'margin-right': '15px' })
})
