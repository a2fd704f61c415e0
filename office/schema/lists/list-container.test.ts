/*
 * Checks what a container does with its `listMap` from loading to copying: values that a list
 * can't have are dropped, repeated defaults are trimmed, and the clipboard gets levels and numbers
 * as they are in effect. Most tests build an area from JSON, let its state be computed and then
 * look at attributes, rendered elements or markers. The last ones cover nested containers, right
 * alignment and the condition for using the mixin.
 */
import { expect, it } from 'vitest'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { NodeType } from '#office/model/schema/node-type.ts'
import { STATE_PASSING, STATE_SCAN } from '#office/model/state/ranks.ts'
import { StateUpdater } from '#office/model/state/state-updater.ts'
import { areaOf, paragraphSchema } from '../testing/paragraph-schema.ts'
import { setRightAlignedListConfigAttrs } from './level-attrs.ts'
import { ListContainer } from './list-container.ts'
import { getListText } from './list-paragraph.ts'
import { mixinListType } from './list-type.ts'

const item = (listId: string) => ({ type: 'paragraph', attrs: { listId } })
const em = { _: 'em' }
/**
 * A normalized list has nine levels, so one level that says something is followed by these eight.
 */
const noLevels = Array<null>(8).fill(null)

it('stores only what a list can have', () => {
  const configs = [
    { start: 10000, align: 'center', marks: [{ _: 'underline' }, em, 'x'] },
    { start: 9999, align: 'right', marks: [{ _: 'link' }] },
    'x',
  ]
  // A start of 10000 is above `maxStart`, "center" is no alignment, and a marker takes neither
  // underline nor link. The type "dl" and the indent "3", a string, go as well. List b is no
  // record and loses its entry, while the config "x" becomes null to keep its place among the
  // levels.
  const area = areaOf([item('a')], { listMap: { a: { type: 'dl', indent: '3', configs }, b: 4 } })
  expect(area.attrs.listMap).toEqual({
    a: {
      configs: [{ marks: [em] }, { start: 9999, align: 'right' }, ...noLevels.slice(1)],
    },
  })
})

it('drops what a list only repeats of the defaults', () => {
  // Only the text differs from the first default level of a numbered list, which has "%1." there.
  const configs = [{ format: 'decimal', text: '%1)', start: 1, align: 'left' }]
  const area = areaOf([item('a')], { listMap: { a: { type: 'ol', indent: 5, configs }, b: null } })
  const root = area.getState<RootNode>('parent')!
  // The trimming compares with the levels that the container inherits. Type and indent stay, and
  // so does null, which stands for a list of its own.
  const trimmed = root.updateStateAndTrim({ force: true }).child(0)
  expect(trimmed.attrs.listMap).toMatchObject({
    a: { type: 'ol', indent: 5, configs: [{ text: '%1)' }, ...noLevels] },
    b: null,
  })
  // What was trimmed is inherited again, so the marker is the same as before.
  expect(trimmed.getContent().map(getListText)).toEqual(['1)'])
})

it('copies the levels as they are in effect', () => {
  const area = areaOf([item('a')], { listMap: { a: { type: 'ol', indent: 5 } } })
  // With computed styles, a list that stores only its type and indent is written with all nine
  // levels filled in.
  const { attrs } = area.toJSON({ target: 'clipboard', useComputedStyle: true })
  const { a } = attrs!.listMap as Record<string, { indent: number; configs: object[] }>
  expect(a?.indent).toBe(5)
  expect(a?.configs).toHaveLength(9)
  expect(a?.configs[1]).toEqual({
    start: 1,
    format: 'lowerLetter',
    text: '%2.',
    align: 'left',
    marks: [],
  })
})

it('copies pictures before items as bullets, not as numbers', () => {
  // `isBulletFormat` is false for "picture_7", so a picture has to be recognized separately or the
  // list would pass for a numbered one.
  const area = areaOf([item('a')], { listMap: { a: { configs: [{ format: 'picture_7' }] } } })
  const copy = document.createElement('div')
  copy.append(area.render({ target: 'clipboard' }))
  expect(copy.querySelector('ol, ul')?.localName).toBe('ul')
})

it('copies items from the middle of a list with their numbers', () => {
  const items = [0, 0, 1, 0].map(listLevel => ({
    type: 'paragraph',
    attrs: { listId: 'a', listLevel },
  }))
  // The markers are "1.", "2.", "a." and "3.".
  const area = areaOf(items, { listMap: { a: { type: 'ol' } } })
  const startsFrom = (first: number) => {
    // The part is rendered without the area around it. Counting its items afresh would let every
    // list begin with 1.
    const part = Fragment.from(area.getContent().slice(first))
    const copy = document.createElement('div')
    const renderer = area.type.schema.getDomRenderer()
    copy.append(renderer.renderFragment(part, { target: 'clipboard' }))
    return Array.from(copy.querySelectorAll('ol'), ({ start }) => start)
  }
  // From the third item on, the nested item comes first, yet its outer list already starts at 3,
  // the number of the item after it.
  expect([0, 1, 2, 3].map(startsFrom)).toEqual([[1, 1], [2, 1], [3, 1], [3]])
})

it('keeps the numbers of a container inside another that counts anew', () => {
  // Lets an area stand among blocks, and so inside another area.
  const schema = paragraphSchema.copy({ groups: { block: base => [...base, 'area'] } })
  const inner = { type: 'area', attrs: { listMap: { b: { type: 'ol' } } }, content: [item('b')] }
  const outer = { type: 'area', attrs: { listMap: { a: null } }, content: [inner, item('a')] }
  const root = schema.nodeFromJSON({ type: 'doc', content: [outer] }) as RootNode
  root.updateState()
  // The path [0, 0, 0] leads to the item of list b, and [0] to the outer area. The partial update
  // must leave the inner item its number while the outer area counts again.
  StateUpdater.markIndexArr(root, [0, 0, 0], STATE_PASSING)
  StateUpdater.markIndexArr(root, [0], STATE_SCAN)
  root.updateState({ partialUpdate: true })
  expect(getListText(root.child(0).child(0).child(0))).toBe('1.')
  expect(getListText(root.child(0).child(1))).toBe('●')
})

it('can align all markers of a type to the right', () => {
  // A class made for this test, so that the new alignment doesn't reach types that other tests
  // use.
  class SlideText extends mixinListType(NodeType) {}
  setRightAlignedListConfigAttrs(SlideText)
  const type = new SlideText('slide_text', paragraphSchema)
  // Only the alignment is replaced; the text is still the usual one.
  expect(type.defaultOrderedListConfigs[0]).toMatchObject({ align: 'right', text: '%1.' })
})

it('has to be a container that can be edited', () => {
  // The mixin throws when it is applied, before any type or node is created.
  expect(() => ListContainer(NodeType)).toThrow(
    'Unable to mixin ListContainer to non-contentEditable.',
  )
})
