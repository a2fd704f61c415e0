import type { Point } from '../math/point.ts'

/** 0 for a value so small that only rounding can have left it. */
export function snapToZero(value: number): number {
  return Math.abs(value) < 1e-10 ? 0 : value
}

/** The direction of (x, y) in radians, in [0, 2π). Unlike in `Math.atan2`, x comes first. */
export function positiveAtan2(x: number, y: number): number {
  const angle = Math.atan2(snapToZero(y), snapToZero(x))
  return angle < 0 ? angle + 2 * Math.PI : angle
}

/**
 * The parameter p of the ellipse's point (wR · cos p, hR · sin p) that is seen in the direction
 * `angle` from its centre. On a flat ellipse, where none or all lie that way, the angle itself.
 */
export function ellipseParametricAngle(wR: number, hR: number, angle: number): number {
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  if (snapToZero(hR) === 0 && snapToZero(sin) === 0) return angle
  if (snapToZero(wR) === 0 && snapToZero(cos) === 0) return angle
  return positiveAtan2(hR * cos, wR * sin)
}

/**
 * Where an arc ends that starts at (x, y): the ellipse lies so that (x, y) is its point in the
 * direction `start`, and the result is its point in the direction `end` (radians, as seen from the
 * centre).
 */
export function arcEndPoint(
  wR: number,
  hR: number,
  start: number,
  x: number,
  y: number,
  end: number,
): Point {
  const from = ellipseParametricAngle(wR, hR, start)
  const to = ellipseParametricAngle(wR, hR, end)
  return {
    x: x - wR * Math.cos(from) + wR * Math.cos(to),
    y: y - hR * Math.sin(from) + hR * Math.sin(to),
  }
}
