/*
 * What is placed, and what it is placed at: elements, rectangles and points.
 */

export type Point = readonly [x: number, y: number]

/** A place in the viewport: a DOM rectangle, or a point with no width and height. */
export interface RectLike {
  readonly left: number
  readonly top: number
  readonly width?: number
  readonly height?: number
}

export type AlignTarget = HTMLElement | RectLike

/** A rectangle with its right and bottom edges; a place without a size is a point. */
export type FilledRect = Required<RectLike> & { readonly right: number; readonly bottom: number }

export function fillRect({ left, top, width = 0, height = 0 }: RectLike): FilledRect {
  return { left, top, width, height, right: left + width, bottom: top + height }
}

/** The left top of the window for what is neither an element nor a rectangle */
export function viewportRect(target: unknown): RectLike {
  if (target instanceof Element) return target.getBoundingClientRect()
  return isRectLike(target) ? target : { left: 0, top: 0 }
}

/** Of a point or a rectangle; an element has none without being measured. */
export function placeOf(object: AlignTarget | Point): Point | undefined {
  if (isPoint(object)) return object
  return isRectLike(object) ? [object.left, object.top] : undefined
}

export function isPoint(x: unknown): x is Point {
  return Array.isArray(x)
}

function isRectLike(x: unknown): x is RectLike {
  if (typeof x !== 'object' || x === null || !('left' in x) || !('top' in x)) return false
  return typeof x.left === 'number' && typeof x.top === 'number'
}
