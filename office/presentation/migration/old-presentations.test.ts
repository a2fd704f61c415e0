/*
 * Runs presentations of several schema versions through `presentationMigrator` and checks the
 * documents that come out. The helpers build JSON by hand in the form of the old version, since
 * node names and nesting differ from today's. `oldPresentation` supplies the frame of one master,
 * one layout and one slide, and each test adds just the objects it is about.
 */
import { describe, expect, it } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { deckJson } from '../testing/deck-of.ts'
import { presentationMigrator } from './presentation-migrator.ts'

const node = (type: string, content: readonly NodeJson[] = [], attrs?: AttrValues): NodeJson => ({
  type,
  attrs,
  content,
})
const text = (value: string, ...marks: NodeJson['marks'] & object): NodeJson => ({
  type: 'text',
  text: value,
  marks,
})

/** A presentation of that version with these objects on its master and slide, and perhaps a note. */
function oldPresentation(
  schema: number,
  {
    onMaster = [],
    onSlide = [],
    note = [node('paragraph')],
  }: Partial<Record<'onMaster' | 'onSlide' | 'note', readonly NodeJson[]>>,
): NodeJson {
  const layout = node('layout', [node('layout_background'), node('layout_content_container')], {
    id: 'l',
  })
  const master = node(
    'master',
    [
      node('master_background'),
      node('master_content_container', onMaster),
      node('layout_container', [layout]),
    ],
    { id: 'm' },
  )
  // The ids have to match those of the master and the layout above, as the slide refers to both by
  // them.
  const slide = node(
    'slide',
    [node('slide_background'), node('slide_content_container', onSlide), node('note', note)],
    { master_id: 'm', layout_id: 'l' },
  )
  const containers = [node('master_container', [master]), node('slide_container', [slide])]
  // Settings came with version 11, so older documents have two containers only. Where settings
  // exist, they come first.
  return node('doc', schema < 11 ? containers : [node('settings'), ...containers], {
    schema,
    type: 'presentation',
  })
}

const open = (json: NodeJson) => presentationMigrator.migrate(json).getDoc() as PresentationRootNode

const textBox = (...blocks: readonly NodeJson[]): NodeJson =>
  node('text_box', [node('text_shape', [node('text_block', blocks)])])

const textBlockOf = (page: Node | undefined) => page!.queryNode('SimpleTextBlock', true)!

it('leaves a presentation of today as it is', () => {
  // `deckJson` builds a deck of the present schema, so no config may apply and the slide keeps its
  // id.
  const result = presentationMigrator.migrate(deckJson([['m', 'l']], [['m', 'l']]))
  expect(result.isMigrated()).toBe(false)
  expect(result.getDoc().queryNode('slide')!.attrs.id).toBe('s0')
})

it.each([true, false])('opens a presentation of version 11 that has settings: %s', hasSettings => {
  const { content, ...root } = deckJson([['m', 'l']], [['m', 'l']])
  // Settings are the first child, so `slice(1)` takes away just them. Either way there must be
  // exactly one settings node afterwards, not two.
  const json = {
    ...root,
    attrs: { ...root.attrs, schema: 11 },
    content: hasSettings ? content : content!.slice(1),
  }
  const doc = open(json)
  // One more than the last index of the legacy configs. It has to be raised with each new schema
  // version.
  expect(doc.attrs.schema).toBe(13)
  expect(doc.childs.map(({ name }) => name)).toEqual([
    'settings',
    'master_container',
    'slide_container',
  ])
})

it('fills in what fonts of version 12 leave out', () => {
  // The size has no value at all and the family has only its main font. The first must become 11,
  // the second must be used for the other two scripts, too.
  const marks = [{ _: 'font_family', value: 'Inter' }, { _: 'font_size' }]
  const doc = open(
    oldPresentation(12, { onSlide: [textBox(node('paragraph', [text('a', ...marks)]))] }),
  )
  const values = doc.queryNode('text')!.marksRaw.map(mark => mark.toJSON())
  expect(values).toEqual([
    { _: 'font_size', value: 11 },
    { _: 'font_family', value: 'Inter', eastAsia: 'Inter', complexScript: 'Inter' },
  ])
})

it('keeps the comments of version 8 on a whole box', () => {
  const box = { ...textBox(node('paragraph')), attrs: { orlicomment: 'c d' } }
  const doc = open(oldPresentation(8, { onSlide: [box] }))
  expect(doc.queryNode('text_box')!.attrs.trackingSelf).toEqual(['c', 'd'])
})

it('opens a presentation of version 1', () => {
  // Version 1 is raised as JSON before any legacy schema is used, and had other names:
  // "title_instance" has to become a title placeholder, and `align_h` its `vertical_align`.
  const title = node('title_instance', [
    node('title_instance_shape', [
      node('title_instance_text_block', [node('paragraph', [text('a')])], { align_h: 1 }),
    ]),
  ])
  const doc = open(oldPresentation(1, { onSlide: [{ ...title, attrs: { type_id: '0' } }] }))
  const [holder] = doc.getSlideNode(0)!.getTitleHolder()
  expect(textBlockOf(holder).attrs.vertical_align).toBe(1)
  expect(doc.textDescendants()).toBe('a')
})

describe('a presentation of version 7', () => {
  /** The levels of a body stood in each other. */
  const nestedLevel = (level: number): NodeJson => {
    // A different size for each level shows later whether the order was kept: level 1 has 29,
    // level 9 has 21.
    const paragraph = node('holder_paragraph', [], {
      textMark: [{ _: 'font_size', value: 30 - level }],
    })
    const item = node('item', [paragraph])
    // Follows the content rules of the legacy schema: `order_1` holds `item` and `item_1`, which
    // holds `order_2`. `order_9` has its item only.
    const inner = level < 9 ? [node(`item_${level}`, [nestedLevel(level + 1)])] : []
    return node(`order_${level}`, [item, ...inner])
  }
  const body = node('body_master_holder', [
    node('body_master_holder_shape', [node('body_master_holder_text_block', [nestedLevel(1)])]),
  ])

  it('has the nine levels of a body beside each other', () => {
    const textBlock = textBlockOf(open(oldPresentation(7, { onMaster: [body] })).getMasterNode())
    // Equal attributes alone would not show that today's schema accepts the flattened content.
    expect(textBlock.type.validContent(textBlock.content, textBlock.attrs)).toBe(true)
    expect(textBlock.childs.map(({ attrs }) => attrs)).toEqual(
      Array.from({ length: 9 }, (_, listLevel) => {
        // `listLevel` counts from 0 while the nested levels count from 1, so index 0 expects 29 -
        // 0 = 29, the size of `order_1`, and index 8 expects 21.
        const marks = [{ _: 'font_size', value: 29 - listLevel }]
        return { textMarks: marks, listId: '_', listLevel, listMarks: marks }
      }),
    )
    // Nine nested lists have to become a single one. The list store gives all of "order_1" to
    // "order_9" the same id for this.
    expect(Object.keys(textBlock.attrs.listMap as object)).toEqual(['_'])
  })

  it('keeps the distance of lines in text boxes, and what placeholders inherit', () => {
    const title = node('title_master_holder', [
      node('title_master_holder_shape', [
        node('title_master_holder_text_block', [node('holder_paragraph', [text('a')])]),
      ]),
    ])
    const onSlide = [textBox(node('paragraph', [text('a')]))]
    // Neither paragraph states a line height, so any value found afterwards comes from the
    // migration.
    const doc = open(oldPresentation(7, { onMaster: [title], onSlide }))
    const lineHeightOn = (page: Node | undefined) => textBlockOf(page).child(0).attrs.lineHeight
    // A value written here would hide what the placeholder inherits, so the refining step takes it
    // out again for placeholder paragraphs. In the text box the former default has to be written
    // down, or its lines would move.
    expect(lineHeightOn(doc.getMasterNode())).toBeUndefined()
    expect(lineHeightOn(doc.getSlideNode(0))).toBe(1.5)
  })

  it('has lists of paragraphs, and a paragraph in every note', () => {
    const list = node('bullet_list', [node('list_item', [node('paragraph', [text('a')])])])
    // The empty note checks the step that puts a basic block into text containers.
    const doc = open(oldPresentation(7, { onSlide: [textBox(list)], note: [] }))
    const paragraph = textBlockOf(doc.getSlideNode(0)).child(0)
    // The paragraph is now a direct child of the text block. Its depth is kept as `listLevel`,
    // which is 0 for the outermost list.
    expect([paragraph.name, paragraph.attrs.listLevel]).toEqual(['paragraph', 0])
    expect(
      doc
        .getSlideNode(0)!
        .getNoteNode()
        .childs.map(({ name }) => name),
    ).toEqual(['paragraph'])
  })
})
