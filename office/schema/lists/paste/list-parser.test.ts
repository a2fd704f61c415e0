/*
 * Runs HTML through the schema's DOM parser at a position in a document and checks the list
 * attributes of the resulting paragraphs and the list map gathered on the way. The first group
 * pastes plain HTML into an empty document, the second renders a document for the clipboard and
 * reads it back, and the third pastes at an existing list item, where the content has to join that
 * list.
 */
import '#office/editing/parsing/schema-parser.ts'
import { describe, expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { areaOf, paragraphSchema } from '../../testing/paragraph-schema.ts'
import { getListText } from '../list-paragraph.ts'

const rootOf = (blocks: readonly NodeJson[], listMap: object = {}) =>
  areaOf(blocks, { listMap }).getState<RootNode>('parent')!

const empty = rootOf([{ type: 'paragraph' }])

/** What a paste of the HTML at the position gives. */
function paste(html: string, root = empty, pos = 1) {
  const element = document.createElement('div')
  element.innerHTML = html
  const { slice, custom } = paragraphSchema
    .getDomParser()
    .parseContext(element, root.resolve(pos), { parserOptions: {} })
  const { listMap } = custom.list!
  const paragraphs: Node[] = []
  slice.descendants(node => {
    if (node.isTextblock) paragraphs.push(node)
  })
  return { paragraphs, listMap: listMap ?? {} }
}

/**
 * A level of null marks a paragraph that is no item; a missing indent counts as 0.
 */
const placesOf = (paragraphs: readonly Node[]) =>
  paragraphs.map(({ attrs }) => [attrs.listLevel ?? null, attrs.indentLeft ?? 0])

describe('pasted lists', () => {
  it('become list paragraphs of one new list', () => {
    const { paragraphs, listMap } = paste('<ol start="3"><li><p>a</p></li><li>b</li></ol>')
    const [id] = Object.keys(listMap)
    expect(paragraphs.map(({ attrs }) => attrs.listId)).toEqual([id, id])
    expect(listMap[id!]).toMatchObject({
      type: 'ol',
      configs: [{ start: 3, format: 'decimal', text: '%1.' }, ...Array(8).fill(null)],
    })
  })

  it('begin with the number of their first item', () => {
    // A `value` on the first item overrides the list's `start` of 3. A value of 1 removes the
    // start altogether, hence undefined; without a value the 3 stays.
    const starts = ['<li value="1">a</li>', '<li value="4">a</li>', '<li>a</li>'].map(item => {
      const { listMap } = paste(`<ol start="3">${item}</ol>`)
      return Object.values(listMap)[0]?.configs?.[0]?.start
    })
    expect(starts).toEqual([undefined, 4, 3])
  })

  it.each([
    ['<ul type="square">', 'bullet_■'],
    ['<ul type="square" style="list-style-type: upper-roman">', 'upperRoman'],
    ['<ol type="I">', 'upperRoman'],
    ['<ol type="x">', 'decimal'],
  ])('of %s look as there', (list, format) => {
    // The closing tag is `</ul>` for the `ol` rows too: the HTML parser ignores an end tag that
    // matches no open element.
    const { listMap } = paste(`${list}<li>a</li></ul>`)
    expect(Object.values(listMap)[0]?.configs?.[0]?.format).toBe(format)
  })

  it('inside each other are levels, as long as each level has one look', () => {
    const { paragraphs, listMap } = paste(
      '<ol><li>a<ul><li>b</li></ul></li><li>c<ul><li>d</li></ul><ol><li>e</li></ol></li></ol>',
    )
    const ids = paragraphs.map(({ attrs }) => attrs.listId)
    const [outer, other] = Object.keys(listMap)
    // The second `ul` looks like the bullets already at level 1 and goes on with them. The `ol`
    // holding e differs there, so it gets a new id and a copy of the outer level 0.
    expect(ids).toEqual([outer, outer, outer, outer, other])
    const formats = Object.values(listMap).map(info =>
      info?.configs?.slice(0, 3).map(config => config?.format ?? null),
    )
    expect(formats).toEqual([
      ['decimal', 'bullet_●', null],
      ['decimal', 'decimal', null],
    ])
  })

  it('give the marker to the first paragraph of an item and move the next ones under it', () => {
    const { paragraphs } = paste('<ul><li><p>a</p><p>b</p></li><li><ul><li>c</li></ul></li></ul>')
    // b comes after the marker is taken, so it moves by one level's indent, 30. The second item
    // begins with a list, which uses up its marker, and c is a plain item of level 1.
    expect(placesOf(paragraphs)).toEqual([
      [0, 0],
      [null, 30],
      [1, 0],
    ])
  })

  it('have nine levels', () => {
    const { paragraphs } = paste(`${'<ul><li>x'.repeat(10)}${'</li></ul>'.repeat(10)}`)
    // The tenth list isn't stored, so its text counts as a further paragraph of the ninth item: 30
    // * (8 + 1) = 270.
    expect(placesOf(paragraphs).slice(-2)).toEqual([
      [8, 0],
      [null, 270],
    ])
  })
})

describe('lists copied from a document', () => {
  const item = (listId: string, listLevel = 0, text = 'x') => ({
    type: 'paragraph',
    attrs: { listId, listLevel },
    content: [{ type: 'text', text }],
  })
  const configs = [{ format: 'upperLetter', marks: [{ _: 'strong' }] }]
  const source = rootOf([item('a'), { type: 'paragraph' }, item('a'), item('a', 1)], {
    a: { type: 'ol', configs },
  })

  // By default this copies the container's content without the container, so the list map isn't
  // carried by a container element.
  function copy(fragment = source.child(0).content): string {
    const holder = document.createElement('div')
    const renderer = paragraphSchema.getDomRenderer()
    holder.append(renderer.renderFragment(fragment, { target: 'clipboard' }))
    return holder.innerHTML
  }

  it('are lists for other programs, which go on counting', () => {
    const holder = document.createElement('div')
    holder.innerHTML = copy()
    const lists = [...holder.querySelectorAll<HTMLElement>('ol')]
    // The plain paragraph splits the list into two `ol` elements, and the second starts at 2 to
    // keep the count.
    expect(lists.map(list => [list.getAttribute('start'), list.style.listStyleType])).toEqual([
      ['1', 'upper-alpha'],
      ['2', 'upper-alpha'],
      ['1', 'lower-alpha'],
    ])
  })

  it('go on in the same document and are new in another', () => {
    const back = paste(copy(), source, 1)
    expect(back.paragraphs[0]?.attrs.listId).toBe('a')
    const away = paste(copy())
    const [id] = Object.keys(away.listMap)
    expect(id).not.toBe('a')
    expect(away.paragraphs.map(({ attrs }) => attrs.listId)).toEqual([id, undefined, id, id])
    expect(away.listMap[id!]?.configs?.[0]).toMatchObject({
      format: 'upperLetter',
      marks: [{ _: 'strong' }],
    })
  })

  it('come along with their container', () => {
    const element = document.createElement('div')
    // `source.content` includes the container itself, unlike the default fragment.
    element.innerHTML = copy(source.content)
    const { node } = paragraphSchema.getDomParser().parse(element)
    // Markers come from the paragraph state that an update fills in, so `getListText` needs
    // `updateState` first.
    const root = (node as RootNode).updateState()
    expect(root.child(0).getContent().map(getListText)).toEqual(['A.', '', 'B.', 'a.'])
  })

  it('are read from their elements where the schema lacks a mark', () => {
    const attrs = JSON.stringify({ id: 'a', configs: [{ marks: [{ _: 'unknown' }] }] })
    const { listMap } = paste(`<ul data-orli-attrs='${attrs}'><li>a</li></ul>`)
    // The look in the attribute can't be used with an unknown mark, so the format comes from the
    // `ul` itself.
    expect(Object.values(listMap)[0]?.configs?.[0]?.format).toBe('bullet_●')
  })
})

describe('at a list', () => {
  const listMarks = [{ _: 'strong' }]
  // Position 2 is inside the empty item, and 3 is between it and the plain paragraph.
  const inList = rootOf(
    [{ type: 'paragraph', attrs: { listId: 'a', listLevel: 2, listMarks } }, { type: 'paragraph' }],
    { a: null },
  )

  it('plain paragraphs become items', () => {
    const { paragraphs } = paste('<p style="margin-left: 9px">x</p><p>y</p>', inList, 2)
    const item = { listId: 'a', listLevel: 2, listMarks }
    // The exact match also shows that the 9px margin is dropped: items take no indent of their own
    // here.
    expect(paragraphs.map(({ attrs }) => attrs)).toEqual([item, item])
  })

  it('a pasted list goes on with the one before, its topmost level there', () => {
    const html = '<ul><li><ul><li>x<ul><li>y</li></ul></li></ul></li></ul>'
    const { paragraphs } = paste(html, inList, 3)
    // x is parsed at level 1 and y at 2, so the topmost is 1. Joined to an item of level 2 they
    // become 2 + 1 - 1 = 2 and 2 + 2 - 1 = 3.
    expect(paragraphs.map(({ attrs }) => [attrs.listId, attrs.listLevel])).toEqual([
      ['a', 2],
      ['a', 3],
    ])
  })
})
