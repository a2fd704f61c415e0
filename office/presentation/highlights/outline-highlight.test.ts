/*
 * Tests the outlines on a rendered presentation without a viewer. `draw` renders the shared nodes
 * into a new place and ties them to their elements, after which highlights can be shown and
 * removed through each node's type.
 */
import { expect, it, vi } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { holder, presentationOf, shapeBox } from '../testing/presentation-of.ts'
import { highlightedType, type ObjectHighlight } from './outline-highlight.ts'

const highlight = (color: string, rank: number, more = {}): ObjectHighlight => ({
  sel: {} as MultiSelection,
  color,
  rank,
  ...more,
})

const shape = { stroke_config: { 'stroke-width': 4 } }
const box = shapeBox({ left: 0, top: 0, width: 200, height: 100 }, shape)
const root = presentationOf({ slide: { objects: [box, holder('slide', 'title')] } })
const slide = root.getSlideNode(0)!

function draw(): Element {
  const place = document.createElement('div')
  const onRender = (node: Node, element: Element) => {
    // Highlights are drawn into the node's element; without one, `showHighlight` returns at once.
    node.setDOM(element)
    return element
  }
  place.append(root.render({ onRender }))
  return place
}

const outlines = (place: Element) => [...place.querySelectorAll('rect[rx]')]
const colors = (place: Element) => outlines(place).map(outline => outline.getAttribute('stroke'))

it('shows the outline of the highest rank, the latest first', () => {
  const place = draw()
  const object = slide.getContentContainerNode().child(0)
  const type = highlightedType(object)!
  const onMouseOut = vi.fn()
  const own = highlight('red', 2, { class_name: 'own', onMouseOut })
  // Blue comes after green with equal rank, so it goes before it on the list, behind red: red,
  // blue, green.
  const [first, second] = [highlight('green', 1), highlight('blue', 1)]
  const seen = [first, own, second].map(one => {
    type.showHighlight(object, one)
    return colors(place)[0]
  })
  expect(seen).toEqual(['green', 'red', 'red'])
  expect(place.querySelector('.own')?.getAttribute('data-highlight-rank')).toBe('2')
  type.removeHighlight(object, own)
  // The handler is called although no pointer moved, so that whatever it opened closes together
  // with the outline.
  expect(onMouseOut).toHaveBeenCalledOnce()
  expect(colors(place)).toEqual(['blue'])
  // No longer on the list, so this changes nothing.
  type.removeHighlight(object, own)
  type.removeHighlight(object, second)
  expect(colors(place)).toEqual(['green'])
  type.removeHighlight(object, first)
  expect(outlines(place)).toEqual([])
})

it('goes around the stroke, and for a slide around its background', () => {
  const place = draw()
  const bounds = (index: number) =>
    ['x', 'y', 'width', 'height'].map(name => Number(outlines(place)[index]!.getAttribute(name)))
  const object = slide.getContentContainerNode().child(0)
  highlightedType(object)!.showHighlight(object, highlight('red', 1))
  highlightedType(slide)!.showHighlight(slide, highlight('blue', 1))
  // The slide's outline comes first in the page, though it was drawn last.
  expect(colors(place)).toEqual(['blue', 'red'])
  // Half of the stroke's 4 and half of the outline's own width make 3.5 on each side: 200 + 7 =
  // 207.
  expect(bounds(1)).toEqual([-3.5, -3.5, 207, 107])
  // A slide has a fixed spacing of 2: 960 + 4 = 964.
  expect(bounds(0)).toEqual([-2, -2, 964, 544])
})
