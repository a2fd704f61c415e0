/*
 * Checks how objects in a document are measured, drawn and read, along with a few attributes of
 * tables and settings. Most cases build a small document with `documentOf`, walk down to one node,
 * and compare its state, its size or its rendered DOM with numbers worked out by hand. The state
 * is there as soon as the document is built, so only the test that keeps a geometry calls for an
 * update itself.
 */
import { describe, expect, it } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { ObjectSize } from '#office/model/schema/inline-types.ts'
import { drawingState, textBoxState } from '../node-state.ts'
import { documentSchema } from '../spec/document.ts'
import { documentOf } from '../testing/document-of.ts'
import type { DocumentTableType } from './document-table.ts'

const empty: NodeJson = { type: 'paragraph' }
/**
 * The document's child 3 holds the blocks; from there the path leads to the first paragraph and
 * its first inline node. Further content is built but not returned.
 */
const inLine = (...content: readonly NodeJson[]): Node =>
  documentOf({ type: 'paragraph', content }).child(3).child(0).child(0)

/**
 * Returns the shape, not its text box, which is `child(0)` of the result.
 */
function shape(config: AttrValues, insets: AttrValues = {}): Node {
  const box = { type: 'text_box', attrs: insets, content: [empty] }
  return inLine({ type: 'shape', attrs: { config }, content: [box] })
}

describe('the text of a shape', () => {
  const none = { lIns: 0, tIns: 0, rIns: 0, bIns: 0 }
  // Its text keeps off the side on which the arrow's head is.
  const arrow = { type: 'arrow', width: 200, height: 100 }

  // `lIns` is no number and the other insets are missing, so each counts as 9. That leaves 100 -
  // 18 = 82 for the width and 60 - 18 = 42 for the height, with the right edge at 9 + 82 = 91.
  it('is inset, by 9 px where a file says nothing that makes sense', () => {
    const box = shape({ type: 'rect', width: 100, height: 60 }, { lIns: 'x' }).child(0)
    expect(textBoxState(box)).toMatchObject({
      width: 100,
      textRect: { l: 9, t: 9, r: 91, b: 51, w: 82, h: 42 },
      text_rect_info: { left: 0, width: 82 },
    })
  })

  it.each([
    ['one flip', { flip_h: true }, 25],
    ['the other flip', { flip_v: true }, 25],
    ['both', { flip_h: true, flip_v: true }, 0],
  ])('has its place mirrored by %s', (_case, flips, left) => {
    // With a single flip, left is the width less the text's right edge: 200 - 175 = 25. Two flips
    // cancel each other out for the place, so left stays 0. Insets of 0 keep the 9 px out of the
    // sums.
    expect(textBoxState(shape({ ...arrow, ...flips }, none).child(0)).textRect!.l).toBe(left)
  })
})

it('keeps the geometry of a drawing until its attributes change', () => {
  const root = documentOf({ type: 'paragraph', content: [{ type: 'connector' }] })
  const line = root.child(3).child(0).child(0)
  const before = drawingState(line).geometryInfo
  expect(before!.getDrawingSchema()).toBe('connector')
  // Even a forced update has to leave the same record, as `toBe` compares identity: a new one with
  // equal values would have the drawing drawn again.
  root.updateState({ force: true })
  expect(drawingState(line).geometryInfo).toBe(before)
})

it.each<[string, NodeJson, ObjectSize]>([
  ['chart', { type: 'chart', attrs: { data: {} } }, { width: 560, height: 410 }],
  ['image', { type: 'image', attrs: { width: '3in', height: 'x' } }, { width: 288, height: 0 }],
  [
    'picture',
    { type: 'picture', attrs: { config: { width: 10, height: 20 } } },
    { width: 14, height: 24 },
  ],
])('has the size of a %s', (_name, json, size) => {
  // An inch is 96 px, so `3in` gives 288, while a length that can't be read gives 0. The picture's
  // size includes its padding, 4 px more each way than its config says.
  const node = inLine(json)
  // `is` also narrows the type for the call. A node of another kind gives false here, which fails
  // the comparison.
  expect(node.is('InlineObject') && node.type.getObjectSize(node)).toEqual(size)
})

it.each<[AttrValues, string]>([
  [{ file_id: 'f', alt: 'report.zip' }, 'report.zip'],
  [{ alt: 'report.zip' }, ''],
  [{ file_id: 'f', alt: 'a', file_type: 'image' }, '<img>'],
])('shows an image with %o as %s', (attrs, shown) => {
  // The default `file_type` is "binary", so the first two cases show a name, and only with a
  // `file_id`.
  const drawn = inLine({ type: 'image', attrs }).render()
  expect(drawn.querySelector('img') ? '<img>' : drawn.textContent).toBe(shown)
})

describe('a table', () => {
  const cell = { type: 'table_cell', content: [empty] }
  const row = { type: 'table_row', content: [cell] }
  // The text is 601.7 px wide.
  it.each<[AttrValues, number, Record<string, string>]>([
    [{ align: 'center' }, 100, { left: '100px', right: '100px', copied: 'auto' }],
    [{ align: 'right', indent: 30 }, 200, { left: '200px', right: '0px', copied: 'auto' }],
    [{ indent: 30 }, 30, { left: '30px', right: '170px', copied: '30px' }],
  ])('stands where %o says', (attrs, left, margins) => {
    // This leaves 601.7 - 401.7 = 200 px free. Centred, the table has 100 at each side; at the
    // right, all 200 are on its left and the indent doesn't count; otherwise the indent of 30
    // leaves 170.
    const colgroup = [{ width: 401.7 }]
    const table = documentOf(empty, {
      type: 'table',
      attrs: { ...attrs, colgroup },
      content: [row],
    })
      .child(3)
      .child(1)
    // Differences of such fractions aren't exact in floating point, hence the loose comparison.
    expect((table.type as DocumentTableType).getTextRectInfo(table).left).toBeCloseTo(left)
    const drawn = table.render().firstElementChild as HTMLElement
    const copied = table.render({ target: 'clipboard' }).firstElementChild as HTMLElement
    // A copy of an aligned table has `auto` instead of px, so it doesn't depend on the width of
    // this page; an indent is copied as it is.
    expect({
      left: drawn.style.marginLeft,
      right: drawn.style.marginRight,
      copied: copied.style.marginLeft,
    }).toEqual(margins)
  })
})

it('reads the watermark of the last section', () => {
  const settings = (attrs?: AttrValues) => documentSchema.node('settings', attrs)
  // Reads the stored attribute, in which defaults are not filled in, unlike the result of
  // `getAttrValue` below.
  const kept = (config: AttrValues) =>
    settings({ finalSection: { watermark: { config } } }).attrs.finalSection
  expect(settings().getAttrValue('finalSection')).toMatchObject({
    watermark: { type: 'none', config: { opacity: 1, fontFamily: 'Arial', color: '#000000' } },
  })
  // Outer spaces and both kinds of quotes go, those within the name too.
  expect(kept({ fontFamily: ` 'My "Font"' ` })).toEqual({
    watermark: { config: { fontFamily: 'My Font' } },
  })
  // Values of a wrong type are dropped rather than replaced by a default.
  expect(kept({ fontFamily: 7, content: 7 })).toEqual({ watermark: { config: {} } })
})

it('counts an equation as one character where texts keep their size', () => {
  const equation = { type: 'equation', attrs: { text: 'a+b', width: 20, height: 10, depth: 0 } }
  const doc = documentOf({ type: 'paragraph', content: [{ type: 'text', text: 'x=' }, equation] })
  const text = doc.queryNode('edit_area/paragraph')!
  expect(text.textDescendants()).toBe('x=a+b')
  // The equation's three letters shrink to a single character, so the text has a length of 3
  // instead of 5.
  expect(text.textDescendants({ keepInlineSize: true })).toBe('x= ')
})

it('spreads the unseen text of an equation over its width, by the letters that people see', () => {
  // Two letters are seen, but the string has five UTF-16 units: a surrogate pair, an invisible
  // joiner, and an x with a combining mark. Counting units would give 12 px for each and a font of
  // 20 px. The limit by height, 100 * 0.8 = 80, doesn't apply here.
  const attrs = { text: '𝒜\u2060x̂', width: 60, height: 100, depth: 0 }
  const equation = inLine({ type: 'equation', attrs })
  const { children } = documentSchema.getDomRenderer().renderNode(equation, { target: 'viewer' })
  const text = children[0]!.querySelector<HTMLElement>('.orli-o-doc-pm-equation-text')!
  // Each has 30 px: as wide as letters of 50 px are.
  expect(text.style.fontSize).toBe('50px')
})
