/*
 * Checks which sides of a paragraph get a thin border in the colour of its ground.
 */
import { expect, it } from 'vitest'
import { withGroundEdge } from './ground-edge.ts'

it('gives a ground an edge where it has room but no line', () => {
  const properties = new Map([
    ['fo:padding', '4pt'],
    ['fo:padding-left', '0cm'],
    ['fo:border', 'none'],
    ['fo:border-bottom', '1pt solid #000000'],
  ])
  expect(withGroundEdge(properties, undefined)).toBe(properties)
  const edges = withGroundEdge(properties, '8080ff')
  const sides = ['top', 'left', 'bottom', 'right'].map(side => edges.get(`fo:border-${side}`))
  const edge = '0.1pt solid #8080ff'
  // The left side has no padding and so needs no edge, and the bottom keeps its own line.
  expect(sides).toEqual([edge, undefined, '1pt solid #000000', edge])
})
