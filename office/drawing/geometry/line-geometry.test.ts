/*
 * Checks how heads and line are fitted together, mostly on shapes without height, where only x
 * varies. `draw` takes both from one call, since placing the heads is what shortens the line, and
 * returns rounded path data.
 */
import { describe, expect, it } from 'vitest'
import { LineGeometry } from './line-geometry.ts'

/**
 * The way back through a number drops trailing zeros and turns "-0.0000" into 0.
 */
const rounded = (text: string) => text.replace(/-?\d[\d.e-]*/g, n => String(+Number(n).toFixed(4)))

function draw(shapeType: string, length: number, head: string, tail: string, strokeWidth = 1) {
  const geometry = new LineGeometry(shapeType)
  const data = geometry.createGeometryData({ w: length, h: 0 })
  const { line, arrow } = geometry.getLineArrowPaths(data, head, tail, strokeWidth)
  return {
    line: line.map(path => rounded(path.define)),
    arrow: arrow.map(path => rounded(path.define)),
  }
}

describe('arrow heads', () => {
  it('shorten the line to their back', () => {
    expect(draw('line', 100, 'triangle', 'none')).toEqual({
      line: ['M 9.4866 0 L 100 0'],
      arrow: ['M 1.4866 0 L 9.4866 -3 L 9.4866 3 Z'],
    })
    expect(draw('line', 100, 'none', 'diamond').line).toEqual(['M 0 0 L 93.0858 0'])
    expect(draw('line', 100, 'none', 'triangle', 2).line).toEqual(['M 0 0 L 86.0268 0'])
  })

  it('move outwards from a line that is shorter than they are', () => {
    // The head is 9.9866 long, more than 5, so it moves back by 9.9866 - 1.5 = 8.4866: its tip
    // goes from 1.4866 to -7.
    expect(draw('line', 5, 'triangle', 'none')).toEqual({
      line: ['M 0 0 L 5 0'],
      arrow: ['M -7 0 L 1 -3 L 1 3 Z'],
    })
  })

  it('sit at the ends of bent lines along their last piece', () => {
    const { line, arrow } = draw('connect_line', 100, 'square', 'notched_triangle')
    expect(line).toEqual(['M 6.5 0 L 50 0 L 50 0 L 92.3295 0'])
    expect(arrow).toHaveLength(2)
  })

  it('do not bend a curve back over itself', () => {
    const { line } = draw('curvedConnector3', 100, 'none', 'triangle', 4)
    // The last curve loses 27.9464 of 50, so 0.4411 of the control point's distance of 25 stays:
    // 72.0536 - 11.0268 = 61.0268.
    expect(line).toEqual(['M 0 0 C 25 0 50 0 50 0 C 50 0 61.0268 0 72.0536 0'])
  })

  // A line without length gives no direction, and a kind without a head leaves the line
  // unshortened.
  it.each([
    ['line', 0, 'triangle'],
    ['line', 100, 'oval'],
    ['line', 100, 'none'],
  ])('are left out: %s of %d with %s', (shapeType, length, kind) => {
    expect(draw(shapeType, length, kind, kind)).toEqual({
      line: [`M 0 0 L ${length} 0`],
      arrow: [],
    })
  })

  it('stay empty when they are hollow', () => {
    const geometry = new LineGeometry()
    const data = geometry.createGeometryData({ w: 50, h: 50 })
    const { arrow } = geometry.getLineArrowPaths(data, 'hollow_circle', 'circle', 1)
    expect(arrow.map(path => path.fill)).toEqual(['none', 'norm'])
  })
})
