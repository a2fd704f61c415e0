/*
 * Checks paragraphs from their attributes to what is drawn: which values are kept, where the lines
 * stand, how a style's values mix with the paragraph's own, and what reaches the page or the
 * clipboard. Most checks build a small area, let its state be computed and read the records there
 * with paragraphState. Some compare with toBe on purpose, since layout looks at the identity of
 * these records and an equal copy would count as a change.
 */
import '#office/editing/parsing/schema-parser.ts'
import { describe, expect, it } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { MarkJson } from '#office/model/marks/mark-json.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { inlineState, paragraphState } from '../node-state.ts'
import { areaOf, paragraphOf, paragraphSchema } from '../testing/paragraph-schema.ts'

const text = (content: string, ...marks: MarkJson[]): NodeJson => ({
  type: 'text',
  text: content,
  marks,
})

const em = { _: 'em' }
const strong = { _: 'strong' }
const strike = { _: 'strike' }

/**
 * Gives undefined for missing marks, so a test fails on its comparison and not on an exception
 * here.
 */
const namesOf = (marks?: MarkSet) => marks?.map(({ name }) => name)

it('knows what a paragraph without attributes looks like', () => {
  const { css_attrs, indent_attrs, tab_attrs, text_marks } = paragraphState(paragraphOf())
  expect({ css_attrs, indent_attrs, tab_attrs, text_marks }).toEqual({
    css_attrs: { textAlign: 'left', lineHeight: 1, paddingTop: 0, paddingBottom: 0 },
    indent_attrs: { indentFirst: 0, indentLeft: 0, indentRight: 0 },
    tab_attrs: { tabStops: [] },
    text_marks: [],
  })
})

// Each row has the given attributes and what is left of them. A level is clamped, while other bad
// values are dropped one by one: a tab stop loses its unknown type but keeps its place and leader,
// and entries without a place go. An attribute whose marks are all refused disappears, as with the
// lone link.
it.each([
  [{ listLevel: 12 }, { listLevel: 8 }],
  [{ listLevel: -1 }, { listLevel: 0 }],
  [{ textMarks: [{ _: 'link', href: '#a' }, strong, 'em'] }, { textMarks: [strong] }],
  [{ textMarks: [{ _: 'link', href: '#a' }] }, {}],
  [{ listMarks: [{ _: 'underline' }, em] }, { listMarks: [em] }],
  [
    { tabStops: [{ pos: 9, type: 'decimal', leader: 'dot' }, { type: 'left' }, 4] },
    { tabStops: [{ pos: 9, leader: 'dot' }] },
  ],
  [{ lineHeight: 0, paddingTop: -1, textAlign: 'top' }, {}],
])('keeps of %j what it can show', (given, kept) => {
  expect(paragraphOf(given).attrs).toEqual(kept)
})

describe('the places of the lines', () => {
  const lists = { listMap: { n1: { type: 'ol', indent: 5 } } }

  it.each([
    ['a hanging indent', { indentFirst: 20, indentLeft: 40 }, [20, 580], [40, 560]],
    ['all indents', { indentFirst: 30, indentLeft: 10, indentRight: 50 }, [30, 520], [10, 540]],
    ['a list', { listId: 'n1', listLevel: 1 }, [35, 565], [65, 535]],
    ['a list that is missing', { listId: 'n2' }, [0, 600], [0, 600]],
  ])('in %s', (_case, attrs, [firstLeft, firstWidth], [left, width]) => {
    const state = paragraphState(areaOf([{ type: 'paragraph', attrs }], lists).child(0))
    expect(state.first_text_rect_info).toEqual({ left: firstLeft, width: firstWidth })
    expect(state.text_rect_info).toEqual({ left, width })
  })
})

describe('what a style hands to a paragraph', () => {
  const marks = [{ _: 'font_size', value: 20 }]
  const lineBox = { height: 20, baseline: 15 }
  // The lineBox belongs to the style's own line height, so the tests below can tell whether it
  // survives a paragraph's values.
  const css = { textAlign: 'center', lineHeight: 2, lineBox, paddingTop: 3, paddingBottom: 0 }
  const tabs = { tabStops: [{ pos: 50 }] }

  /** Every paragraph has the same style. */
  const schema = paragraphSchema.copy({
    nodes: {
      paragraph: {
        type: Base =>
          class extends Base {
            override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
              // The inherited values are set at the start of the update, so that they are there
              // when the paragraph's own are merged over them.
              map.register(map.UPDATE_START, this.name, 'inherit_style', null, node => {
                node.setState('inherited_text_marks_json', marks)
                node.setState('inherited_text_marks', this.schema.marksFromJSON(marks))
                node.setState('inherited_css_attrs', css)
                node.setState('inherited_tab_attrs', tabs)
              })
            }
          },
      },
    },
  })
  const styledParagraph = (attrs: AttrValues) =>
    areaOf([{ type: 'paragraph', attrs, content: [text('a', strong), text('b')] }], {}, schema)

  it('goes under its own values', () => {
    const area = styledParagraph({ textAlign: 'right', textMarks: [em] })
    const { css_attrs, tab_attrs, text_marks } = paragraphState(area.child(0))
    expect(css_attrs).toEqual({ ...css, textAlign: 'right' })
    // Without tab stops of its own the paragraph holds the style's very record, not a copy.
    expect(tab_attrs).toBe(tabs)
    expect(namesOf(text_marks)).toEqual(['font_size', 'em'])
  })

  it('has lines of its own, unless the paragraph says how far its own are apart', () => {
    const boxIn = (attrs: AttrValues) =>
      paragraphState(styledParagraph(attrs).child(0)).css_attrs?.lineBox
    // A paddingTop leaves the style's box in place. A lineHeight of the paragraph's own removes
    // it, since the box was measured for the style's lines, and a lineBox given as an attribute
    // does not bring one back.
    expect([boxIn({ paddingTop: 1 }), boxIn({ lineHeight: 1.5 })]).toEqual([lineBox, null])
    expect(boxIn({ lineHeight: 1.5, lineBox: { height: 9, baseline: 8 } })).toBeNull()
  })

  it('reaches its text, which its own text marks do not', () => {
    const paragraph = styledParagraph({ textMarks: [em] }).child(0)
    // The paragraph's em is missing from both texts. The second has no marks itself, so it shares
    // the inherited set instead of getting a new one.
    const [a, b] = paragraph.content.content.map(child => inlineState(child).marks)
    expect(namesOf(a)).toEqual(['font_size', 'strong'])
    expect(b).toBe(paragraphState(paragraph).inherited_text_marks)
  })

  it('is left out of the file where the paragraph repeats it', () => {
    const { type } = styledParagraph({}).child(0)
    // textAlign and textMarks repeat the style and go. lineHeight stays although it is equal too:
    // without it the style's lineBox would apply again and change the lines.
    const trim = (attrs: AttrValues) => type.trimNode(styledParagraph(attrs).child(0))?.attrs
    // The style's lines have a box, which would count again.
    expect(trim({ textAlign: 'center', lineHeight: 2, textMarks: marks })).toEqual({
      lineHeight: 2,
    })
    // An empty list is a value of its own here. Trimming it would bring back the style's stop at
    // 50.
    expect(trim({ tabStops: [] })).toEqual({ tabStops: [] })
  })
})

it('keeps the very records of a paragraph that only gets new text', () => {
  const attrs = { textAlign: 'center', indentLeft: 10 }
  const area = areaOf([{ type: 'paragraph', attrs, content: [text('a')] }])
  const before = area.child(0)
  // The copy has the same attributes but no text. It goes through the update in a new root, and
  // its records must still be those of the first paragraph.
  const after = before.copyWithContent([])
  const root = new RootNode(paragraphSchema.getRootType(), {}, Fragment.from(area.copy(after)))
  root.updateState()
  for (const key of [
    'css_attrs',
    'indent_attrs',
    'text_rect_info',
    'first_text_rect_info',
  ] as const) {
    expect(paragraphState(after)[key]).toBe(paragraphState(before)[key])
  }
})

describe('drawing', () => {
  it('draws a paragraph with its text', () => {
    const attrs = { textAlign: 'center', lineHeight: 1.5, paddingTop: 4, indentLeft: 7 }
    const content = [text('a', strong, { _: 'underline' }), { type: 'tab', marks: [strike] }]
    // The indentLeft of 7 is not in the style, because layout places the lines in the editor. The
    // marks wrap the tab as they wrap text, and a lineHeight of 1.5 is written as 1.8.
    expect(html(paragraphOf(attrs, ...content))).toBe(
      '<div class="orli-o-doc-pm-block"><div ' +
        'style="padding: 4px 0px 0px; margin: 0px; text-align: center; line-height: 1.8;" ' +
        'class="orli-o-doc-pm-paragraph"><span>' +
        '<span><span style="font-weight: 700;"><u><span class="orli-o-doc-pm-text">a</span></u></span></span>' +
        '<span><s><span style="display: inline-block; text-decoration-line: line-through;" ' +
        'class="orli-o-doc-pm-tab"></span></s></span>' +
        '</span></div></div>',
    )
  })

  it('gives other programs the indents, and reads them back', () => {
    // For the clipboard the indents become CSS. The text-indent is the first line's indent less
    // that of the others, 20 - 40 = -20, and parsing has to turn this back into both values.
    const copied = html(paragraphOf({ indentFirst: 20, indentLeft: 40 }), { target: 'clipboard' })
    expect(copied).toContain('margin: 0px 0px 0px 20px')
    expect(copied).toContain('text-indent: -20px')
    const { body } = new DOMParser().parseFromString(copied, 'text/html')
    const area = paragraphSchema.nodeType('area')
    const { attrs } = paragraphSchema.getDomParser().parse(body, area).node.child(0)
    expect(attrs).toMatchObject({ indentFirst: 20, indentLeft: 40, indentRight: 0 })
  })
})

function html(node: Node, options?: RenderOptions): string {
  const box = document.createElement('div')
  // render gives a DOM node, which goes into a box so that its markup can be read as a string,
  // with styles as the DOM writes them.
  box.append(node.render(options))
  return box.innerHTML
}
