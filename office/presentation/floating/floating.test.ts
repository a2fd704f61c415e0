/*
 * Builds presentations of one slide from JSON and checks what is derived for the single object on
 * it: its place, the area and matrices of its text, and the elements and styles that it renders.
 * The helpers make a transform, build the slide and return its object, and read the state of its
 * text. No test runs an update itself, so the state has to be worked out by the time
 * presentationOf returns.
 */
import { describe, expect, it, onTestFinished } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import '#office/drawing/presets/all-presets.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { AbstractShapeType } from '../nodes/shapes.ts'
import { presentationOf, shapeBox } from '../testing/presentation-of.ts'
import type { ObjectGroupNode } from './box-nodes.ts'
import { floatingState, svgElementState, textBlockState } from './floating-state.ts'

const at = (left: number, top: number, width = 200, height = 100, deg = 0): AttrValues => ({
  left,
  top,
  width,
  height,
  deg,
})

const drawn = (object: NodeJson): Node =>
  presentationOf({ slide: { objects: [object] } })
    .getSlideNode(0)!
    .getContentContainerNode()
    .child(0)

/**
 * Goes from the box to its shape and on to the shape's text. A table has its text in the box
 * itself, so this path does not fit one.
 */
const textOf = (box: Node) => textBlockState(box.child(0).child(0))

describe('a member of a group', () => {
  const member = shapeBox(at(10, 0))
  const group = (transform: AttrValues, ...content: NodeJson[]): NodeJson => ({
    type: 'object_group',
    attrs: { transform },
    content,
  })
  const inner = group(at(0, 20), member, member)
  const node = drawn(group(at(100, 50, 200, 100, 90), member, inner))

  // The outer group turns by 90 degrees about its upper left corner (100, 50). The first member's
  // offset (10, 0) becomes (0, 10), which gives (100, 60). The inner members lie at (0, 20) + (10,
  // 0) = (10, 20), which turns to (-20, 10) and gives (80, 60).
  it('lies where its groups put it, as large as before', () => {
    const places: unknown[] = []
    ;(node as ObjectGroupNode).forEachBox(box => {
      const { left, top, width, height, deg } = floatingState(box).transform!
      places.push([left, top, width, height, deg].map(Math.round))
    })
    expect(places).toEqual([
      [100, 60, 200, 100, 90],
      [80, 60, 200, 100, 90],
      [80, 60, 200, 100, 90],
    ])
  })
})

describe('the text of a shape', () => {
  // The padding takes 18 px from a width of 200. A width of 10 is less than that, and insetArea
  // stops at 0 instead of going negative.
  it.each([
    [200, 182],
    [10, 0],
  ])('in a shape %s px wide has %s px for its lines', (width, lineWidth) => {
    expect(textOf(drawn(shapeBox(at(0, 0, width)))).text_rect_info?.width).toBe(lineWidth)
  })

  it('stays inside the outline', () => {
    // Without padding the area is just what the outline allows. Its corners touch the ellipse: 200
    // × 0.7071 = 141.42 wide, which leaves 29.29 on either side.
    const padding = { left: 0, top: 0, right: 0, bottom: 0 }
    const { text_rect } = textOf(drawn(shapeBox(at(0, 0), { shape_type: 'ellipse' }, { padding })))
    expect(text_rect?.left).toBeCloseTo(29.29)
    expect(text_rect?.width).toBeCloseTo(141.42)
  })

  // One negative side mirrors, so the text is flipped about the middle of its area: x becomes 300
  // - x. Two negative sides amount to a half turn, which mirrors nothing, and the matrix stays the
  // identity.
  it.each([
    ['to the left', at(300, 0, -300), [-1, 0, 0, 1, 300, 0]],
    ['both ways', at(300, 100, -300, -100), [1, 0, 0, 1, 0, 0]],
  ])('is readable in a shape mirrored %s', (_case, transform, matrix) => {
    const box = drawn(shapeBox(transform))
    expect(svgElementState(box.child(0)).width).toBe(300)
    expect(textOf(box).text_block_transform_matrix).toEqual(matrix)
  })

  it('knows its place on the slide, however the shape is turned', () => {
    const { editor_matrix, reverse_matrix } = textOf(drawn(shapeBox(at(50, 60, 200, 100, 90))))
    const corner = editor_matrix!.apply({ x: 0, y: 0 })
    // The text starts 9 px right of and 9 px below the box's corner (50, 60). The quarter turn
    // about that corner makes (9, 9) into (-9, 9), hence (41, 69).
    expect([corner.x, corner.y].map(Math.round)).toEqual([41, 69])
    const { x, y } = reverse_matrix!.apply(corner)
    expect(x).toBeCloseTo(0)
    expect(y).toBeCloseTo(0)
  })
})

it('draws text in a mirrored arrow where its head leaves it room', () => {
  const padding = { left: 0, top: 0, right: 0, bottom: 0 }
  const place = (transform: AttrValues) => {
    const holder = document.createElement('div')
    document.body.append(holder)
    onTestFinished(() => holder.remove())
    const box = drawn(shapeBox(transform, { shape_type: 'arrow_pentagon' }, { padding }))
    holder.append(box.render({ target: 'viewer' }))
    const { left, right } = holder.querySelector('[orliedit]')!.getBoundingClientRect()
    return [left, right]
  }
  // The head is 50 px long; text may go halfway into it.
  expect(place(at(0, 0))).toEqual([0, 175])
  // Mirrored, the span from 0 to 175 runs from 200 - 175 = 25 to 200, with the head now on the
  // left.
  expect(place(at(200, 0, -200))).toEqual([25, 200])
})

describe('a drawn box', () => {
  const draw = (box: Node, target: 'viewer' | 'editor' = 'viewer') => {
    const place = document.createElement('div')
    place.append(box.render({ target }))
    return place.firstElementChild as HTMLElement
  }

  it('is a link where it can be followed', () => {
    const json = shapeBox(at(0, 0))
    const box = drawn({ ...json, attrs: { ...json.attrs, orlilink: 'https://a.example' } })
    expect([draw(box), draw(box, 'editor')].map(({ localName }) => localName)).toEqual(['a', 'div'])
  })

  it('throws the shadow that its file describes, but fetches nothing for it', () => {
    const styleOf = (more: object) => {
      const shadow = { x: 3, y: -4, blur: 5, color: '#ff000080', ...more }
      const json = shapeBox(at(0, 0))
      const { filter, boxShadow, borderRadius } = draw(
        drawn({ ...json, attrs: { ...json.attrs, shadow } }),
      ).style
      return [filter, boxShadow, borderRadius]
    }
    const red = 'rgba(255, 0, 0, 0.5)'
    // The last length of drop-shadow is a standard deviation, half of what box-shadow calls blur,
    // so 5 becomes 2.5.
    expect(styleOf({})).toEqual([`drop-shadow(${red} 3px -4px 2.5px)`, '', ''])
    const corner = { x: 8, y: 6 }
    expect(styleOf({ corner })).toEqual(['', `${red} 3px -4px 5px 0px`, '8px / 6px'])
    expect(styleOf({ corner, spread: 2 })[1]).toBe(`${red} 3px -4px 5px 2px`)
    // This color would close the function and begin a url, so no shadow is set at all.
    expect(styleOf({ color: 'red) url(https://a.example/' })).toEqual(['', '', ''])
  })

  it('is reflected below itself', () => {
    const reflection = { distance: 10, opacity: 0.5, reach: 0.9 }
    const json = shapeBox(at(0, 0))
    const { style } = draw(drawn({ ...json, attrs: { ...json.attrs, reflection } }))
    expect(style.getPropertyValue('-webkit-box-reflect')).toMatch(/^below 10px .*0\.5.*90%/)
  })

  it('shows a picture through its outline, and no stroke that it does not have', () => {
    const attrs = { shape_type: 'can', stroke: false, fill_config: { fill: 'a.png' } }
    const box = drawn(shapeBox(at(0, 0), attrs))
    expect(box.child(0).type.getFileId(box.child(0))).toBe('a.png')
    const element = draw(box).firstElementChild!
    const shape = box.child(0).type as AbstractShapeType
    const picture = `url(#${shape.getPatternDOM(element)!.id})`
    const paths = [...shape.getShapeGroupDOM(element)!.children]
    // A can is its body, its lid, and the line around both.
    expect(paths.map(path => path.getAttribute('fill'))).toEqual([picture, picture, 'none'])
    expect(paths.map(path => path.getAttribute('stroke'))).toEqual(['none', 'none', null])
    // The lid is lighter than the body, as far as the picture can be seen.
    const [filter, ...others] = shape.getBodyGroupDOM(element)!.querySelectorAll('filter')
    expect(others).toEqual([])
    expect(paths.map(path => path.getAttribute('filter'))).toEqual([
      null,
      `url(#${filter!.id})`,
      null,
    ])
    // Each color channel c becomes 0.6c + 0.4: black rises to 0.4, white stays 1. The last row
    // keeps alpha, so transparent parts of the picture stay transparent.
    const matrix = filter!.firstElementChild!.getAttribute('values')
    expect(matrix).toBe('0.6 0 0 0 0.4 0 0.6 0 0 0.4 0 0 0.6 0 0.4 0 0 0 1 0')
  })
})
