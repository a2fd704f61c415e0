/*
 * Builds decks whose backgrounds differ by layer and reads the resulting state straight from the
 * slide's nodes. The first cases check which layer's background wins, the next the contrast colour
 * worked out from one, and the last the outline that takes this colour.
 */
import { expect, it } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { holder, presentationOf } from '../testing/presentation-of.ts'
import { backgroundState } from './background.ts'
import { contrastColor } from './contrast-color.ts'

const red = { color: 'ff0000', opacity: 0.5 }

// After the name come the layout's background, the slide's and the outcome; the master's is red
// throughout. An opacity of 0.2 without colour or picture is dropped, so red keeps its 0.5.
it.each<[string, AttrValues, AttrValues, AttrValues]>([
  ['that of the master', {}, {}, red],
  ['that of the layout', { color: '00ff00' }, {}, { color: '00ff00', opacity: 1 }],
  ['its own picture', {}, { file_id: 'a.png' }, { file_id: 'a.png', opacity: 1 }],
  ['its own colour', { file_id: 'a.png' }, { color: '0000ff' }, { color: '0000ff', opacity: 1 }],
  ['that of the master, whatever its own opacity', {}, { opacity: 0.2 }, red],
])('a slide has %s', (_case, layout, slide, expected) => {
  const root = presentationOf({
    master: { background: red },
    layout: { background: layout },
    slide: { background: slide },
  })
  const { color, opacity, file_id } = backgroundState(root.getSlideNode(0)!.getBackgroundNode())
  expect({ color, opacity, file_id }).toEqual({ color: undefined, file_id: undefined, ...expected })
})

// Grey 186 (ba) is the limit itself and still gets white; 187 gets black. Black at 0.2 blends with
// the page to 255 * 0.8 = 204, hence black.
it.each([
  ['bababa', 1, 'ffffff'],
  ['bbbbbb', 1, '000000'],
  ['000000', 0.2, '000000'],
  ['000000', 'none', 'ffffff'],
  [undefined, 1, '000000'],
])('%s at opacity %s contrasts with %s', (color, opacity, contrast) => {
  expect(contrastColor(color, opacity)).toBe(contrast)
})

it('has the outline of an empty placeholder stand out', () => {
  const outline = (color: string) => {
    const slide = { background: { color }, objects: [holder('slide', 'title')] }
    const shape = presentationOf({ slide }).getSlideNode(0)!.getTitleHolder()[0]!.child(0)
    expect(svgElementState(shape).stroke).toBe(false)
    return [shape.getState('default_stroke'), shape.getState('default_stroke_opacity')]
  }
  expect(outline('000000')).toEqual(['#ffffff', 0.4])
  expect(outline('ffffff')).toEqual(['#000000', 0.25])
})
