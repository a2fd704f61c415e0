import { combined, type Matrix } from '../matrix.ts'
import type { Size } from '../size.ts'
import { lengthOf } from './lengths.ts'
import { numbersIn } from './numbers-in.ts'
import type { SvgElement } from './svg-element.ts'

type ViewBox = readonly [x: number, y: number, width: number, height: number]

/** The plane in which elements stand. */
export interface Plane {
  /** from user units to parts of the whole drawing; not a number where that can't be told */
  readonly matrix: Matrix
  /** user units that 100% stand for */
  readonly view: Size
}

export function viewBoxOf(attributes: ReadonlyMap<string, string>): ViewBox | undefined {
  const numbers = numbersIn(attributes.get('viewBox') ?? '')
  return numbers.length === 4 ? (numbers as [number, number, number, number]) : undefined
}

/**
 * The plane within an element that has one of its own, such as `svg`. `frame` says where that is shown (`x`, `y`, `width` and
 * `height`): mostly the element's own attributes, but what refers to a `symbol` may give others.
 */
export function viewWithin(
  { attributes }: SvgElement,
  frame: ReadonlyMap<string, string>,
  { matrix: outer, view }: Plane,
): Plane {
  const lengthIn = (key: string, whole: number, usual: string) => {
    const text = frame.get(key) ?? usual
    return text.endsWith('%') ? (whole * Number.parseFloat(text)) / 100 : lengthOf(text)
  }
  const [left, top] = [lengthIn('x', view.width, '0'), lengthIn('y', view.height, '0')]
  const width = lengthIn('width', view.width, '100%')
  const height = lengthIn('height', view.height, '100%')
  const viewBox = viewBoxOf(attributes)
  if (!viewBox) return { matrix: combined(outer, [1, 0, 0, 1, left, top]), view: { width, height } }
  const [x, y, viewWidth, viewHeight] = viewBox
  const [across, down] = [width / viewWidth, height / viewHeight]
  const fit = attributes.get('preserveAspectRatio') ?? ''
  const scale = fit.includes('slice') ? Math.max(across, down) : Math.min(across, down)
  const [scaleX, scaleY] = fit.includes('none') ? [across, down] : [scale, scale]
  // `preserveAspectRatio` may also align the plane at a side. Here it always stands in the middle, as it mostly does.
  const marginX = (width - viewWidth * scaleX) / 2
  const marginY = (height - viewHeight * scaleY) / 2
  const place = [left + marginX - x * scaleX, top + marginY - y * scaleY] as const
  return {
    matrix: combined(outer, [scaleX, 0, 0, scaleY, ...place]),
    view: { width: viewWidth, height: viewHeight },
  }
}
