/*
 * Tests the presentation schema from outside: reading and writing JSON, which content it accepts,
 * what is selected at first, and whether the built-in preset keeps the schema's own rules. Small
 * documents come from the testing helpers. The last group shares one preset root, whose state is
 * updated once before its tests read places inherited from layouts.
 */
import '#office/model/selection/selection-kinds.ts'
import { describe, expect, it } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { floatingState } from '../floating/floating-state.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { deckOf } from '../testing/deck-of.ts'
import { holder, presentationOf } from '../testing/presentation-of.ts'
import { presentationSchema } from './presentation-schema.ts'

const box = (type: string, content: string, attrs: AttrValues = {}): NodeJson => ({
  type,
  content: [{ type: content, attrs }],
})

// Besides equality after a round trip, this pins the defaults: an image given nothing but a
// `file_id` also gets an `img_transform` and empty `cust_points`.
it('reads a presentation and writes the same', () => {
  const image = box('image_box', 'image', { file_id: 'image1.png' })
  const root = presentationOf({ slide: { objects: [holder('slide', 'body'), image] } })
  expect(presentationSchema.nodeFromJSON(root.toJSON()).eq(root)).toBe(true)
  expect(root.queryNode('image')!.attrs).toEqual({
    file_id: 'image1.png',
    img_transform: { skewY: 0, deg: 0, height: 1, width: 1, top: 0, left: 0 },
    cust_points: {},
  })
})

it.each<[string, NodeJson[], boolean]>([
  ['one object', [box('image_box', 'image')], false],
  ['two objects', [box('image_box', 'image'), box('line_box', 'line')], true],
  ['a video', [box('image_box', 'image'), box('video_box', 'video')], false],
])('tells whether %s can be a group: %s', (_case, members, isValid) => {
  // `maybeCreateChecked` gives undefined for content that breaks the rule, here at least two
  // groupable objects. A video is no groupable object, so the third case fails although it has two
  // members.
  const content = presentationSchema.nodesFromJSON(members)
  const group = presentationSchema.nodeType('object_group').maybeCreateChecked(null, content)
  expect(group !== undefined).toBe(isValid)
})

it('needs nine levels in the body of a layout', () => {
  const type = presentationSchema.nodeType('body_layout_holder_text_block')
  // Level 0 is left out of the attributes, so the full list is accepted only if a paragraph
  // without `listLevel` counts as level 0.
  const level = (listLevel?: number) =>
    presentationSchema.node('holder_paragraph', { listId: '_', ...(listLevel && { listLevel }) })
  const levels = Array.from({ length: 9 }, (_, i) => level(i))
  expect(type.maybeCreateChecked(null, levels)).toBeDefined()
  // Eight paragraphs starting at level 1 are refused, as the first level is missing.
  // `createFilled` has to add all nine by itself.
  expect(type.maybeCreateChecked(null, levels.slice(1))).toBeUndefined()
  expect(type.createFilled().childs.map(({ attrs }) => attrs.listLevel)).toHaveLength(9)
})

it('refuses a slide that names no master', () => {
  const json = { type: 'slide', attrs: { layout_id: 'l' } }
  expect(() => presentationSchema.nodeFromJSON(json)).toThrow('No value in attribute.')
})

it.each([
  ['the first slide', [['m', 'l']], 'slide'],
  ['the place for slides', [], 'slide_container'],
] as const)('selects %s', (_case, slides, name) => {
  // With no slides there is nothing inside the container to select, so the container itself is
  // expected.
  const selection = presentationSchema.getInitialSelection(deckOf([['m', 'l']], slides))
  expect(selection.$from().self?.name).toBe(name)
})

describe('a new presentation', () => {
  const root = presentationSchema.getPreset() as PresentationRootNode
  root.updateState()

  it('is one title slide with sixteen layouts to choose from', () => {
    expect(root.getSlideCount()).toBe(1)
    expect(root.getLayoutNodes()).toHaveLength(16)
    root.descendants(({ type, content, attrs }) => {
      if (!type.validContent(content, attrs)) expect.fail(`${type.name} has the wrong content`)
    })
    // The slide's holders have no transform in the preset, so these numbers can only come from the
    // `title_slide` layout.
    const [title, subTitle] = root.getSlideNode(0)!.getHolder()
    expect(floatingState(title!).transform).toMatchObject({ left: 56.69, top: 182.13 })
    expect(floatingState(subTitle!).transform).toMatchObject({ top: 340.16, height: 56.4 })
  })

  it.each([
    ['title_slide', [1, 0, 0]],
    ['three_row', [1, undefined, undefined]],
  ])('has the line height and the spaces of %s for its subtitles', (layout, spacing) => {
    // The zeros show that a padding of 0 is written and not dropped as if it were absent.
    // `three_row` sets a line height alone, so its spaces stay undefined.
    const subTitle = root.getLayoutNode(undefined, layout)!.queryNode('SubTitleLayoutHolder')!
    const { lineHeight, paddingTop, paddingBottom } = subTitle.queryNode('HolderParagraph')!.attrs
    expect([lineHeight, paddingTop, paddingBottom]).toEqual(spacing)
  })
})
