/*
 * Checks what the state walk derives for whole decks: slide numbers, the layout each slide ends up
 * with, a color handed down, and what the shared state still holds afterwards. Each test builds a
 * fresh deck and reads derived state from it or from the root that an edit returns.
 */
import { describe, expect, it } from 'vitest'
import { Transform } from '#office/editing/transforms/transform.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { deckOf } from '../testing/deck-of.ts'
import type { PresentationState } from './presentation-state.ts'

/**
 * Slides name `l`; `blank` is there to fall back on once `l` is removed.
 */
const masters = [['m', 'l', 'blank']] as const
const slides = Array.from({ length: 4 }, () => ['m', 'l'] as const)

const numberOn = (page: Node): string => {
  const field = page.queryNode('PageNumText', true)!
  return field.is('PageNumText') ? field.type.getFieldText(field) : ''
}
const numbersOf = (root: PresentationRootNode) => root.getSlideNodes().map(numberOn)

describe('the number of a slide', () => {
  it('counts from 1, and is open on masters and layouts', () => {
    const root = deckOf(masters, slides)
    expect(numbersOf(root)).toEqual(['1', '2', '3', '4'])
    expect([numberOn(root.getMasterNode()!), numberOn(root.getLayoutNode()!)]).toEqual(['#', '#'])
  })

  it('follows when slides come or go before it, and the slides before stay as they are', () => {
    const root = deckOf(masters, slides)
    const first = root.getSlideNode(0)
    const { node, offset } = root.getSlideData(1)!
    const fewer = root.replace(offset, offset + node.nodeSize) as PresentationRootNode
    expect(numbersOf(fewer)).toEqual(['1', '2', '3'])
    // The same object, not merely an equal one: a slide before the change must not be rebuilt.
    expect(fewer.getSlideNode(0)).toBe(first)
    // With the second slide gone, `offset` is where the third now starts, so the copy goes in at
    // index 1 and the two after it count up again.
    const more = fewer.replace(offset, offset, Slice.from([node.copy(node.content)]))
    expect(numbersOf(more as PresentationRootNode)).toEqual(['1', '2', '3', '4'])
  })
})

it('gives slides another layout when theirs goes', () => {
  const root = deckOf(masters, slides)
  const { node, offset } = root.getLayoutData('m', 'l')!
  const changed = root.replace(offset, offset + node.nodeSize) as PresentationRootNode
  expect(changed.getSlideNodes().map(slide => slide.getState('layout_id'))).toEqual(
    slides.map(() => 'blank'),
  )
})

it('has a slide follow the layout that it has got from another master', () => {
  // Master `b` has no layout `gone`, so the slide gets the first layout of all, `first` of master
  // `a`.
  const root = deckOf(
    [
      ['a', 'first'],
      ['b', 'x'],
    ],
    [['b', 'gone']],
  )
  // One past the layout's start is its first child, the background.
  const background = root.getLayoutOffset('a', 'first') + 1
  const changed = new Transform(root, new CommentStore()).setNodeAttrs(background, {
    color: 'ff0000',
  }).doc as PresentationRootNode
  expect(changed.getSlideNode(0)!.getBackgroundNode().getState('color')).toBe('ff0000')
})

it('leaves nothing behind of what it handed down', () => {
  const root = deckOf(masters, slides)
  const state = root.getGlobalState() as PresentationState
  // The deck's JSON gives no size, so this is the default.
  expect(state.getPageSize()).toEqual({ width: 960, height: 540 })
  expect(state.getLayoutMapItem('m', 'l')).toBe(root.getLayoutNode('m', 'l'))
  // These slots must be empty between walks, while the page size and layout map checked above
  // stay.
  expect([
    state.getMasterNode(),
    state.getLayoutNode(),
    state.getSlideNode(),
    state.getSlideIndex(),
    state.getFloatingNode(),
    state.getInheritedSlide(),
    state.getInheritedHolder(),
    state.getInheritedHolderParagraphItem(0),
  ]).toEqual(Array.from({ length: 8 }, () => undefined))
})
