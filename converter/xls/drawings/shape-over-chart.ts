import type { Shape } from '../../art/shape.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { chartUnits } from '../charts/chart-records.ts'
import { type ShapeSource, shapeElement } from './shape-element.ts'

/** EMU that one of the `chartUnits` counts for, as if every chart were 4,000,000 EMU (11 cm) wide and high */
const unitSize = 1000
/**
 * A share of their size by which texts without a frame get more room, as fonts here may be wider than the author's. It may
 * well be too much: nobody sees where such a shape ends.
 */
const spareRoom = 0.4

/** A shape as it lies over a chart. Its corners are shares of the chart's size, and move with that. */
export function shapeOverChart(shape: Shape, source: ShapeSource): XmlElement | undefined {
  const { place } = shape
  if (!place) return undefined
  // Two bytes stand before the corners.
  const [left, top, right, bottom] = [place.i32(2), place.i32(6), place.i32(10), place.i32(14)]
  const box = {
    left: left * unitSize,
    top: top * unitSize,
    width: Math.max(0, right - left) * unitSize,
    height: Math.max(0, bottom - top) * unitSize,
  }
  const element = shapeElement(shape, box, source)
  const corner = (name: string, x: number, y: number) =>
    makeElement(name, {}, [
      makeElement('cdr:x', {}, [String(x / chartUnits)]),
      makeElement('cdr:y', {}, [String(y / chartUnits)]),
    ])
  if (!element) return undefined
  const look = childElement(element, 'xdr:spPr')
  const isBare = descendant(look, 'a:noFill') && descendant(look, 'a:ln', 'a:noFill')
  const spare = isBare ? spareRoom : 0
  // The upper left corner stays: the text begins there.
  return makeElement('cdr:relSizeAnchor', {}, [
    corner('cdr:from', left, top),
    corner('cdr:to', right + spare * (right - left), bottom + spare * (bottom - top)),
    element,
  ])
}
