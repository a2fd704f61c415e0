/*
 * Tests on small decks how slides get their master and layout, how the root finds nodes and their
 * offsets, and how `SlidePath` finds what is around a position. `deckOf` builds a deck from a list
 * of masters and a list of id pairs, one for each slide. Most expected values follow from the
 * order of the masters, two of which share an id on purpose.
 */
import { describe, expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import { deckOf } from '../testing/deck-of.ts'
import { SlidePath } from './slide-path.ts'

/**
 * Each row is a master's id followed by the ids of its layouts. The second "b" lacks a "blank"
 * layout, which the last fallback needs.
 */
const masters = [
  ['a', 'first', 'blank'],
  ['b', 'x', 'blank'],
  ['b', 'y'],
] as const

describe('a slide', () => {
  // In the last row the slide keeps master "b", the later one, which has neither "x" nor "blank".
  // Its layout is then "first" of master "a", so the two ids come from different masters.
  it.each([
    [['a', 'first'], 'a/first', '000000'],
    [['a', 'gone'], 'a/blank', '000000'],
    // Only another master has that one.
    [['a', 'x'], 'a/blank', '000000'],
    [['gone', 'first'], 'a/first', '000000'],
    [['', ''], 'a/blank', '000000'],
    // Of two masters with one id the later counts.
    [['b', 'y'], 'b/y', '000002'],
    // Without a "blank" layout, the very first of all.
    [['b', 'x'], 'b/first', '000000'],
  ] as const)('that names %j gets %s', (ids, found, color) => {
    const slide = deckOf(masters, [ids]).getSlideNode(0)!
    expect(`${slide.getState('master_id')}/${slide.getState('layout_id')}`).toBe(found)
    expect(slide.getBackgroundNode().getState('color')).toBe(color)
  })
})

describe('a presentation', () => {
  // The slides get the ids "s0", "s1" and "s2" in this order. The middle one ends up with master
  // "a" and its layout "blank".
  const root = deckOf(masters, [
    ['b', 'y'],
    ['gone', 'gone'],
    ['a', 'first'],
  ])
  const nameOf = (node?: Node) => node?.attrs.id

  it('finds masters, layouts and slides where they are', () => {
    for (const { node, offset } of [
      ...root.getMasterDatas(),
      ...root.getLayoutDatas(),
      ...root.getSlideDatas(),
      root.getLayoutContainerData('b')!,
      root.getSlideData(2)!,
    ]) {
      // `toBe` asks for the very same node, so an offset that is off by one level of nesting fails
      // even where a similar node stands.
      expect(root.nodeAt(offset)).toBe(node)
    }
  })

  it('finds the first of two masters with one id, and its layouts alone', () => {
    expect(root.getMasterNode('b')).toBe(root.getMasterNodes()[1])
    expect(root.getLayoutNodes('b').map(nameOf)).toEqual(['x', 'blank'])
    expect(nameOf(root.getLayoutNode('b'))).toBe('x')
    // Only the second "b" has "y", and a search by master id stops at the first. The next line
    // finds it, as no master is named there.
    expect(root.getLayoutNode('b', 'y')).toBeUndefined()
    expect(nameOf(root.getLayoutNode(null, 'y'))).toBe('y')
    expect(root.getLayoutNodes().map(nameOf)).toEqual(['first', 'blank', 'x', 'blank', 'y'])
    // `toEqual` takes NaN as equal to NaN. The deck has three slides, so index 3 is just past the
    // last.
    expect([root.getMasterOffset('c'), root.getSlideOffset(3)]).toEqual([Number.NaN, Number.NaN])
  })

  it('finds slides by the master and the layout that they have got', () => {
    // "s1" names neither of these ids itself; it is found by what it was resolved to.
    expect(root.getSlideNodes('a').map(nameOf)).toEqual(['s1', 's2'])
    expect(root.getSlideNodes(null, 'blank').map(nameOf)).toEqual(['s1'])
    expect(root.getSlideNodeById('s2')).toBe(root.getSlideNode(2))
  })

  it('gives the objects of a slide, also those in groups, with their places', () => {
    const slide = root.getSlideNode(0)!
    const offsets: number[] = []
    // `void` drops the new length that `push` returns, so the visitor gives no result.
    slide.forEachFloating((_object, offset) => void offsets.push(offset))
    expect(offsets.map(offset => slide.nodeAt(offset)?.name)).toEqual(['text_box'])
    // The note follows the container directly, so the last position inside the container is one
    // before the note.
    expect(slide.getInsertFloatingOffset()).toBe(slide.getNoteOffset() - 1)
  })
})

describe('the surroundings of a position', () => {
  const root = deckOf(masters, [['a', 'first']])
  const { node: slide, offset } = root.getSlideData(0)!
  const box = slide.getContentContainerNode().child(0)
  // Adds up from the slide to its content, to the container, and from there into the text of the
  // box. The first assertion below checks that it ends in a text block.
  const $inText = root.resolve(offset + 1 + slide.getContentContainerOffset() + 5)
  // Right before the box, so that the box is the node that starts at this position.
  const $atBox = $inText.shrink('isBox')

  it('are found from inside and from right before', () => {
    expect($inText.parent.isTextblock).toBe(true)
    for (const $pos of [$inText, $atBox]) {
      expect(SlidePath.getBoxNode($pos)).toBe(box)
      expect(SlidePath.getSlidePos($pos)).toBe(offset)
      expect(SlidePath.getAbstractSlideNode($pos)).toBe(slide)
      expect(SlidePath.getControlObjectNode($pos)).toBe(box.child(0))
      expect(SlidePath.getControlObjectPos($pos)).toBe($atBox.pos + 1)
      const container = SlidePath.getContentContainerData($pos)!
      expect(container.node).toBe(slide.getContentContainerNode())
      // The container is at `offset` + 1 + its offset in the slide. Adding its size leads to the
      // note, at `offset` + 1 + the note's offset, and the −1 for the container's end cancels the
      // +1.
      expect(container.end).toBe(offset + slide.getNoteOffset())
    }
    // The text block lies deeper inside the box, and only the node that starts at the position is
    // looked at beyond those around it.
    expect(SlidePath.getAbstractTextBlockDepth($atBox)).toBeNaN()
  })

  it('hold what stands beside them', () => {
    // The position is in the container, so the background is found by its index in the slide and
    // not among the ancestors.
    const { node, pos } = SlidePath.getBackgroundData($inText)!
    expect(node).toBe(slide.getBackgroundNode())
    expect(root.nodeAt(pos)).toBe(node)
    expect(SlidePath.getMasterBackgroundNode($inText)).toBeUndefined()
    // A negative bound gives no result at all; it isn't raised to 0.
    expect(SlidePath.getAncestorTypeDepth($inText, 'isBox', 1, -1)).toBeNaN()
  })
})
