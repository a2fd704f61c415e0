import type { Point } from '../math/point.ts'

/** A rectangle in the coordinates of a drawing's box; r = l + w and b = t + h. */
export interface RectData {
  readonly l: number
  readonly t: number
  readonly r: number
  readonly b: number
  readonly w: number
  readonly h: number
}

export function rectFromSides(l: number, t: number, r: number, b: number): RectData {
  return { l, t, r, b, w: r - l, h: b - t }
}

export function rectFromSize(l: number, t: number, w: number, h: number): RectData {
  return { l, t, r: l + w, b: t + h, w, h }
}

/** The box that geometry data has beside adjust values and guides. */
export function boxOf(data: Readonly<Partial<RectData>>): RectData {
  const { l = 0, t = 0, r = 0, b = 0, w = 0, h = 0 } = data
  return { l, t, r, b, w, h }
}

export function offsetRect(rect: RectData, { x, y }: Point): RectData {
  return { ...rect, l: x + rect.l, t: y + rect.t, r: x + rect.r, b: y + rect.b }
}
