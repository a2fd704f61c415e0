/*
 * Pins down the element specs that `drawingSpecs` returns: nested arrays of tag name, optional
 * attributes and children. The cases pass in small path literals and compare the arrays directly,
 * so they need no DOM. Positions matter: in a group built from paths an attribute object stands at
 * index 1, even when empty, and the first path follows at index 2.
 */
import { describe, expect, it } from 'vitest'
import { drawingSpecs } from './drawing-specs.ts'

const [box, face] = [{ define: 'M 0 0', color: '#ffffff', stroke: false }, { define: 'M 1 1' }]

describe('the specs of a drawing', () => {
  it('frame it in whole pixels', () => {
    expect(drawingSpecs.createSvg(10.2, 0)[1]).toMatchObject({ width: '11px', height: '1px' })
  })

  it('paint each path that has something to draw', () => {
    const attrs = { stroke: '#000000', fill: '#cccccc' }
    const group = drawingSpecs.createShapeGroup(attrs, [box, { define: '' }, face])
    expect(group).toEqual([
      'g',
      {},
      ['path', { d: 'M 0 0', stroke: 'none', fill: '#ffffff' }],
      ['path', { d: 'M 1 1', stroke: '#000000', fill: '#cccccc' }],
    ])
    // The pattern wins over the path's own colour, here `#ffffff`.
    const patterned = drawingSpecs.createShapeGroup(attrs, [box], {}, 'p1')
    expect(patterned[2]).toMatchObject(['path', { fill: 'url(#p1)' }])
  })

  it('have the picture that fills a shape run out of it, as its copies follow each other there', () => {
    const group = drawingSpecs.createPatternGroup('p1', '', { width: 100, height: 25 })
    // 100 / 50 is capped at 1 px, 25 / 50 gives 0.5 px, and both sides run out: 100 + 2 × 1 by 25
    // + 2 × 0.5.
    const place = { x: '-1', y: '-0.5', width: '102', height: '26' }
    expect(group).toMatchObject(['g', ['pattern', place, ['image', place]]])
  })

  it('give arrow heads their line’s colour, or none', () => {
    const attrs = { stroke: '#ff0000', 'stroke-opacity': 0.5, 'stroke-dasharray': '2' }
    const hollow = { define: 'M 2 2', color: 'none' }
    const [, , solid, empty] = drawingSpecs.createArrowGroup(attrs, [face, hollow])
    expect(solid).toEqual([
      'path',
      {
        ...{ d: 'M 1 1', stroke: '#ff0000', 'stroke-opacity': 0.5 },
        ...{ fill: '#ff0000', 'fill-opacity': 0.5, 'stroke-miterlimit': 10 },
      },
    ])
    expect(empty).toMatchObject(['path', { fill: 'none' }])
  })

  it.each([
    ['2.5', 10],
    ['15.7', 15],
    [undefined, 10],
  ])('let the pointer hit a line of width %s', (width, trigger) => {
    // '15.7' is parsed down to 15; a missing width parses to NaN, counts as 0 and yields the
    // minimum of 10.
    const group = drawingSpecs.createTriggerGroup({ 'stroke-width': width }, [face])
    expect(group[2]).toMatchObject(['path', { 'stroke-width': trigger, 'stroke-opacity': '0' }])
  })

  it('take attributes for a node’s element, or none', () => {
    const given = { inline_style: { width: '5px' }, id: 'a' }
    expect(drawingSpecs.createNodeDiv('x', given, 'child')).toEqual([
      'div',
      { class: 'x', id: 'a', inline_style: { position: 'absolute', width: '5px', height: '0px' } },
      'child',
    ])
    // An array is a child, not attributes, so tag, attributes and two children make 4.
    expect(drawingSpecs.createNodeDiv('x', ['p'], 'child')).toHaveLength(4)
    expect(given).toHaveProperty('inline_style')
  })
})
