import { drawPath } from './draw-path.ts'
import { lengthOf } from './lengths.ts'
import { numbersIn } from './numbers-in.ts'
import { type Outline, Pen } from './outline-pen.ts'
import type { SvgElement } from './svg-element.ts'

/** Kept, as letters that are stored as shapes are drawn thousands of times. */
const known = new WeakMap<SvgElement, { readonly outline: Outline | undefined }>()

/** Undefined for elements that are no shapes. */
export function outlineOf(element: SvgElement): Outline | undefined {
  let measured = known.get(element)
  if (!measured) {
    measured = { outline: measure(element) }
    known.set(element, measured)
  }
  return measured.outline
}

function measure({ name, attributes }: SvgElement): Outline | undefined {
  const number = (key: string) => {
    const text = attributes.get(key)
    return text === undefined ? 0 : lengthOf(text)
  }
  const pen = new Pen()
  switch (name) {
    case 'path':
      drawPath(attributes.get('d') ?? '', pen)
      break
    case 'polyline':
    case 'polygon': {
      // What is no number ends the shape in browsers. The points behind it count here all the same.
      const values = numbersIn(attributes.get('points') ?? '').filter(Number.isFinite)
      for (let at = 0; at + 1 < values.length; at += 2) pen.to(values[at]!, values[at + 1]!)
      break
    }
    case 'line':
      pen.to(number('x1'), number('y1'))
      pen.to(number('x2'), number('y2'))
      break
    case 'circle':
    case 'ellipse': {
      const [cx, cy, r] = [number('cx'), number('cy'), number('r')]
      const [rx, ry] = name === 'circle' ? [r, r] : [number('rx'), number('ry')]
      pen.around(cx - rx, cy - ry, 2 * rx, 2 * ry)
      break
    }
    case 'image':
    case 'rect':
      pen.around(number('x'), number('y'), number('width'), number('height'))
      break
    default:
      return undefined
  }
  return pen.outline()
}
