import { combined, type Matrix } from '../matrix.ts'
import { lengthOf } from './outline.ts'
import type { SvgElement } from './svg-element.ts'

type ViewBox = readonly [x: number, y: number, width: number, height: number]

export function viewBoxOf(attributes: ReadonlyMap<string, string>): ViewBox | undefined {
  const numbers = attributes
    .get('viewBox')
    ?.match(/[-+.\de]+/gi)
    ?.map(Number)
  return numbers?.length === 4 ? (numbers as [number, number, number, number]) : undefined
}

/** Within an element that shows a part of its own plane; what it says of its size may stand elsewhere. */
export function viewWithin(
  { attributes }: SvgElement,
  given: ReadonlyMap<string, string>,
  outer: Matrix,
): Matrix {
  const viewBox = viewBoxOf(attributes)
  const [left, top] = ['x', 'y'].map(key => lengthOf(given.get(key) ?? '0'))
  if (!viewBox) return combined(outer, [1, 0, 0, 1, left!, top!])
  const [x, y, viewWidth, viewHeight] = viewBox
  const [width = 0, height = 0] = ['width', 'height'].map(key => lengthOf(given.get(key) ?? '100%'))
  const [across, down] = [width / viewWidth, height / viewHeight]
  const fit = attributes.get('preserveAspectRatio') ?? ''
  const scale = fit.includes('slice') ? Math.max(across, down) : Math.min(across, down)
  const [scaleX, scaleY] = fit.includes('none') ? [across, down] : [scale, scale]
  const marginX = (width - viewWidth * scaleX) / 2
  const marginY = (height - viewHeight * scaleY) / 2
  return combined(outer, [
    scaleX,
    0,
    0,
    scaleY,
    left! + marginX - x * scaleX,
    top! + marginY - y * scaleY,
  ])
}
