/*
 * Builds small decks of a master, a layout and slides, and checks what a slide's placeholder takes
 * from the other two: its place, outline, text and lists. Decks from presentationOf have their
 * state already, so it is read right after building; only the test of deferred slides starts from
 * bare nodes. The last group changes or removes a placeholder on the master or layout, and checks
 * that the slides which depend on it follow and that no others are touched.
 */
import { describe, expect, it } from 'vitest'
import { Transform } from '#office/editing/transforms/transform.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { getListText } from '#office/schema/lists/list-paragraph.ts'
import { paragraphState } from '#office/schema/node-state.ts'
import { floatingState, svgElementState, textBlockState } from '../floating/floating-state.ts'
import { presentationSchema } from '../schema/presentation-schema.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { holder, presentationOf, shapeBox } from '../testing/presentation-of.ts'

const at = (left: number): AttrValues => ({ left, top: 0, width: 100, height: 50 })

const onSlide = (root: PresentationRootNode, slide = 0): Node =>
  root.getSlideNode(slide)!.getContentContainerNode().child(0)

/** The only object of a slide, after what its master and layout hold. */
function inherit(master: NodeJson[], layout: NodeJson[], slide: NodeJson): Node {
  const parts = { master: { objects: master }, layout: { objects: layout } }
  return onSlide(presentationOf({ ...parts, slide: { objects: [slide] } }))
}

/**
 * An object's first child is its shape, and the shape's first child is the text block.
 */
const shapeOf = (object: Node) => object.child(0)
const textOf = (object: Node) => object.child(0).child(0)

describe('the place of a placeholder', () => {
  // Two of the same kind, so that only the number can tell which one a slide's title belongs to.
  const titles = [
    holder('layout', 'title', { id: '0', transform: at(10) }),
    holder('layout', 'title', { id: '1', transform: at(11) }),
  ]
  const masterBody = holder('master', 'body', { transform: at(20) })

  // After the name come the objects of the master and of the layout, the slide's only object, and
  // the left edge expected. The body numbered 7 finds no body on the layout and takes the
  // master's, although that was given no such number. The subtitle finds no subtitle on either,
  // and only then looks for a body. The layout's body without a place hands on the 20 that it has
  // itself inherited.
  it.each<[string, NodeJson[], NodeJson[], NodeJson, number]>([
    ['its own', [], titles, holder('slide', 'title', { transform: at(5) }), 5],
    ['that of the same number', [], titles, holder('slide', 'title', { id: '1' }), 11],
    ['that of the master', [masterBody], titles, holder('slide', 'body', { id: '7' }), 20],
    ['the usual one', [], [], holder('slide', 'page_number'), 898],
    ['for a subtitle that of the body', [masterBody], [], holder('slide', 'sub_title'), 20],
    [
      'through a layout without one that of the master',
      [masterBody],
      [holder('layout', 'body')],
      holder('slide', 'body'),
      20,
    ],
  ])('is %s', (_case, master, layout, slide, left) => {
    expect(floatingState(inherit(master, layout, slide)).transform?.left).toBe(left)
  })

  // A transform is inherited as one value. The title's own has no angle, and gets 0 rather than
  // the layout's 30.
  it('is never mixed from two', () => {
    const turned = holder('layout', 'title', { transform: { ...at(10), deg: 30 } })
    const title = inherit([], [turned], holder('slide', 'title', { transform: at(1) }))
    expect(floatingState(title).transform).toMatchObject({ left: 1, deg: 0 })
  })
})

// The layout replaces the master's colour and keeps its width of 3, and the slide gets both. That
// there is an outline at all comes from the master. A false on the slide is a value of its own,
// not a gap to fill, so nothing is drawn despite the inherited settings.
it('merges the settings of outlines one by one, but not whether there is one', () => {
  const thick = { stroke_config: { 'stroke-width': 3, stroke: '#111111' } }
  const master = holder('master', 'title', { shape: { ...thick, stroke: true } })
  const layout = holder('layout', 'title', { shape: { stroke_config: { stroke: '#00ff00' } } })
  const config = (shape?: AttrValues) =>
    svgElementState(shapeOf(inherit([master], [layout], holder('slide', 'title', { shape }))))
      .path_config
  expect(config()).toEqual({ stroke: '#00ff00', 'stroke-width': 3, 'stroke-opacity': 1 })
  expect(config({ stroke: false })).toEqual({})
})

describe('the text of a placeholder', () => {
  const layout = holder('layout', 'title', {
    text: { vertical_align: 0, padding: { left: 1, top: 2, right: 3, bottom: 4 } },
  })

  // After the name come the layout's objects, the slide's own text attributes, and the expected
  // alignment and left padding. An alignment of -1 is the top, so 0 from the layout differs from
  // what a title has when there is nothing to inherit.
  it.each([
    ['takes its place from the layout', [layout], {}, 0, 1],
    ['has its own', [layout], { vertical_align: -1, padding: { left: 5 } }, -1, 5],
    ['begins at the top', [], {}, -1, 9],
  ])('%s', (_case, layouts, text, align, left) => {
    const title = inherit([], layouts, holder('slide', 'title', { text }))
    const { vertical_align, padding } = textBlockState(textOf(title))
    expect([vertical_align, padding?.left]).toEqual([align, left])
  })

  // Paragraph by paragraph, these are the looks of levels 0, 1 and 2. The layout is given only two
  // paragraphs, and centres the second.
  const paragraphs = [20, 18, 16].map(value => ({ textMarks: [{ _: 'font_size', value }] }))
  const master = holder('master', 'body', { paragraphs })
  const centred = holder('layout', 'body', { paragraphs: [{}, { textAlign: 'center' }] })

  it('looks like the level that it has', () => {
    const levels = [{}, { listLevel: 1 }, { listLevel: 2, textAlign: 'right' }]
    const body = inherit([master], [centred], holder('slide', 'body', { paragraphs: levels }))
    const looks = textOf(body).childs.map(paragraph => {
      const { text_marks: marks, css_attrs: css } = paragraphState(paragraph)
      return [marks?.[0]?.getValue(), css?.textAlign]
    })
    // The sizes are set on the master alone, so 16 gets through although the layout was given no
    // third paragraph. The slide's own alignment on level 2 wins.
    expect(looks).toEqual([
      [20, 'left'],
      [18, 'center'],
      [16, 'right'],
    ])
  })

  // Level 8 has no counterpart in a title with a single paragraph, so that one's line height
  // applies.
  it('looks like the last level where its own is missing', () => {
    const title = holder('master', 'title', { paragraphs: [{ lineHeight: 2 }] })
    const text = textOf(
      inherit([title], [], holder('slide', 'title', { paragraphs: [{ listLevel: 8 }] })),
    )
    expect(paragraphState(text.child(0)).css_attrs?.lineHeight).toBe(2)
  })

  // The slide's only object is no placeholder. The key must be missing altogether, not just be
  // undefined.
  it('of a shape inherits nothing', () => {
    const { state } = textOf(inherit([master], [centred], shapeBox(at(0)))).child(0)
    expect(state).not.toHaveProperty('inherited_css_attrs')
  })
})

describe('lists of placeholders', () => {
  const strong = { _: 'strong' }
  const red = { _: 'color', value: '#ff0000' }
  // Stored under the id that the lists of masters and layouts have, and not under the slide's own
  // list id, "a".
  const numbers = { type: 'ol', configs: [{ format: 'upperRoman', text: '%1)', start: 3 }] }
  const master = holder('master', 'body', {
    text: { listMap: { _: numbers } },
    paragraphs: [{ listMarks: [strong] }],
  })
  const layout = holder('layout', 'body', { paragraphs: [{ listMarks: [red] }] })

  // A bullet list takes the master's levels with only format and text exchanged, which is why it
  // also starts at 3. The marks of master and layout add up, the master's first.
  it.each([
    ['ol', 'upperRoman', '%1)'],
    ['ul', 'bullet_●', '%1'],
  ])('number and look like those of the master: %s', (type, format, text) => {
    const body = holder('slide', 'body', {
      text: { listMap: { a: { type } } },
      paragraphs: [{ listId: 'a' }],
    })
    const inherited = paragraphState(textOf(inherit([master], [layout], body)).child(0))
    expect(inherited.list_config).toMatchObject({ format, text, start: 3, align: 'right' })
    expect(inherited.list_marks?.map(({ name }) => name)).toEqual(['strong', 'color'])
  })
})

it('can wait until somebody asks for the slide', () => {
  const layout = { objects: [holder('layout', 'title', { transform: at(8) })] }
  const slide = { objects: [holder('slide', 'title')] }
  // The way through JSON gives nodes that have no state yet.
  const json = presentationOf({ layout, slide }, slide, slide).toJSON()
  const root = presentationSchema.nodeFromJSON(json) as PresentationRootNode
  root.updateState({ defer: ['SlideContainer'] })
  const places = () => [0, 1, 2].map(i => floatingState(onSlide(root, i)).transform?.left)
  expect(places()).toEqual([undefined, undefined, undefined])
  // Asking for the second slide also completes the one before it, while the third goes on waiting.
  root.ensureState(root.getSlideNode(1)!)
  expect(places()).toEqual([8, 8, undefined])
})

describe('a change', () => {
  /** The names of the nodes that an update visits. */
  function visited(names: readonly string[], run: () => unknown): string[] {
    const map: StateMap = presentationSchema.state_map
    const seen: string[] = []
    for (const name of names) {
      // Updates may return a number as their rank. Without void, the new length of the array would
      // be returned as one.
      map.register(map.UPDATE_START, name, 'note', null, node => void seen.push(node.type.name))
    }
    run()
    // The state map belongs to the schema that all these tests share, so the hooks must not
    // outlive the call.
    for (const name of names) map.unregister(map.UPDATE_START, name, 'note')
    return seen
  }

  const change = (root: PresentationRootNode, pos: number, attrs: AttrValues) =>
    new Transform(root, new CommentStore()).setNodeAttrs(pos, attrs).doc as PresentationRootNode

  const layout = { objects: [holder('layout', 'body'), holder('layout', 'title')] }
  const slide = { objects: [holder('slide', 'body'), holder('slide', 'title')] }
  // The third slide has no placeholder, only a plain shape, which no change to the layout should
  // reach.
  const root = presentationOf({ layout, slide }, slide, { objects: [shapeBox(at(0))] })
  // The layout's second child holds its objects. The two ones step into the layout and into that
  // child, which leads to the first object, the body.
  const bodyPos = root.getLayoutOffset() + 1 + root.getLayoutNode()!.offsetAt(1) + 1

  it('of one level reaches the text of all slides, and nothing else', () => {
    // Inside the holder, its shape and its text.
    const firstLevel = bodyPos + 3
    let changed = root
    const names = ['body_slide_holder_text_block', 'title_slide_holder_text_block', 'shape']
    const seen = visited(names, () => {
      changed = change(root, firstLevel, { lineHeight: 3 })
    })
    // One visit for each of the two slides with a body. Neither the titles nor the plain shape are
    // visited.
    expect(seen).toEqual(['body_slide_holder_text_block', 'body_slide_holder_text_block'])
    for (const index of [0, 1]) {
      const paragraph = textOf(onSlide(changed, index)).child(0)
      expect(paragraphState(paragraph).css_attrs?.lineHeight).toBe(3)
    }
  })

  it('of the place moves the placeholders that have none of their own', () => {
    const changed = change(root, bodyPos, { transform: { ...at(77), deg: 0, skewY: 0 } })
    expect(floatingState(onSlide(changed, 1)).transform?.left).toBe(77)
  })

  // A holder that is gone can't mark its heirs any more, so they have to notice the loss in
  // another way. The layout's title has no place of its own: it passes on the master's 20 at
  // first, and the usual 35 afterwards.
  it('that takes a placeholder away leaves those that lay where it did at their usual place', () => {
    const master = { objects: [holder('master', 'title', { transform: at(20) })] }
    const titled = presentationOf({
      master,
      layout,
      slide: { objects: [holder('slide', 'title')] },
    })
    const { node, offset } = titled.queryAll('MasterHolder')[0]!
    expect(floatingState(onSlide(titled)).transform?.left).toBe(20)
    const changed = titled.replace(offset, offset + node.nodeSize) as PresentationRootNode
    expect(floatingState(onSlide(changed)).transform?.left).toBe(35)
  })

  // The layout's list hides the master's until its body is removed. Then the search goes on to the
  // master, whose Roman numbers start at one.
  it('that takes a layout’s list away has lists of slides look like those of the master', () => {
    const numbers = (config: object) => ({
      text: { listMap: { _: { type: 'ol', configs: [config] } } },
    })
    const body = holder('slide', 'body', {
      text: { listMap: { a: { type: 'ol' } } },
      paragraphs: [{ listId: 'a' }],
    })
    const listed = presentationOf({
      master: { objects: [holder('master', 'body', numbers({ format: 'upperRoman' }))] },
      layout: { objects: [holder('layout', 'body', numbers({ format: 'decimal', start: 3 }))] },
      slide: { objects: [body] },
    })
    const text = (deck: PresentationRootNode) => getListText(textOf(onSlide(deck)).child(0))
    expect(text(listed)).toBe('3.')
    const { node, offset } = listed.queryAll('LayoutHolder')[0]!
    const changed = listed.replace(offset, offset + node.nodeSize) as PresentationRootNode
    expect(text(changed)).toBe('I.')
  })

  it('of what nobody inherits has no slide drawn again', () => {
    const looks = {
      shape: { stroke: true, stroke_config: { stroke: '#ff0000' } },
      paragraphs: [{ textMarks: [{ _: 'strong' }], listMarks: [{ _: 'em' }] }],
    }
    // With settings of their own, layout and slide merge them with the inherited ones into a new
    // object at each update. Unless an equal result keeps the old object, the slide would seem
    // changed.
    const own = { stroke_config: { 'stroke-width': 2 } }
    const drawn = presentationOf({
      master: { objects: [holder('master', 'body', looks)] },
      layout: { objects: [holder('layout', 'body', { shape: own })] },
      slide: { objects: [holder('slide', 'body', { shape: own, text: { listMap: { a: {} } } })] },
    })
    const isDue = (): boolean => {
      let due = false
      drawn.getSlideNode(0)!.descendants(node => {
        due ||= node.getRenderRank() > 0
      })
      return due
    }
    expect(isDue()).toBe(true)
    // As if the slide had just been drawn; until then all of it is due.
    drawn.getSlideNode(0)!.descendants(node => node.resetRenderRank())
    const master = drawn.getMasterData()!
    const holderPos = master.offset + 1 + master.node.getContentContainerOffset() + 1
    // An attribute that is not among those that heirs take over.
    const changed = change(drawn, holderPos, { orlilink: 'https://a.example' })
    // Both decks hold the very same slide node, so what isDue reads from the old deck holds for
    // the new one too.
    expect(changed.getSlideNode(0)).toBe(drawn.getSlideNode(0))
    expect(isDue()).toBe(false)
  })
})
